#pragma once
#include "game/core/Core.h"

namespace gearlock {

class WorldFactionEffectController {
 public:
  /// The powers that the factions' milestones have opened; one that several name is there several times.
  static List<std::string> GetAllPossibleLevelModifier();
};

}  // namespace gearlock
