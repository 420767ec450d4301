#pragma once
#include "game/core/rules/GameplayEventValueGetter.h"

namespace gearlock {

/// Asks a getter for a number and tests it against a closed range. Without a getter it is passed over.
struct GameplayEventRequirements {
  Ref<GameplayEventValueGetter> ValueGetter;
  std::string AdditionalGetterInfo;  // the getter's argument
  double Min = 0, Max = 0;
  bool _isNot = false;
  ENGINE_STRUCT(GameplayEventRequirements, ValueGetter, AdditionalGetterInfo, Min, Max, _isNot)

  bool Compare(double x) const { return (Min <= x && x <= Max) != _isNot; }
};

/// Passes when all of its requirements do.
using RequirementGroup = List<GameplayEventRequirements>;

/// One group, as definitions keep it.
struct ListRequirement {
  RequirementGroup requirements;
  ENGINE_STRUCT(ListRequirement, requirements)
};

}  // namespace gearlock
