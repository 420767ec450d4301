#include "game/session/lobby/OnJoinedResetData.h"

#include "engine/object/Describe.h"
#include "game/core/observable/Variables.h"
#include "game/data/registry/PauseExtension.h"

namespace gearlock {

DESCRIBE(OnJoinedResetData) { OPERATIONS(OnJoinedResetValues); }

void OnJoinedResetData::OnJoinedResetValues() {
  Logger::Log("Player Joined: OnJoinedResetValues");
  PauseExtension::GetPauseVariable()->SetValue(false);
}

}  // namespace gearlock
