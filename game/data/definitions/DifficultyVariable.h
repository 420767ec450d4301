#pragma once
#include "game/core/Core.h"

namespace gearlock {

class DifficultyDistributionSettingVariable;
class DifficultyScaleSettingVariable;

/// The battle difficulty of the current run. It is not saved.
class DifficultyVariable : public DataAsset {
  ENGINE_CLASS(DifficultyVariable, DataAsset)

 public:
  Vector2 SectionDifficultyRange;  // lower and upper bound
  float SectionBossMinDifficulty = 0;
  float CurrentBattleDifficulty = 0;
  float CurrentBattleDifficultyDifferenceRatio = 0;  // scales the enemy tank's pattern times

  // Setting none brings the default back.
  Ref<DifficultyScaleSettingVariable> ScaleSetting() const;
  void SetDifficultyScaleSetting(Ref<DifficultyScaleSettingVariable> setting) { _scaleSetting = setting; }
  Ref<DifficultyDistributionSettingVariable> DistributionSetting() const;
  void SetDistributionSetting(Ref<DifficultyDistributionSettingVariable> setting) { _distributionSetting = setting; }

  void GameStart();
  void BattleWin();
  void SectionDone();
  void UpdateSectionDifficulty();

  void ForceIncreaseBattleDifficulty(float increasedDifficulty) { CurrentBattleDifficulty += increasedDifficulty; }
  void ForceBattleDifficulty(float forcedDifficulty) { CurrentBattleDifficulty = forcedDifficulty; }
  void ForceSetDifficulty(Vector2 forcedDifficulty) { SectionDifficultyRange = forcedDifficulty; }

  // All for the players who have joined.
  float AdditionalStartDifficulty() const;
  float IncreaseDifficultyPerBattle() const;
  float IncrementDifficultyPerSection() const;
  float MonsterDifficultyValue() const;
  float TankAiDifficultyValue() const;
  float LevelDifficultyValue() const;
  float ConveyorBreakDifficultyValue() const;
  float MinimumMonsterSpawnTime() const;

  float HardAddition() const;
  float HardMultiplier() const;

 private:
  float Share(float percent, float divisor) const;

  Ref<DifficultyScaleSettingVariable> _scaleSetting;
  Ref<DifficultyDistributionSettingVariable> _distributionSetting;
};

}  // namespace gearlock
