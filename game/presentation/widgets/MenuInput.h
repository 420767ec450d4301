#pragma once
#include "game/character/input/InputButtons.h"

namespace gearlock {

/// What the joined players press on a screen; before anybody has joined, what any controller does.
class MenuInput {
 public:
  static bool IsDown(InputButtons button);
  /// 1 or -1 while an axis is pushed at least that far, else 0.
  static int Direction(InputButtons axis, float deadZone = 0.3f);
};

}  // namespace gearlock
