#pragma once
#include "engine/net/NetworkBehaviour.h"
#include "game/core/Core.h"

namespace gearlock {

class GameEvent;
class IntVariable;

/// Health and armour of both tanks, and their destruction, as the host tells them to the clients.
class HealthTankNetworkController : public NetworkBehaviour {
  ENGINE_CLASS(HealthTankNetworkController, NetworkBehaviour)

 public:
  static inline GameLocal<Ref<HealthTankNetworkController>> instance;

  /// A session's battle is over: holes and hazards that go from now on are cleared away and not mended.
  static bool IsClearingUp() { return *instance && (*instance)->isGameEnd; }

  // For the tank-destroyed channels, on every peer.
  void AllyTankDestroyListener();
  void EnemyTankDestroyListener();

  /// The host shares the variable's value, and the clients take it over.
  static void Mirror(const NetworkBehaviour& owner, Replicated<int>& shared, const Ref<IntVariable>& variable);

  bool isGameEnd = false;  // a tank has been destroyed

 private:
  void OnSpawned() override;
  void OnLateUpdate() override;
  void Sync();
  void RPCSetAllyDestroy();
  void RPCSetEnemyDestroy();

  Ref<IntVariable> healthManaged, _maxHealth, armorManaged, maxArmorManaged;
  Ref<IntVariable> healthManagedEnemy, _maxHealthEnemy, armorManagedEnemy, maxArmorManagedEnemy;
  Ref<GameEvent> tankDestroyedEvent, tankDestroyedEventEnemy;

  Replicated<int> HealthValue, MaxHealthValue, ArmorValue, MaxArmorValue;
  Replicated<int> HealthValueEnemy, MaxHealthValueEnemy, ArmorValueEnemy, MaxArmorValueEnemy;
  Replicated<bool> isInit;  // the host has written the values once
};

}  // namespace gearlock
