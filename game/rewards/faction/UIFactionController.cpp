/*
 * Opens the faction view after a mission and reports when it is done. Open either finishes at once
 * or binds the model and starts the animation; both ways lead to Finish, so the event is raised
 * even when there is nothing to show. Add the rewards before Open, since the view takes them as
 * already saved.
 */
#include "game/rewards/faction/UIFactionController.h"

#include "engine/object/Describe.h"
#include "game/core/events/GameEvent.h"
#include "game/rewards/faction/UIFactionView.h"
#include "game/session/Role.h"

namespace gearlock {

DESCRIBE(UIFactionController) {
  FIELDS(_view, _onShowFactionFinishedEvent);
  OPERATIONS(Open, Close, OnMissionFinished, ApplyFactionReward, EndingCalculate);
}

void UIFactionController::OnStart() {
  // A view that has its model was opened before this ran, and must not be closed again.
  if (_view && !_view->Model()) Close();
}

void UIFactionController::Open() {
  if (Role::IsGuestOnRun() || !_model->IsFactionRewardShouldBeDisplayed()) return Finish();
  if (!_view) _view = Copy(ViewTemplate(), {.parent = &GetObject()})->Find<UIFactionView>();
  _view->Activate();
  _view->Bind(_model);
  _view->StartAnimate(_model->UpdatedFactions(), {this, &Self::Finish});
}

void UIFactionController::Finish() {
  Close();
  RaiseIfSet(_onShowFactionFinishedEvent);
}

void UIFactionController::Close() {
  if (_view) _view->Deactivate();
}

void UIFactionController::OnMissionFinished(bool isWinning) {
  if (isWinning) ApplyFactionReward();
}

}  // namespace gearlock
