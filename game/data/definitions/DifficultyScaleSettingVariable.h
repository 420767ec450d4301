#pragma once
#include "engine/math/Curve.h"
#include "game/core/AssetPath.h"

namespace gearlock {

/// How fast the battle difficulty grows in a run. Curves go by the number of players.
class DifficultyScaleSettingVariable : public DataAsset {
  ENGINE_CLASS(DifficultyScaleSettingVariable, DataAsset)

 public:
  ASSET(DifficultyScaleSettingVariable, GetDefaultDifficultyScaleSetting,
        "Variable/Difficulty/Variable_DifficultyScaleSetting_Default");

  float StartBattleDifficulty() const { return _startBattleDifficulty; }
  float IncrementBossConstant() const { return _incrementBossConstant; }
  float AverageBattlePerSection() const { return _averageBattlePerSection; }
  float DifficultyAdditionPerStar() const { return _difficultyAdditionPerStar; }
  const Curve& AdditionalStartBattleDifficulty() const { return _additionalStartBattleDifficulty; }
  const Curve& IncrementDifficultyPerBattle() const { return _incrementDifficultyPerBattle; }
  const Curve& IncrementDifficultyPerSection() const { return _incrementDifficultyPerSection; }
  float MonsterMultiplier() const { return _monsterMultiplier; }
  float TankAiMultiplier() const { return _tankAiMultiplier; }
  float LevelMultiplier() const { return _levelMultiplier; }
  float ConveyorBreakMultiplier() const { return _conveyorBreakMultiplier; }
  float HardAiAdditional() const { return _hardAiAdditional; }
  float HardAiMultiplier() const { return _hardAiMultiplier; }
  /// Seconds, for the players who have joined.
  float MinimumMonsterSpawnTime() const;

  /// The battle difficulty that an average run meets there; sections count from 0.
  float GetDifficultyPrediction(int sectionId, int playerCount, bool isHardEnemy, bool isBoss) const;

 private:
  float _startBattleDifficulty = 0;
  float _incrementBossConstant = 0;  // how far the boss lies above its section's upper bound
  float _averageBattlePerSection = 0;
  float _difficultyAdditionPerStar = 0;
  Curve _additionalStartBattleDifficulty;
  Curve _incrementDifficultyPerBattle;
  Curve _incrementDifficultyPerSection;
  // These four divide their share of the difficulty; 0 switches it off.
  float _monsterMultiplier = 0;
  float _tankAiMultiplier = 0;
  float _levelMultiplier = 0;
  float _conveyorBreakMultiplier = 0;
  float _hardAiAdditional = 3;
  float _hardAiMultiplier = 1.2f;
  Curve _minMonsterSpawnTimePerPlayer;
};

}  // namespace gearlock
