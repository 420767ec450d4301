#include "game/battle/status/TankEnemyDiscoveryManager.h"

#include "game/data/definitions/TankData.h"
#include "game/data/save/SaveGameTankDiscoveryVariable.h"
#include "game/gameplay/items/ItemResourceInstanceData.h"

namespace gearlock {

DESCRIBE(TankEnemyDiscoveryManager) {
  FIELDS(enemyTankData);
  REQUIRED(enemyTankData);
  OPERATIONS(OnEnemyEncountered, OnEnemyTankGetShot, OnEnemyTankFire, OnEnemyTankDefeated);
}

// An empty slot has no id, and the save ignores notes without one.

void TankEnemyDiscoveryManager::OnEnemyEncountered() {
  SaveGameTankDiscoveryVariable::Get()->NoteTankEncountered(enemyTankData->GetTankID());
}

void TankEnemyDiscoveryManager::OnEnemyTankGetShot(Shared<ItemResourceInstanceData> itemDamaging) {
  const Ref<TankVariable> tank = enemyTankData->TankVariable();
  if (!tank) return;
  const Ref<ItemResourceData> hitting = itemDamaging->currentData->GetMostBasicForm();
  const auto isKin = [&](const Ref<ItemResourceData>& listed) {
    return listed->GetMostBasicForm()->GetID() == hitting->GetID();
  };
  if (tank->Weaknesses.Any(isKin))
    SaveGameTankDiscoveryVariable::Get()->NoteTankHitWithWeakness(tank->GetID(), hitting);
  else if (tank->Immunities.Any(isKin))
    SaveGameTankDiscoveryVariable::Get()->NoteTankHitWithImmunity(tank->GetID(), hitting);
}

void TankEnemyDiscoveryManager::OnEnemyTankFire(Shared<ItemResourceInstanceData> data) {
  SaveGameTankDiscoveryVariable::Get()->NoteTankFiringProjectile(enemyTankData->GetTankID(),
                                                                 data->currentData->GetMostBasicForm());
}

void TankEnemyDiscoveryManager::OnEnemyTankDefeated() {
  SaveGameTankDiscoveryVariable::Get()->NoteTankDefated(enemyTankData->GetTankID());
}

}  // namespace gearlock
