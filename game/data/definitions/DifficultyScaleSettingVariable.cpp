#include "game/data/definitions/DifficultyScaleSettingVariable.h"

#include "engine/object/Describe.h"
#include "game/character/Crew.h"
#include "game/core/observable/Variables.h"
#include "game/data/definitions/MissionData.h"
#include "game/data/save/GameResultData.h"

namespace gearlock {

DESCRIBE(DifficultyScaleSettingVariable) {
  FIELDS(_startBattleDifficulty, _incrementBossConstant, _averageBattlePerSection, _difficultyAdditionPerStar,
         _additionalStartBattleDifficulty, _incrementDifficultyPerBattle, _incrementDifficultyPerSection);
  FIELDS(_monsterMultiplier, _tankAiMultiplier, _levelMultiplier, _conveyorBreakMultiplier, _hardAiAdditional,
         _hardAiMultiplier, _minMonsterSpawnTimePerPlayer);
  FIELDS(_tankHealthPerMissionDifficulty, _reliefLostPerBattle, _tankSpeedPerMissionDifficulty);
}

float DifficultyScaleSettingVariable::MissionHealthFactor(bool isBoss) const {
  const float added = _tankHealthPerMissionDifficulty * MissionData::Current().IncreaseDifficultyValue();
  const float battlesWon = isBoss ? 0 : static_cast<float>(GameResultData::PlaythroughWinTimes()->Value());
  return 1 + (added < 0 ? added * std::max(0.0f, 1 - _reliefLostPerBattle * battlesWon) : added);
}

float DifficultyScaleSettingVariable::MissionSpeedFactor() const {
  return 1 + _tankSpeedPerMissionDifficulty.Evaluate(CrewSize()) * MissionData::Current().IncreaseDifficultyValue();
}

float DifficultyScaleSettingVariable::MinimumMonsterSpawnTime() const {
  return _minMonsterSpawnTimePerPlayer.Evaluate(CrewSize());
}

float DifficultyScaleSettingVariable::GetDifficultyPrediction(int sectionId, int playerCount, bool isHardEnemy,
                                                              bool isBoss) const {
  const float perBattle = _incrementDifficultyPerBattle.Evaluate(playerCount);
  const float perSection =
      (_averageBattlePerSection + 1) * perBattle + _incrementDifficultyPerSection.Evaluate(playerCount);
  float value =
      _startBattleDifficulty + _additionalStartBattleDifficulty.Evaluate(playerCount) + perSection * sectionId;
  if (isBoss) value += _incrementBossConstant + _averageBattlePerSection * perBattle;
  return isHardEnemy ? value * _hardAiMultiplier + _hardAiAdditional : value;
}

}  // namespace gearlock
