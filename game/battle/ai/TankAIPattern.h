#pragma once
#include "game/core/util/Pairs.h"

namespace gearlock {

/// One move of an enemy tank: it winds up, acts and recovers. Times are in seconds.
/// Unfinished: it has its times, but no actions yet.
class TankAIPattern : public DataAsset {
  ENGINE_CLASS(TankAIPattern, DataAsset)

 public:
  float WindUp = 0, Recovery = 0;
  bool IgnoreDifficultyTimeScaling = false;
  bool IsScaledWithPerpareConveyorMultiplier = false;
  bool IsScaledWithExhaustedMultiplier = false;

 private:
  bool _isRandomWindUp = false, _isRandomRecovery = false;
  float _randomWindUpOffset = 0, _randomRecoveryOffset = 0;
  // The last entry of each holds for all higher counts.
  List<float> _bonusWindupPerPlayerCount, _bonusRecoveryPerPlayerCount;
  List<float> _bonusWindupPerLoopCount, _bonusRecoveryPerLoopCount;
  List<StringIntPair> _bonusWindupPerModifierActive;
};

}  // namespace gearlock
