#include "game/replication/HealthTankNetworkController.h"

#include "engine/net/Describe.h"
#include "game/core/events/GameEvent.h"
#include "game/core/observable/Variables.h"

namespace gearlock {

DESCRIBE(HealthTankNetworkController) {
  FIELDS(healthManaged, _maxHealth, armorManaged, maxArmorManaged, tankDestroyedEvent, healthManagedEnemy,
         _maxHealthEnemy, armorManagedEnemy, maxArmorManagedEnemy, tankDestroyedEventEnemy);
  REQUIRED(healthManaged, _maxHealth, armorManaged, maxArmorManaged, tankDestroyedEvent, healthManagedEnemy,
           _maxHealthEnemy, armorManagedEnemy, maxArmorManagedEnemy, tankDestroyedEventEnemy);
  REPLICATED(HealthValue, MaxHealthValue, ArmorValue, MaxArmorValue, HealthValueEnemy, MaxHealthValueEnemy,
             ArmorValueEnemy, MaxArmorValueEnemy, isInit);
  OPERATIONS(AllyTankDestroyListener, EnemyTankDestroyListener);
  REMOTE(RPCSetAllyDestroy, Host, Clients);
  REMOTE(RPCSetEnemyDestroy, Host, Clients);
}

void HealthTankNetworkController::OnSpawned() {
  instance = this;
  if (HasStateAuthority()) isInit = true;
  Sync();
}

void HealthTankNetworkController::OnLateUpdate() {
  if (IsSpawned()) Sync();
}

void HealthTankNetworkController::Sync() {
  if (!isInit) return;
  // Each limit before what it limits.
  Mirror(MaxHealthValue, _maxHealth);
  Mirror(HealthValue, healthManaged);
  Mirror(MaxArmorValue, maxArmorManaged);
  Mirror(ArmorValue, armorManaged);
  Mirror(MaxHealthValueEnemy, _maxHealthEnemy);
  Mirror(HealthValueEnemy, healthManagedEnemy);
  Mirror(MaxArmorValueEnemy, maxArmorManagedEnemy);
  Mirror(ArmorValueEnemy, armorManagedEnemy);
}

void HealthTankNetworkController::Mirror(Replicated<int>& shared, const Ref<IntVariable>& variable) {
  if (!variable || *shared == variable->Value()) return;
  if (HasStateAuthority())
    shared = variable->Value();
  else
    variable->SetValue(*shared);
}

void HealthTankNetworkController::AllyTankDestroyListener() {
  isGameEnd = true;
  if (HasStateAuthority()) RPCSetAllyDestroy();
}

void HealthTankNetworkController::EnemyTankDestroyListener() {
  isGameEnd = true;
  if (HasStateAuthority()) RPCSetEnemyDestroy();
}

// The call may be here before the last value is, and those who hear of the end look at the health.

void HealthTankNetworkController::RPCSetAllyDestroy() {
  REMOTE_CALL(RPCSetAllyDestroy);
  healthManaged->SetValue(0);
  tankDestroyedEvent->Raise();
}

void HealthTankNetworkController::RPCSetEnemyDestroy() {
  REMOTE_CALL(RPCSetEnemyDestroy);
  healthManagedEnemy->SetValue(0);
  tankDestroyedEventEnemy->Raise();
}

}  // namespace gearlock
