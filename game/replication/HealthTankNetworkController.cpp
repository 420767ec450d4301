/*
 * Copies four numbers per tank from the host's variables to the clients' and reports the
 * destruction of either tank. Sync runs on spawn, in every late update once spawned, and on a
 * change of either armour value; Mirror picks the direction by state authority, so both sides
 * share one path. The destroy listeners note the end on the peer where they run, and just the host
 * passes it on by a remote call.
 */
#include "game/replication/HealthTankNetworkController.h"

#include "engine/data/ForeignNumber.h"
#include "engine/net/Describe.h"
#include "game/core/events/GameEvent.h"
#include "game/core/observable/Variables.h"

namespace gearlock {

DESCRIBE(HealthTankNetworkController) {
  FIELDS(healthManaged, _maxHealth, armorManaged, maxArmorManaged, tankDestroyedEvent, healthManagedEnemy,
         _maxHealthEnemy, armorManagedEnemy, maxArmorManagedEnemy, tankDestroyedEventEnemy);
  REQUIRED(healthManaged, _maxHealth, armorManaged, maxArmorManaged, tankDestroyedEvent, healthManagedEnemy,
           _maxHealthEnemy, armorManagedEnemy, maxArmorManagedEnemy, tankDestroyedEventEnemy);
  REPLICATED(HealthValue, MaxHealthValue, MaxArmorValue, HealthValueEnemy, MaxHealthValueEnemy, MaxArmorValueEnemy,
             isInit);
  // Armour that breaks is heard. After a loss on the line several values arrive in one frame.
  REPLICATED_WITH_NOTICE(ArmorValue, Sync);
  REPLICATED_WITH_NOTICE(ArmorValueEnemy, Sync);
  OPERATIONS(AllyTankDestroyListener, EnemyTankDestroyListener);
  REMOTE(RPCSetAllyDestroy, Host, Clients);
  REMOTE(RPCSetEnemyDestroy, Host, Clients);
}

void HealthTankNetworkController::OnSpawned() {
  instance = this;
  // Set just before Sync, so the host writes the flag and the values in one go.
  if (HasStateAuthority()) isInit = true;
  Sync();
}

void HealthTankNetworkController::OnLateUpdate() {
  if (IsSpawned()) Sync();
}

void HealthTankNetworkController::Sync() {
  // Without this, a client could take shared values the host has not yet written over its own
  // variables.
  if (!isInit) return;
  // Each limit before what it limits.
  Mirror(*this, MaxHealthValue, _maxHealth);
  Mirror(*this, HealthValue, healthManaged);
  Mirror(*this, MaxArmorValue, maxArmorManaged);
  Mirror(*this, ArmorValue, armorManaged);
  Mirror(*this, MaxHealthValueEnemy, _maxHealthEnemy);
  Mirror(*this, HealthValueEnemy, healthManagedEnemy);
  Mirror(*this, MaxArmorValueEnemy, maxArmorManagedEnemy);
  Mirror(*this, ArmorValueEnemy, armorManagedEnemy);
}

void HealthTankNetworkController::Mirror(const NetworkBehaviour& owner, Replicated<int>& shared,
                                         const Ref<IntVariable>& variable) {
  // Equal values end here, which spares a write or a needless SetValue. With 100 shared and 80 in
  // the variable, the host shares 80, while a client sets its variable from the 100.
  if (!variable || *shared == variable->Value()) return;
  if (owner.HasStateAuthority())
    shared = variable->Value();
  else
    variable->SetValue(CutForeignNumber(*shared));
}

void HealthTankNetworkController::AllyTankDestroyListener() {
  isGameEnd = true;
  // If the event raised on a client leads back here, the authority check stops another call.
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
