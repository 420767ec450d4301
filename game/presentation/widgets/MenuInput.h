#pragma once

#include "game/core/input/InputButtons.h"

namespace gearlock {

/// What anybody at this device presses. Before the lobby has handed out the controllers, most of them are nobody's.
class MenuInput {
 public:
  /// Whether somebody presses it. The press is used up: no other screen gets it.
  static bool TakePress(InputButtons button);
  /// 1 or -1 while somebody pushes the axis at least this far, else 0. A stick is never pushed quite straight, and only
  /// the way that it leans most counts.
  static int Direction(InputButtons axis, float threshold = 0.2f);
};

}  // namespace gearlock
