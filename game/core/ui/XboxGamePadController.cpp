/*
 * Subscribes to the active player set's vibration requests on start and hands each one to Rumble
 * under the same event id, with the target players reduced to their ids.
 */
#include "game/core/ui/XboxGamePadController.h"

#include "game/core/input/Rumble.h"
#include "game/data/registry/PlayerDataSet.h"
#include "game/data/registry/PlayerDataVariable.h"
#include "game/data/registry/VariableGetter.h"

namespace gearlock {

DESCRIBE(XboxGamePadController) {}

void XboxGamePadController::OnStart() {
  VariableGetter::GetActivePlayerDataSet()->VibrateRequest += {this, &Self::Vibrate};
}

void XboxGamePadController::Vibrate(const std::string& eventID, const List<Ref<PlayerDataVariable>>& targetPlayers) {
  List<int> ids;
  for (const Ref<PlayerDataVariable>& player : targetPlayers) ids.Add(player->id());
  Rumble::Vibrate(eventID, ids);
}

}  // namespace gearlock
