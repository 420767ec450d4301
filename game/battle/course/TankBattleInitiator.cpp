/*
 * Fills the tank slots and the ally's health on waking, and later, in Init, preloads assets and
 * asks for the intro if a real opponent is there. OnWake has to run before Init, which relies on
 * the sparring flag set there.
 */
#include "game/battle/course/TankBattleInitiator.h"

#include "game/core/observable/Variables.h"
#include "game/data/definitions/DifficultyVariable.h"
#include "game/data/definitions/TankData.h"
#include "game/data/registry/VariableGetter.h"
#include "game/gameplay/grab/ChannelableComponent.h"
#include "game/stage/hazards/DebuffHazardManager.h"

namespace gearlock {

DESCRIBE(TankBattleInitiator) {
  FIELDS(defaultEnemyTank, _onIntroWanted);
  REQUIRED(defaultEnemyTank);
  OPERATIONS(Init);
}

void TankBattleInitiator::OnWake() {
  if (!defaultEnemyTank) return;
  const Ref<TankData> ally = TankData::GetAllyTank(), enemy = TankData::GetEnemyTank();
  // Must be read before the slot is filled, or the default tank would pass for a real opponent.
  _isSparring = !enemy->TankVariable();
  if (_isSparring) enemy->SetTank(defaultEnemyTank);
  // An ally that has a tank and health left keeps both; at zero it gets its tank's starting health
  // again.
  if (ally->TankVariable() && TankData::GetTankHealth(false)->Value() > 0) return;
  if (!ally->TankVariable()) ally->SetTank(VariableGetter::GetTankSelectionCurrent());
  const int health = ally->TankVariable()->StartingPlayerHealth();
  TankData::GetTankMaxHealth(false)->SetValue(health);
  TankData::GetTankHealth(false)->SetValue(health);
}

void TankBattleInitiator::Init() {
  // Loaded now, not in the middle of the fight.
  VariableGetter::GetDifficultyData();
  AssetStore::LoadFolder<DebuffHazardManager>("TankBattle/Buffs/HazardManager");
  ChannelableComponent::IndicatorTemplate();
  const Ref<TankVariable> enemy = TankData::GetEnemyTank()->TankVariable();
  if (!_isSparring && enemy && !enemy->IsEmpty()) _onIntroWanted();
}

}  // namespace gearlock
