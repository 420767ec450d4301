#include "game/battle/status/TankEnemyDiscoveryManager.h"

#include "engine/net/Describe.h"
#include "game/data/definitions/TankData.h"
#include "game/data/registry/ProjectileExtension.h"
#include "game/data/save/SaveGameTankDiscoveryVariable.h"
#include "game/gameplay/items/ItemResourceInstanceData.h"

namespace gearlock {

DESCRIBE(TankEnemyDiscoveryManager) {
  FIELDS(enemyTankData);
  REQUIRED(enemyTankData);
  OPERATIONS(OnEnemyEncountered, OnEnemyTankGetShot, OnEnemyTankFire, OnEnemyTankDefeated);
  REMOTE(RPCNoteHit, Host, Everyone);
  REMOTE(RPCNoteFired, Host, Everyone);
}

// An empty slot has no id, and the save ignores notes without one.

void TankEnemyDiscoveryManager::OnEnemyEncountered() {
  SaveGameTankDiscoveryVariable::Get()->NoteTankEncountered(enemyTankData->GetTankID());
}

void TankEnemyDiscoveryManager::OnEnemyTankGetShot(Shared<ItemResourceInstanceData> itemDamaging) {
  RPCNoteHit(itemDamaging->currentData->GetMostBasicForm()->GetID());
}

void TankEnemyDiscoveryManager::RPCNoteHit(std::string shot) {
  REMOTE_CALL(RPCNoteHit, shot);
  const Ref<TankVariable> tank = enemyTankData->TankVariable();
  if (!tank) return;
  const auto isKin = [&](const Ref<ItemResourceData>& listed) { return listed->GetMostBasicForm()->GetID() == shot; };
  if (const int weakness = tank->Weaknesses.FindIndex(isKin); weakness >= 0)
    SaveGameTankDiscoveryVariable::Get()->NoteTankHitWithWeakness(tank->GetID(), tank->Weaknesses[weakness]);
  else if (const int immunity = tank->Immunities.FindIndex(isKin); immunity >= 0)
    SaveGameTankDiscoveryVariable::Get()->NoteTankHitWithImmunity(tank->GetID(), tank->Immunities[immunity]);
}

void TankEnemyDiscoveryManager::OnEnemyTankFire(Shared<ItemResourceInstanceData> data) {
  RPCNoteFired(data->currentData->GetMostBasicForm()->GetID());
}

void TankEnemyDiscoveryManager::RPCNoteFired(std::string shot) {
  REMOTE_CALL(RPCNoteFired, shot);
  Ref<ItemResourceData> fired;
  if (ProjectileExtension::TryGetProjectile(shot, fired))
    SaveGameTankDiscoveryVariable::Get()->NoteTankFiringProjectile(enemyTankData->GetTankID(), fired);
}

void TankEnemyDiscoveryManager::OnEnemyTankDefeated() {
  SaveGameTankDiscoveryVariable::Get()->NoteTankDefated(enemyTankData->GetTankID());
}

}  // namespace gearlock
