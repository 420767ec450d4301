#pragma once
#include "engine/net/NetworkBehaviour.h"
#include "game/core/Core.h"

namespace gearlock {

class ItemResourceInstanceData;
class TankData;

/// Notes in the save what the players learn about the enemy tank, in a session on every device.
class TankEnemyDiscoveryManager : public NetworkBehaviour {
  ENGINE_CLASS(TankEnemyDiscoveryManager, NetworkBehaviour)

 public:
  void OnEnemyEncountered();
  void OnEnemyTankGetShot(Shared<ItemResourceInstanceData> itemDamaging);
  void OnEnemyTankFire(Shared<ItemResourceInstanceData> data);
  void OnEnemyTankDefeated();

 private:
  void OnEnabled() override { OnEnemyEncountered(); }
  // Shots fly on the host alone.
  void RPCNoteHit(std::string shot);
  void RPCNoteFired(std::string shot);

  Ref<TankData> enemyTankData;
};

}  // namespace gearlock
