#pragma once
#include "game/core/rules/GameplayEventRequirements.h"
#include "game/data/definitions/TreasureReward.h"

namespace gearlock {

/// A reward that a chest is sure to give once it has been opened often enough.
struct FixedReward : TreasureReward {
  int _guaranteedOn = 0;  // earlier openings
  ENGINE_STRUCT(FixedReward, _type, _name, _guaranteedOn)

  float GuaranteedOn() const { return static_cast<float>(_guaranteedOn); }
};

struct RewardRequirement {
  RequirementGroup Requirements;
  ENGINE_STRUCT(RewardRequirement, Requirements)
};

/// A reward that a chest may give once its requirements are met.
struct UnlockableReward : TreasureReward {
  List<RewardRequirement> _listRequirements;
  float _odd = 0;  // its weight in the draw
  ENGINE_STRUCT(UnlockableReward, _type, _name, _listRequirements, _odd)

  const List<RewardRequirement>& ListRequirements() const { return _listRequirements; }
  float Odd() const { return _odd; }
};

}  // namespace gearlock
