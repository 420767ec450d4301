/*
 * Opens, plays and closes the review of a run. Open calls Init first because Invalidate draws
 * nothing without a model, and Close also zeroes the canvas alpha.
 */
#include "game/rewards/progress/PlayerProgressController.h"

#include "engine/object/Describe.h"

namespace gearlock {

DESCRIBE(PlayerProgressController) {
  FIELDS(_view);
  REQUIRED(_view);
  OPERATIONS(Init, Open, Close);
}

void PlayerProgressController::Init() {
  if (!_view->Model()) _view->Bind(Make<PlayerProgressModel>());
}

void PlayerProgressController::Open() {
  Init();
  _view->Activate();
  _view->Invalidate();
}

void PlayerProgressController::Close() {
  _view->Deactivate();
  _view->DeactivateCanvas();
}

}  // namespace gearlock
