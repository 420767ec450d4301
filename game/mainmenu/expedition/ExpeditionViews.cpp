/*
 * Shows the three stages of an expedition and turns input into calls on the models. The transfer
 * view changes the stake step by step and then invests it, the progress view reads the saved
 * expedition directly, and the claim view shows the result that its model holds and settles it on
 * submit. OnSubmit and OnDone hand control back to the owner once the save has been changed.
 */
#include "game/mainmenu/expedition/ExpeditionViews.h"

#include "engine/object/Describe.h"
#include "engine/tween/Tween.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "game/core/events/GameEvent.h"
#include "game/core/events/TypedEvents.h"
#include "game/core/input/SwipeTouchInputDetect.h"
#include "game/data/definitions/TankVariable.h"
#include "game/data/save/SaveGameExpedition.h"
#include "game/mainmenu/ui/MenuWidgets.h"
#include "game/presentation/text/GameTextLektReplacer.h"
#include "game/presentation/widgets/UIStaticFunction.h"
#include "game/rewards/gains/TankPartGainView.h"

namespace gearlock {

DESCRIBE(ExpeditionTransferView) {
  FIELDS(_navigation, _currentMoney, _investedMoney, _chanceText, _delayInput, _transferIncreasedEvent,
         _transferDecreasedEvent, _transferActiveEvent, _touchInputHandler);
  REQUIRED(_navigation, _currentMoney, _investedMoney, _chanceText);
  OPERATIONS(Transfer, ButtonSubmit);
}
DESCRIBE(ExpeditionProgressView) {
  FIELDS(_progressBar, _progressText, _claimButton, _loadingView, _finishedView, _progressUpdateTrigger);
  REQUIRED(_progressBar, _progressText, _claimButton, _loadingView, _finishedView);
}
DESCRIBE(ExpeditionClaimView) {
  FIELDS(_successParentGO, _failedParentGO, _openedTrigger);
  REQUIRED(_successParentGO, _failedParentGO);
  OPERATIONS(ButtonSubmit);
}

void ExpeditionTransferView::PostAwake() {
  // A swipe counts as one step in its direction, however long it is.
  if (_touchInputHandler) _touchInputHandler->RegisterSwipeAction({this, [this](float delta) { Step(Sign(delta)); }});
}

void ExpeditionTransferView::Invalidate() {
  if (!Model()) return;
  _currentMoney->SetNumber(Model()->CurrentPurseMoney);
  _investedMoney->SetNumber(Model()->CurrentInvestedMoney);
  const int invested = Model()->CurrentInvestedMoney;
  const float chance = ExpeditionExtension::Get()->GetChance(invested);
  // The chance is rounded down: with the default odds a single coin gives 0.1 percent, which reads
  // as 0 although the way on is already open.
  _chanceText->SetText(ExpeditionTransferModel::HasPartsToFind() ? TextOf("expedition-chance", FloorToInt(chance))
                                                                 : TextOf("expedition-done"));
  // Without a stake there is no way on. That also covers the case with nothing left to find, as
  // the model then refuses to move coins.
  _navigation->SetActive(chance > 0);
  RaiseIfSet(_transferActiveEvent, chance > 0);
  BaseView::Invalidate();
}

void ExpeditionTransferView::OnUpdate() {
  if (!TakesInput() || !Model()) return;
  // Submitting without a stake gets the refusal feedback, since the way on is hidden.
  if (Model()->CurrentInvestedMoney == 0 && TakePress(InputButtons::UISubmit)) UIStaticFunction::OnButtonNegative();
  const int across = MenuInput::Direction(InputButtons::UIHorizontal, 0.1f);
  const int up = MenuInput::Direction(InputButtons::UIVertical, 0.1f);
  // Letting go resets both the pace and the delay, so the next push acts at once and starts small
  // again.
  if (across == 0 && up == 0) {
    _multiplier = 1;
    _currentDelay = 0;
  } else if ((_currentDelay -= Time::Delta()) <= 0) {
    _currentDelay = _delayInput;
    // Sideways wins over up and down when both are held; up and down moves a hundred times as
    // much.
    Step(across != 0 ? across : up * 100);
  }
}

void ExpeditionTransferView::Step(float size) {
  // Rounding makes the growth show late: at a multiplier of 1.4 a sideways step is still 1 coin,
  // at 1.6 it is 2. A refused step does not add to it.
  if (Transfer(RoundToInt(size * _multiplier))) _multiplier += 0.1f;
}

bool ExpeditionTransferView::Transfer(int amount) {
  // Swipes and wired buttons get here without passing the check in OnUpdate.
  if (!TakesInput()) return false;
  const bool hasMoved = Model()->TransferMoney(amount);
  if (hasMoved)
    RaiseIfSet(amount > 0 ? _transferIncreasedEvent : _transferDecreasedEvent);
  else
    UIStaticFunction::OnButtonNegative();
  return hasMoved;
}

void ExpeditionTransferView::ButtonSubmit() {
  // Invest comes first, so whoever listens to OnSubmit finds the expedition already started.
  Model()->Invest();
  OnSubmit();
}

void ExpeditionProgressView::OnStart() {
  Tween::Scale(_claimButton, 1.2f, 0.75f).SetLoops(Tween::Endless, Loop::BackAndForth);
}

void ExpeditionProgressView::Invalidate() {
  const Ref<SaveGameExpedition> expedition = SaveGameExpedition::Get();
  // The find can be claimed at exactly full progress; until then the loading view stands in for
  // the button and the finished view.
  const bool isBack = expedition->GetProgress() == 1;
  _progressBar->SetFillAmount(expedition->GetProgress());
  _progressText->SetText(TextOf("expedition-progress", expedition->Data().Progress, expedition->Data().ProgressTarget));
  _claimButton->SetActive(isBack);
  _finishedView->SetActive(isBack);
  _loadingView->SetActive(!isBack);
  RaiseIfSet(_progressUpdateTrigger, isBack);
}

void ExpeditionClaimView::Invalidate() {
  if (!Model()) return;
  // ButtonSubmit hides this parent while a won part is shown, so it has to come back for the next
  // claim.
  _successParentGO->Parent()->SetActive(true);
  _successParentGO->SetActive(Model()->IsSuccess());
  _failedParentGO->SetActive(!Model()->IsSuccess());
  _failedParentGO->FindBelow<GameTextLektReplacer>(true)->SetText(Model()->IsNeedless() ? "expedition-needless"
                                                                                        : "expedition-nothing");
  SetActiveControl(true);
  RaiseIfSet(_openedTrigger);
}

void ExpeditionClaimView::ButtonSubmit() {
  // Control goes off before settling, so that another press does not settle the same expedition
  // again; Invalidate turns it back on.
  SetActiveControl(false);
  const Ref<TankVariable> tank = Model()->SelectedTank;
  const std::string partID = Model()->Settle();
  // An empty id means that no part was won, so there is nothing to animate.
  if (partID.empty()) return OnDone();
  const List<TankPart> parts = tank->GetParts();
  // Settle collected the part for this same tank, so its id is looked up among that tank's parts.
  const TankPart part = parts[parts.FindIndex([&](const TankPart& each) { return each.PartID() == partID; })];
  // Made at the first win and used again for later ones.
  if (!_tankPartGainView) _tankPartGainView = Copy(TankPartGainView::ViewPrefab(), {.parent = GetObject().Parent()});
  _successParentGO->Parent()->SetActive(false);
  const auto finish = [this] {
    _tankPartGainView->Deactivate();
    OnDone();
  };
  _tankPartGainView->ShowPartGainAnimation(Make<TankPartGainModel>(tank, part), {this, finish});
}

}  // namespace gearlock
