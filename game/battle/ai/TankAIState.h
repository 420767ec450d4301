#pragma once
#include "game/battle/ai/TankAIPattern.h"
#include "game/core/events/GameEvent.h"

namespace gearlock {

/// A channel that cuts a state or a pattern short.
struct TankAIStateExitSignal {
  Ref<GameEvent> exitSignal;
  bool isOverrideNextStateIndex = false;
  int targetStateIndex = -1;  // of a pattern, when the signal belongs to one
  ENGINE_STRUCT(TankAIStateExitSignal, exitSignal, isOverrideNextStateIndex, targetStateIndex)
};

/// A pattern, and how it is left.
struct TankAIPaternData {
  Ref<TankAIPattern> pattern;
  bool customTransition = false;  // else the rest is ignored
  bool isOverrideNextPatternIndex = false;
  int targetPatternIndex = -1;
  List<TankAIStateExitSignal> exitSignals;
  ENGINE_STRUCT(TankAIPaternData, pattern, customTransition, isOverrideNextPatternIndex, targetPatternIndex,
                exitSignals)
};

/// A phase of an enemy tank's fight: patterns that it repeats, and the health at which it begins.
class TankAIState : public DataAsset {
  ENGINE_CLASS(TankAIState, DataAsset)

 public:
  /// In percent.
  float EnteringHealthThershold() const;
  void SetProjectiles(const List<Ref<ItemResourceData>>& newProjectileBank);
  /// With copies of its patterns.
  Ref<TankAIState> Copy();
  List<Ref<TankAIPattern>> GetAllPattern() const;

  // Measures for balancing.
  float GetStateTotalTime() const;
  float GetStateTotalValue(bool isTryMaxValue) const;
  float GetStateDifficulty(bool isTryMaxValue) const { return GetStateTotalValue(isTryMaxValue) / GetStateTotalTime(); }

  List<TankAIPaternData> OrderedAIPatterns;
  float HealthThreshold = 0;           // percent; at or below it the state before gives way to this one
  bool IsEnteringOnLowHealth = false;  // in place of the threshold
  bool IsInterupting = false;          // does not wait for the running pattern to end
  bool IsAutoContinue = false;         // goes on to the next state after its last pattern

 private:
  void CheckContent(ContentFaults& faults) const override;
};

}  // namespace gearlock
