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
/// Unfinished: nothing runs states yet.
class TankAIState : public DataAsset {
  ENGINE_CLASS(TankAIState, DataAsset)

 public:
  List<TankAIPaternData> OrderedAIPatterns;
  float HealthThreshold = 0;           // percent
  bool IsEnteringOnLowHealth = false;  // in place of the threshold
  bool IsInterupting = false;          // does not wait for the running pattern to end
  bool IsAutoContinue = false;         // goes on to the next state after its last pattern
};

}  // namespace gearlock
