/*
 * Tracks one running number, CurrentBattleDifficulty, and derives the other values from it.
 * GameStart sets it, BattleWin and SectionDone raise it, and the section range and boss minimum
 * are snapshots that UpdateSectionDifficulty takes from it. The amounts come from the scale
 * setting, mostly as curves evaluated at the crew size, while the distribution setting says which
 * percentage goes to monsters, tanks, levels and conveyor breaks.
 */
#include "game/data/definitions/DifficultyVariable.h"

#include "engine/object/Describe.h"
#include "game/character/Crew.h"
#include "game/data/definitions/DifficultyDistributionSettingVariable.h"
#include "game/data/definitions/DifficultyScaleSettingVariable.h"
#include "game/data/registry/VariableGetter.h"

namespace gearlock {

DESCRIBE(DifficultyVariable) {
  OPERATIONS(GameStart, BattleWin, SectionDone, UpdateSectionDifficulty, ForceIncreaseBattleDifficulty,
             ForceBattleDifficulty, ForceSetDifficulty, SetDifficultyScaleSetting, SetDistributionSetting);
}

// Falls back at each call, so a default is never stored in the field and clearing the override is
// enough to return to it.
Ref<DifficultyScaleSettingVariable> DifficultyVariable::ScaleSetting() const {
  return _scaleSetting ? _scaleSetting : DifficultyScaleSettingVariable::GetDefaultDifficultyScaleSetting();
}

Ref<DifficultyDistributionSettingVariable> DifficultyVariable::DistributionSetting() const {
  return _distributionSetting ? _distributionSetting : VariableGetter::GetDefaultDificultyDistributionSetting();
}

void DifficultyVariable::GameStart() {
  CurrentBattleDifficulty = ScaleSetting()->StartBattleDifficulty() + AdditionalStartDifficulty();
  // The range is derived from the number just set, so this has to come second.
  UpdateSectionDifficulty();
}

// Leaves the section range alone: it already allows for the average number of wins.
void DifficultyVariable::BattleWin() { CurrentBattleDifficulty += IncreaseDifficultyPerBattle(); }

void DifficultyVariable::SectionDone() {
  CurrentBattleDifficulty += IncrementDifficultyPerSection();
  UpdateSectionDifficulty();
}

void DifficultyVariable::UpdateSectionDifficulty() {
  // With a current difficulty of 10, 4 battles per section and 2 per battle, the range is 10 to
  // 18; a boss constant of 5 then puts the boss minimum at 23.
  const float upper =
      CurrentBattleDifficulty + ScaleSetting()->AverageBattlePerSection() * IncreaseDifficultyPerBattle();
  SectionDifficultyRange = {CurrentBattleDifficulty, upper};
  SectionBossMinDifficulty = upper + ScaleSetting()->IncrementBossConstant();
}

float DifficultyVariable::AdditionalStartDifficulty() const {
  return ScaleSetting()->AdditionalStartBattleDifficulty().Evaluate(CrewSize());
}

float DifficultyVariable::IncreaseDifficultyPerBattle() const {
  return ScaleSetting()->IncrementDifficultyPerBattle().Evaluate(CrewSize());
}

float DifficultyVariable::IncrementDifficultyPerSection() const {
  return ScaleSetting()->IncrementDifficultyPerSection().Evaluate(CrewSize());
}

float DifficultyVariable::MonsterDifficultyValue() const {
  return Share(DistributionSetting()->MonsterRatioPerPlayer(CrewSize()), ScaleSetting()->MonsterMultiplier());
}

float DifficultyVariable::TankAiDifficultyValue() const {
  return Share(DistributionSetting()->TankAIRatioPerPlayer(CrewSize()), ScaleSetting()->TankAiMultiplier());
}

float DifficultyVariable::LevelDifficultyValue() const {
  return Share(DistributionSetting()->LevelRatioPerPlayer(CrewSize()), ScaleSetting()->LevelMultiplier());
}

float DifficultyVariable::ConveyorBreakDifficultyValue() const {
  return Share(DistributionSetting()->ConveyorRatioPerPlayer(CrewSize()), ScaleSetting()->ConveyorBreakMultiplier());
}

float DifficultyVariable::Share(float percent, float divisor) const {
  // At difficulty 20, 50 percent and a divisor of 2 give 20 * 0.5 / 2 = 5. A divisor of zero or
  // less switches the share off instead of dividing by it.
  return divisor > 0 ? CurrentBattleDifficulty * (percent / 100) / divisor : 0;
}

float DifficultyVariable::MinimumMonsterSpawnTime() const { return ScaleSetting()->MinimumMonsterSpawnTime(); }

float DifficultyVariable::HardAddition() const { return ScaleSetting()->HardAiAdditional(); }

float DifficultyVariable::HardMultiplier() const { return ScaleSetting()->HardAiMultiplier(); }

}  // namespace gearlock
