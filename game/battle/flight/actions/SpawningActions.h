#pragma once
// Actions that make new projectiles. Once the battle is over they do nothing.
#include "game/battle/flight/TankProjectileAction.h"

namespace gearlock {

class ItemResourceData;

class TPASpawnProjectile : public TankProjectileAction {
  ENGINE_CLASS(TPASpawnProjectile, TankProjectileAction)

 public:
  void Act(Ref<TankProjectileMidAirView> projectile) override;

 private:
  Ref<SceneObject> splitSpecialEffect;
  Ref<ItemResourceData> spawnedProjectile;
  bool spawnOnSameLane = false;
  int spawnPosition = -1;  // 0 for the bottom lane and 1 for the top one, wherever the source is
};

/// A twin appears in the other lane. Neither splits again.
class TPASplitTwo : public TankProjectileAction {
  ENGINE_CLASS(TPASplitTwo, TankProjectileAction)

 public:
  void Act(Ref<TankProjectileMidAirView> projectile) override;

 private:
  Ref<SceneObject> splitSpecialEffect;
};

}  // namespace gearlock
