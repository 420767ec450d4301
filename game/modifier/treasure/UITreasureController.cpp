/*
 * Registers the first controller to start and closes its view on request.
 */
#include "game/modifier/treasure/UITreasureController.h"

namespace gearlock {

DESCRIBE(UITreasureController) {
  FIELDS(_view);
  OPERATIONS(Close, DisconnectedFromNetwork);
}

void UITreasureController::OnStart() {
  if (!Instance) {
    Instance = this;
    Logger::Log("treasure controller instance initiated");
  }
  // Runs for an unregistered second controller too, so its view also starts closed.
  Close();
}

void UITreasureController::Close() {
  if (_view) _view->Deactivate();
}

void UITreasureController::DisconnectedFromNetwork() {
  Close();
  if (_view) _view->StopAllRoutines();
}

}  // namespace gearlock
