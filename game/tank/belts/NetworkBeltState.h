#pragma once
#include "game/tank/belts/ConnectibleObject.h"

namespace gearlock {

/// All that a client's copy of a belt can't work out for itself. Calls only add the sounds of what has changed it.
struct NetworkBeltState {
  bool isOnFloor = true, isFlying = false;
  Vector3 restingPlace;
  int orientation = -1;  // the place among its `pipeStates`
  ConnectibleConnectionStatus connection = ConnectibleConnectionStatus::open;
  bool isBreak = false, isWarning = false;
  float scrollingSpeed = 0;  // load, combos and battle effects are the host's

  bool operator==(const NetworkBeltState&) const = default;
  ENGINE_STRUCT(NetworkBeltState, isOnFloor, isFlying, restingPlace, orientation, connection, isBreak, isWarning,
                scrollingSpeed)
};

}  // namespace gearlock
