/*
 * Answers the result screen's questions about the battle by looking them up in the game's
 * registries at the moment of the call. Only the outcome, the events and the enemy tank are fixed
 * at construction; money, difficulty, section and modifiers are read anew, so an answer changes
 * when they do. Reading the money leaves it alone, while CalculcateMoney and SetMoney write to it.
 */
#include "game/rewards/result/GameResultModel.h"

#include "game/battle/status/BattleStateVariable.h"
#include "game/core/input/InputButtons.h"
#include "game/core/observable/Variables.h"
#include "game/data/definitions/MissionSingle.h"
#include "game/data/definitions/MoneyRegulator.h"
#include "game/data/definitions/TankData.h"
#include "game/data/definitions/TankVariable.h"
#include "game/data/registry/GameEconomySetting.h"
#include "game/data/registry/ModifierExtension.h"
#include "game/data/registry/PlayerDataSet.h"
#include "game/data/registry/TutorialExtension.h"
#include "game/data/registry/VariableGetter.h"
#include "game/data/save/SaveGameTankDiscoveryVariable.h"
#include "game/mainmenu/missions/QuestActions.h"

namespace gearlock {

// Build the model while the enemy tank's data is still set, since it is read here at once. Only
// its TankVariable may be null, and then no discovery record is asked for.
GameResultModel::GameResultModel(bool isWin, Ref<GameEvent> loseStartEvent, Ref<GameEvent> winStartEvent,
                                 Ref<GameEvent> resultCloseScreenEvent)
    : IsWin(isWin),
      LoseStartEvent(loseStartEvent),
      WinStartEvent(winStartEvent),
      ResultCloseScreenEvent(resultCloseScreenEvent),
      _enemyTankVariable(TankData::GetEnemyTank()->TankVariable()) {
  // Asking makes the record of a tank that is met for the first time.
  if (_enemyTankVariable) SaveGameTankDiscoveryVariable::Get()->GetTankDiscoveryData(_enemyTankVariable->GetID());
}

// Every section pays as the first does, and a boss as any other tank.
int GameResultModel::GetGainedMoney() const {
  // Only the difficulty varies the sum. IsWin has no part in it, so a lost battle gets the same
  // figure.
  return GameEconomySetting::Get()->BattleWinCoinReward(1, IsHard(), false);
}

// Adds on each call, so it must run once for a battle.
void GameResultModel::CalculcateMoney() { MoneyRegulator().AddMoney(GetGainedMoney()); }
int GameResultModel::GetMoney() const { return MoneyRegulator().Current(); }
// Replaces the amount instead of adding to it, which is how a peer in a session takes over the
// host's total.
void GameResultModel::SetMoney(int value) { MoneyRegulator().SetMoney(value); }
// One part is the base and modifiers add to it: a sum of 2 gives 3 parts.
int GameResultModel::GetTankPartCount() const {
  return ModifierExtension::GetWholeSum("Tank Part Reward Addition") + 1;
}

bool GameResultModel::IsBoss() { return BattleStateVariable::Get()->IsFightingBoss(); }
bool GameResultModel::IsHard() const { return BattleStateVariable::Get()->IsFightingHard(); }
bool GameResultModel::IsInFirstTutorial() const { return TutorialExtension::IsInFirstTutorial(); }

// Tests for equality: a mission of length 3 is in its last section when the current section's
// value is 3.
bool GameResultModel::IsLastSection() {
  return VariableGetter::GetCurrentMission()->GetMissionLenght() == VariableGetter::GetCurrentSectionID()->Value();
}

bool GameResultModel::GetConfirmPressed() const {
  return VariableGetter::GetActivePlayerDataSet()->TakePress(InputButtons::UISubmit);
}

Shared<CutsceneDialogueAction> GameResultModel::GetLoseCutscene() const {
  return MissionData::Current().GetFailedDialogue();
}

Shared<CutsceneDialogueAction> GameResultModel::GetTutorialCutscene() const {
  return Make<CutsceneDialogueAction>(TutorialExtension::GetOpeningTutorialFinishedCutscene());
}

void GameResultModel::SetMissionFailed() { VariableGetter::GetCurrentMission()->SetMissionFailed(); }

}  // namespace gearlock
