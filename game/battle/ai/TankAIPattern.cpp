#include "game/battle/ai/TankAIPattern.h"

#include "engine/object/Describe.h"

namespace gearlock {

DESCRIBE(TankAIPattern) {
  FIELDS(_isRandomWindUp, WindUp, _randomWindUpOffset, _bonusWindupPerPlayerCount, _bonusWindupPerLoopCount,
         _bonusWindupPerModifierActive);
  FIELDS(_isRandomRecovery, Recovery, _randomRecoveryOffset, _bonusRecoveryPerPlayerCount, _bonusRecoveryPerLoopCount);
  FIELDS(IgnoreDifficultyTimeScaling, IsScaledWithPerpareConveyorMultiplier, IsScaledWithExhaustedMultiplier);
}

}  // namespace gearlock
