#pragma once

namespace gearlock {

/// What the battle's effects do to the heroes' speed.
struct SpeedBonus {
  static SpeedBonus OfEffects();

  float onCarry = 0, onCarryPercentage = 0, percentage = 0, addition = 0, multiplier = 1;
};

}  // namespace gearlock
