/*
 * Switches between three views of an expedition: sending it off, its progress, and claiming its
 * reward. The save decides between the first two, and Claim opens the third. Submitting and
 * finishing a claim both lead back to ShowState, which reads the save anew.
 */
#include "game/mainmenu/expedition/ExpeditionController.h"

#include "engine/object/Describe.h"
#include "game/core/events/GameEvent.h"
#include "game/core/input/InputButtons.h"
#include "game/data/save/SaveGameExpedition.h"
#include "game/mainmenu/expedition/ExpeditionModels.h"
#include "game/mainmenu/expedition/ExpeditionViews.h"
#include "game/presentation/widgets/MenuInput.h"
#include "game/presentation/widgets/UIStaticFunction.h"

namespace gearlock {

DESCRIBE(ExpeditionController) {
  FIELDS(_transferView, _progressView, _claimView);
  REQUIRED(_transferView, _progressView, _claimView);
  OPERATIONS(Claim, ButtonBack, SetControlActive);
}

// The callbacks are set before the first view opens, so it can already report back.
void ExpeditionController::Activate(Callback<void()> onBack) {
  _onBack = onBack;
  _transferView->OnSubmit = _claimView->OnDone = {this, &Self::ShowState};
  ShowState();
  ExpeditionExtension::GetOpenedTrigger()->Raise();
}

// Closes all views first, so that only one is open afterwards.
void ExpeditionController::ShowState() {
  DeactivateAll();
  if (SaveGameExpedition::Get()->IsStartedExpedition()) {
    _progressView->Activate();
    _progressView->Invalidate();
  } else {
    _transferView->Activate();
    _transferView->Bind(Make<ExpeditionTransferModel>());
  }
}

void ExpeditionController::Claim() {
  // Only a finished expedition can be claimed: at 0.99 nothing happens, at 1 the claim view opens.
  if (SaveGameExpedition::Get()->GetProgress() != 1) return;
  DeactivateAll();
  _claimView->Activate();
  _claimView->Bind(Make<ExpeditionClaimModel>());
}

void ExpeditionController::OnUpdate() {
  const bool takesInput = _transferView->TakesInput() || _progressView->TakesInput();
  // The press is taken only if a view accepts input; otherwise it is left alone.
  if (takesInput && MenuInput::TakePress(InputButtons::UICancel)) ButtonBack();
}

void ExpeditionController::ButtonBack() {
  // Checked again because this is also an operation that can be called without going through
  // OnUpdate. The claim view isn't asked, so it can't be left this way.
  if (!_transferView->TakesInput() && !_progressView->TakesInput()) return;
  UIStaticFunction::OnButtonNegative();
  DeactivateAll();
  _onBack();
}

void ExpeditionController::SetControlActive(bool isActive) { _transferView->SetActiveControl(isActive); }

void ExpeditionController::DeactivateAll() {
  _transferView->Deactivate();
  _progressView->Deactivate();
  _claimView->Deactivate();
}

}  // namespace gearlock
