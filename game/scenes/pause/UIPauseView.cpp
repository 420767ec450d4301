/*
 * Runs the pause menu's buttons, selection and texts. UIPauseView passes clicks to the callbacks
 * from SetupEvent and moves the selection as it opens and closes. UICompletePauseView refreshes
 * its texts before it opens, then adds a pop-in, and on closing it reaches the base Deactivate
 * only when the pop-out has ended. zuEventMonitor::IsPauseView goes up on activation and down when
 * the view is disabled.
 */
#include "game/scenes/pause/UIPauseView.h"

#include "engine/ui/Button.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/Label.h"
#include "game/core/observable/Variables.h"
#include "game/core/tweens/LumapanePopupElement.h"
#include "game/data/definitions/MissionData.h"
#include "game/data/definitions/MoneyRegulator.h"
#include "game/data/registry/TutorialExtension.h"
#include "game/data/registry/VariableGetter.h"
#include "game/data/registry/zuEventMonitor.h"
#include "game/presentation/text/GameTextLektReplacer.h"
#include "game/presentation/text/GameTextManager.h"
#include "game/presentation/widgets/UIStaticFunction.h"
#include "game/session/Role.h"

namespace gearlock {

DESCRIBE(UIPauseView) {
  FIELDS(_resumeButton, _settingButton, _quitButton, _quitOffer, _quitQuestion);
  REQUIRED(_resumeButton, _settingButton, _quitButton);
}

void UIPauseView::SetupEvent(Callback<void()> onResume, Callback<void()> onSettingSelected, Callback<void()> onQuit) {
  _resumeButton->onClick += std::move(onResume);
  _settingButton->onClick += std::move(onSettingSelected);
  _quitButton->onClick += std::move(onQuit);
}

void UIPauseView::Activate() {
  // A question left open at the last close would otherwise show again at once.
  DropQuestion();
  BaseView::Activate();
  UIStaticFunction::SelectQuietly(_resumeButton);
  zuEventMonitor::IsPauseView = true;
}

void UIPauseView::Deactivate() {
  ClearSelection();
  BaseView::Deactivate();
}

/// A control that stayed selected would be pressed by the button that grabs.
void UIPauseView::ClearSelection() {
  const Ref<EventSystem> events = EventSystem::Current();
  // Only a selection inside this view is dropped; one that belongs to another screen stays.
  if (events && events->Selected() && events->Selected()->IsBelow(GetObject())) events->ClearSelection();
}

void UIPauseView::OnDisabled() { zuEventMonitor::IsPauseView = false; }
void UIPauseView::SelectSetting() { UIStaticFunction::SelectQuietly(_settingButton); }
void UIPauseView::OpenSound() { UIStaticFunction::OnButtonConfirm(); }

void UIPauseView::SetExitable(bool exitable) {
  _quitButton->SetActive(exitable);
  if (_quitOffer) _quitOffer->SetActive(exitable);
  // This only hides the question: allowing the exit must not ask it unprompted.
  if (_quitQuestion && !exitable) _quitQuestion->SetActive(false);
}

// Judged by the hierarchy, so a question still switched on under a hidden view doesn't count and
// can't use up a pause press.
bool UIPauseView::IsAsking() const { return _quitQuestion && _quitQuestion->IsActiveInHierarchy(); }

void UIPauseView::DropQuestion() {
  if (_quitQuestion) _quitQuestion->SetActive(false);
}

int UICompletePauseModel::CurrentMoney() const { return MoneyRegulator::GetMoneyVariable()->Value(); }

std::string UICompletePauseModel::Route() const {
  const MissionData& mission = MissionData::Current();
  if (!mission.Quest() || mission.MissionLength() == 0) return "";
  // With a length of 5, section 0 is shown as 1 and section 7 as 5. A length of 0 has returned
  // above, since 1 to 0 is no range.
  const int section = Clamp(VariableGetter::GetCurrentSectionID()->Value(), 1, mission.MissionLength());
  return FormatPattern(GameTextManager::GetText("pause-route"), mission.MissionTitle(), section,
                       mission.MissionLength());
}

DESCRIBE(UICompletePauseView) {
  FIELDS(_moneyText, _popUpElement, RouteObj, _titleText, _quitOfferText, _quitQuestionText);
}

void UICompletePauseView::Invalidate() {
  // Without a model only the money and the route are skipped; the other texts don't depend on it.
  if (Model() && _moneyText) _moneyText->SetNumber(Model()->CurrentMoney());
  if (Model() && RouteObj) RouteObj->SetText(Model()->Route());
  const bool isLesson = TutorialExtension::IsInFirstTutorial();
  if (_quitOfferText) _quitOfferText->SetText(isLesson ? "pause-leave" : "pause-give-up");
  if (_quitQuestionText) _quitQuestionText->SetText(isLesson ? "pause-leave-question" : "pause-give-up-question");
  // On the map nothing happens meanwhile.
  const bool isInOnlineBattle = Role::IsConnected() && SceneManager::ActiveName() == "GameplayScene";
  if (_titleText) _titleText->SetText(isInOnlineBattle ? "pause-title-online" : "pause-title");
  BaseView::Invalidate();
}

void UICompletePauseView::Activate() {
  Invalidate();
  // A pop-out from a quick close may still be running. It is brought to its end before the view is
  // shown, because its callback deactivates the view.
  if (_popUpElement) _popUpElement->ForceComplete();
  UIPauseView::Activate();
  if (_popUpElement) _popUpElement->PopIn();
  // The route is hidden if the tutorial's name has this text anywhere in it. An empty name leaves
  // it visible.
  if (RouteObj) RouteObj->SetActive(TutorialExtension::GetPlayingTutorial().find("Tutorial_") == std::string::npos);
}

void UICompletePauseView::Deactivate() {
  // A view that isn't visible has nothing to animate and is turned off directly.
  if (!_popUpElement || !GetObject().IsActiveInHierarchy()) return UIPauseView::Deactivate();
  // Done before the animation, as the controls stay active until it ends.
  ClearSelection();
  _popUpElement->PopOut({}, {this, [this] { UIPauseView::Deactivate(); }});
}

}  // namespace gearlock
