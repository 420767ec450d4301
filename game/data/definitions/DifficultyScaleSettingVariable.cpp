/*
 * Predicts battle difficulty from a section's number, the player count and the kind of enemy.
 */
#include "game/data/definitions/DifficultyScaleSettingVariable.h"

#include "engine/object/Describe.h"
#include "game/character/Crew.h"

namespace gearlock {

DESCRIBE(DifficultyScaleSettingVariable) {
  FIELDS(_startBattleDifficulty, _incrementBossConstant, _averageBattlePerSection, _difficultyAdditionPerStar,
         _additionalStartBattleDifficulty, _incrementDifficultyPerBattle, _incrementDifficultyPerSection);
  FIELDS(_monsterMultiplier, _tankAiMultiplier, _levelMultiplier, _conveyorBreakMultiplier, _hardAiAdditional,
         _hardAiMultiplier, _minMonsterSpawnTimePerPlayer);
}

float DifficultyScaleSettingVariable::MinimumMonsterSpawnTime() const {
  return _minMonsterSpawnTimePerPlayer.Evaluate(CrewSize());
}

float DifficultyScaleSettingVariable::GetDifficultyPrediction(int sectionId, int playerCount, bool isHardEnemy,
                                                              bool isBoss) const {
  const float perBattle = _incrementDifficultyPerBattle.Evaluate(playerCount);
  // A section counts one battle more than its average: 3 battles at 2 each and a section step of 4
  // give (3 + 1) * 2 + 4 = 12.
  const float perSection =
      (_averageBattlePerSection + 1) * perBattle + _incrementDifficultyPerSection.Evaluate(playerCount);
  float value =
      _startBattleDifficulty + _additionalStartBattleDifficulty.Evaluate(playerCount) + perSection * sectionId;
  // The boss comes after the section's average battles: with 3 at 2 each and a constant of 5, it
  // adds 5 + 6 = 11.
  if (isBoss) value += _incrementBossConstant + _averageBattlePerSection * perBattle;
  // Comes last, so the boss's addition is scaled too. With the default values, 10 becomes 10 * 1.2
  // + 3 = 15.
  return isHardEnemy ? value * _hardAiMultiplier + _hardAiAdditional : value;
}

}  // namespace gearlock
