/*
 * Drives the research station's screens: the entry button, the main frame with its category
 * buttons, and the progress bars. The views read offers and counts from the bound ResearchModel
 * and refresh in Invalidate. The main view switches between its front screen and the item list,
 * and a back press is routed by which of them takes input. Opening and closing it also sets flags
 * in zuEventMonitor, which the tutorial handling polls on each update.
 */
#include "game/mainmenu/research/ResearchViews.h"

#include <algorithm>

#include "engine/data/Text.h"
#include "engine/object/Describe.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "game/core/events/GameEvent.h"
#include "game/data/definitions/ProjectileDatabase.h"
#include "game/data/definitions/RelicDatabase.h"
#include "game/data/registry/ResearchExtension.h"
#include "game/data/registry/SaveGameExtension.h"
#include "game/data/registry/VariableGetter.h"
#include "game/data/registry/zuEventMonitor.h"
#include "game/data/save/SaveGameStringsVariable.h"
#include "game/mainmenu/expedition/ExpeditionController.h"
#include "game/mainmenu/research/ResearchController.h"
#include "game/mainmenu/research/ResearchItemListView.h"
#include "game/mainmenu/ui/MenuWidgets.h"
#include "game/presentation/widgets/UIStaticFunction.h"

namespace gearlock {

// The tablet image is left out of the required fields, so Invalidate checks it before use.
DESCRIBE(ResearchFrontView) {
  FIELDS(_buttonResearch, _newItemParent, _tabletOnImage);
  REQUIRED(_buttonResearch, _newItemParent);
}
// The two triggers may be missing, which is why they are raised through RaiseIfSet.
DESCRIBE(ResearchMainView) {
  FIELDS(_frontScreenTransform, TutialCancelObj, _researchHeaderText, _bulletButton, _gadgetButton, _modButton,
         _engineButton, _generalButton, _unseenBulletParent, _unseenGadgetParent, _unseenModParent,
         _ResearchItemListView, _expeditionController, _researchOpenedTrigger, _researchCloseTrigger);
  REQUIRED(_frontScreenTransform, TutialCancelObj, _researchHeaderText, _bulletButton, _gadgetButton, _modButton,
           _engineButton, _generalButton, _unseenBulletParent, _unseenGadgetParent, _unseenModParent,
           _ResearchItemListView, _expeditionController);
  OPERATIONS(ButtonBack);
}
DESCRIBE(ResearchProgressBarView) {
  FIELDS(_progressBarType, _barFill, _percentageText, _completeObjects);
  REQUIRED(_barFill, _percentageText);
}

void ResearchFrontView::Invalidate() {
  // Without a model the station counts as closed: the button is disabled and the badge gets 0.
  const bool isOpen = Model() && ResearchModel::IsResearchOpenable();
  _buttonResearch->SetInteractable(isOpen);
  if (_tabletOnImage) _tabletOnImage->SetActive(isOpen);
  ShowCount(_newItemParent, isOpen ? Model()->GetUnseenCount() : 0);
}

// Handlers are added rather than replaced, so this is meant to run once for each view.
void ResearchMainView::SetUpEvent(Ref<ResearchController> controller) {
  const auto wire = [&](const Ref<Button>& button, void (ResearchController::*action)()) {
    button->onClick += {controller.Get(), action};
    OnFocus(button);
  };
  wire(_bulletButton, &ResearchController::OpenBullet);
  wire(_gadgetButton, &ResearchController::OpenGadget);
  wire(_modButton, &ResearchController::OpenMod);
  wire(_engineButton, &ResearchController::OpenEngineShop);
  wire(_generalButton, &ResearchController::OpenExpedition);
}

void ResearchMainView::OnEnabled() {
  MenuScreen::OnEnabled();
  zuEventMonitor::SetResearchStartFlag();
  // Undoes any hiding left over from an earlier visit, so each one starts with the way back
  // visible.
  TutialCancelObj->SetActive(true);
  RaiseIfSet(_researchOpenedTrigger);
}

void ResearchMainView::OnDisabled() { zuEventMonitor::SetResearchEndFlag(); }

void ResearchMainView::Invalidate() {
  if (!Model()) return;
  // A category with nothing to show loses its button. The engine button has no badge, hence the
  // null check.
  const auto show = [&](ResearchCategory category, const Ref<Button>& button, const Ref<SceneObject>& badge) {
    button->SetActive(!Model()->GetItemFromCategory({category}).IsEmpty());
    if (badge) ShowCount(badge, Model()->GetUnseenCount({category}));
  };
  show(ResearchCategory::Projectile, _bulletButton, _unseenBulletParent);
  show(ResearchCategory::Machine, _gadgetButton, _unseenGadgetParent);
  show(ResearchCategory::Mod, _modButton, _unseenModParent);
  show(ResearchCategory::EnginePart, _engineButton, nullptr);
  _generalButton->SetActive(ResearchModel::IsExpeditionOpenable());
}

// Hiding only frees the place for another page; it is up to the caller to open that page. Showing
// closes the list and refreshes the buttons first, since offers may have been seen or bought
// there, and only then selects one.
void ResearchMainView::ShowFrontScreen(bool isShown) {
  SetActiveControl(isShown);
  _frontScreenTransform->SetActive(isShown);
  if (!isShown) return;
  _ResearchItemListView->Deactivate();
  SetHeader("");
  Invalidate();
  SelectLastButton();
}

void ResearchMainView::SetHeader(const std::string& textId) {
  _researchHeaderText->SetText(textId.empty() ? "" : TextOf(textId));
}

// Each request is acted on only while the object is in the opposite state, so a request that
// persists doesn't repeat the switch every frame.
void ResearchMainView::FollowTutorial() {
  if (TutialCancelObj->IsActiveSelf() && zuEventMonitor::IsTutrialCancelDisable()) {
    TutialCancelObj->SetActive(false);
    zuEventMonitor::SetTutrialCancelVisible();
  }
  if (!TutialCancelObj->IsActiveSelf() && zuEventMonitor::IsTutrialCancelVisible()) {
    TutialCancelObj->SetActive(true);
    zuEventMonitor::SetTutrialCancelDisiable();
  }
}

void ResearchMainView::OnUpdate() {
  FollowTutorial();
  // The press is taken only while the front screen or the list has input, so other pages can still
  // handle it themselves.
  if ((TakesInput() || _ResearchItemListView->TakesInput()) && MenuInput::TakePress(InputButtons::UICancel))
    ButtonBack();
}

void ResearchMainView::ButtonBack() {
  // From the list, back leads to the front screen; from the front screen it leaves the station.
  // Everything else goes to the expedition controller, also when the page with input has its back
  // flag turned off.
  if (_ResearchItemListView->TakesInput() && IsListBackable) {
    UIStaticFunction::OnButtonNegative();
    ShowFrontScreen(true);
  } else if (TakesInput() && IsBackable) {
    RaiseIfSet(_researchCloseTrigger);
    ResearchExtension::GetListUpdatedEvent()->Raise();
    Deactivate();
    // Comes last, so whoever takes over finds this view already deactivated.
    OnExit();
  } else {
    _expeditionController->ButtonBack();
  }
}

// Counted once, on enabling; a purchase made while the bar is visible shows up the next time it is
// enabled.
void ResearchProgressBarView::OnEnabled() {
  const bool ofRelics = _progressBarType == RPBType::relic;
  const List<std::string>& buyable = ofRelics ? RelicDatabase::instance()->BuyableRelics()
                                              : VariableGetter::GetProjectileDatabase()->BuyableProjectiles();
  const Ref<SaveGameStringsVariable> unlocked =
      ofRelics ? SaveGameExtension::GetUnlockedRelics() : SaveGameExtension::GetUnlockedProjectiles();
  int count = 0;
  for (const std::string& id : buyable)
    if (unlocked->IsUnlocked(id)) ++count;
  // At least 1, so an empty list gives 0% instead of a division by zero, and the completion marks
  // stay off.
  const int total = std::max(buyable.Count(), 1);
  _barFill->SetFillAmount(static_cast<float>(count) / total);
  // Integer division rounds down: 2 of 3 shows 66%, and 100% appears only when everything is
  // unlocked.
  _percentageText->SetText(FormatPattern("{0}%", count * 100 / total));
  for (const Ref<SceneObject>& mark : _completeObjects) mark->SetActive(count == total);
}

}  // namespace gearlock
