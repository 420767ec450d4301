#pragma once
#include "game/core/Core.h"

namespace gearlock {

class ItemResourceInstanceData;
class TankData;

/// Notes in the save what the players learn about the enemy tank.
class TankEnemyDiscoveryManager : public Component {
  ENGINE_CLASS(TankEnemyDiscoveryManager, Component)

 public:
  void OnEnemyEncountered();
  void OnEnemyTankGetShot(Shared<ItemResourceInstanceData> itemDamaging);
  void OnEnemyTankFire(Shared<ItemResourceInstanceData> data);
  void OnEnemyTankDefeated();

 private:
  void OnEnabled() override { OnEnemyEncountered(); }

  Ref<TankData> enemyTankData;
};

}  // namespace gearlock
