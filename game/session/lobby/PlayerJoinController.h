#pragma once
#include "game/core/Core.h"

namespace gearlock {

/// Seats the players of this device.
class PlayerJoinController : public Component {
  ENGINE_CLASS(PlayerJoinController, Component)

 public:
  /// With a random hero, and with the first free gamepad or with keyboard and mouse. The index counts from 0.
  void ForceAddPlayer(int playerIndex, bool isUsingController);
  void OnPlayerJoined();
};

}  // namespace gearlock
