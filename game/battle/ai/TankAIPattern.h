#pragma once
#include "game/battle/ai/TankAIAction.h"
#include "game/core/util/Pairs.h"

namespace gearlock {

class ItemResourceData;
class TankAIActionShoot;

/// One move of an enemy tank: it enters, winds up, acts, recovers and leaves. Times are in seconds.
class TankAIPattern : public DataAsset {
  ENGINE_CLASS(TankAIPattern, DataAsset)

 public:
  // For the players who have joined and the chosen difficulty. Each call draws the random offset anew.
  float TotalWindUpTime() const;
  float TotalRecoveryTime() const;
  float WindUpOffset() const { return _isRandomWindUp ? _randomWindUpOffset : 0; }
  float RecoveryOffset() const { return _isRandomRecovery ? _randomRecoveryOffset : 0; }
  float GetBonusWindup(int playerCount) const;
  float GetBonusRecovery(int playerCount) const;
  float GetBonusWindupPerLoop(int loopCount) const;
  float GetBonusRecoveryPerLoop(int loopCount) const;

  List<Ref<TankAIAction>> AllPatternActions() const;
  void SetProjectiles(const List<Ref<ItemResourceData>>& newProjectileBank);
  /// With copies of its actions.
  Ref<TankAIPattern> Copy();

  // Measures for balancing.
  List<TankAIActionThreatData> GetAllPotentialThreatData() const;
  List<Ref<ItemResourceData>> GetProjectiles() const;
  float GetPatternValue(bool isTryMaxValue) const;
  float GetTotalTimeOnPattern() const { return WindUp + Recovery; }
  float GetPatternDifficulty(bool isTryMaxValue) const {
    return GetPatternValue(isTryMaxValue) / GetTotalTimeOnPattern();
  }

  float WindUp = 0, Recovery = 0;
  List<Ref<TankAIAction>> OnPatternEnter, OnPatternAction;
  List<Ref<TankAIAction>> OnPatternExit;  // when the next pattern is entered, also after this one was cut short
  bool IgnoreDifficultyTimeScaling = false;
  bool IsScaledWithPerpareConveyorMultiplier = false;
  bool IsScaledWithExhaustedMultiplier = false;

 private:
  float TotalTime(float base, float offset, float bonus) const;
  List<Ref<TankAIActionShoot>> ShootActions() const;

  bool _isRandomWindUp = false, _isRandomRecovery = false;
  float _randomWindUpOffset = 0, _randomRecoveryOffset = 0;
  // The last entry of each holds for all higher counts.
  List<float> _bonusWindupPerPlayerCount, _bonusRecoveryPerPlayerCount;
  List<float> _bonusWindupPerLoopCount, _bonusRecoveryPerLoopCount;
  List<StringIntPair> _bonusWindupPerModifierActive;  // by the id of a faction's modifier
};

}  // namespace gearlock
