#pragma once
#include "engine/object/Struct.h"

namespace gearlock {

/// What a device's first player does in one network tick.
struct PlayerInput {
  bool Grab = false;  // went down; so did Throw, Rotate and Attack
  bool Held = false;  // the grab button
  bool Throw = false, Rotate = false, Attack = false;
  float horizontal_move = 0, vertical_move = 0;
  ENGINE_STRUCT(PlayerInput, Grab, Held, Throw, Rotate, Attack, horizontal_move, vertical_move)

  bool operator==(const PlayerInput&) const = default;
  bool HeldPressed(const PlayerInput& prevInput) const { return Held && !prevInput.Held; }
};

}  // namespace gearlock
