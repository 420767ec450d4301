#pragma once
#include "game/core/Core.h"

namespace gearlock {

class FloatVariable;

struct InternalBrokenResult {
  int BrokenConveyorCount = 0, BrokenPortalCount = 0;
  bool ShuffleHologram = false;  // no strength buys it at present
  float ExtraMonsterBufferValue = 0;
  bool operator==(const InternalBrokenResult&) const = default;
};

/// What the strength of an interruption buys on a stage.
struct InternalInteruptionModel {
  float conveyorCost = 1, portalCost = 1;
  float monsterBufferPerStrength = 0;

  /// A portal comes first; weight tiles turn all that is left into boarders; the rest breaks belts.
  InternalBrokenResult CalculateInteruption(float strength, const List<std::string>& stageModifiers) const;
};

/// Turns the enemy's interruptions into trouble inside the tank. It only announces that; others do the breaking.
class InternalInteruptionController : public Component {
  ENGINE_CLASS(InternalInteruptionController, Component)

 public:
  void OnInteruptionTriggered(float interuptionStrength);

 private:
  Ref<FloatVariable> _conveyorBreakInteruptionVariable, _portalBreakInteruptionValue;  // the strength that one costs
  Ref<FloatVariable> _hologramShuffleInteruptionVariable;                              // not used
  Ref<FloatVariable> _weightLimitConversionVariable;  // boarders' budget for each unit of strength
};

}  // namespace gearlock
