/*
 * Passes the outcome of a battle on to the all-time record, the current expedition and two
 * variables of this run. A new run resets only those two variables, while the record and the
 * expedition keep their state.
 */
#include "game/data/save/GameResultData.h"

#include "game/core/observable/Variables.h"
#include "game/data/definitions/TankData.h"
#include "game/data/registry/StringsVariable.h"
#include "game/data/save/SaveGameExpedition.h"
#include "game/data/save/SaveGameProgression.h"

namespace gearlock {

DESCRIBE(GameResultData) { OPERATIONS(Win, Lose, NewPlaythrough); }

void GameResultData::Win() {
  // Without a variable for the enemy tank the win still counts below; only the two records of
  // defeated tanks stay as they are.
  if (const Ref<TankVariable> enemy = TankData::GetEnemyTank()->TankVariable()) {
    SaveGameProgression::Get()->AddDefeatedTank(enemy->GetID());
    PlaythroughDefeatedTanks()->Add(enemy->GetID());
    LogInfo("[ALL] defetaed tank added: " + enemy->GetID());
  }
  SaveGameProgression::Get()->AddWin();
  SaveGameExpedition::Get()->OnWin();
  PlaythroughWinTimes()->SetValue(PlaythroughWinTimes()->Value() + 1);
}

void GameResultData::Lose() { SaveGameProgression::Get()->AddLose(); }

void GameResultData::NewPlaythrough() {
  PlaythroughWinTimes()->SetValue(0);
  PlaythroughDefeatedTanks()->Clear();
}

}  // namespace gearlock
