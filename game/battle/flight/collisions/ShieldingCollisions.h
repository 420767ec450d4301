#pragma once
// Behaviours that spare a projectile one hit. They need a higher priority than the one that takes damage.
#include "game/battle/flight/TankProjectileCollision.h"

namespace gearlock {

class TPCDivineShield : public TankProjectileCollision {
  ENGINE_CLASS(TPCDivineShield, TankProjectileCollision)

 public:
  CollisionOutcome Collide(Projectile&, Projectile&) override { return {}; }
  CollisionOutcome OnGetDamagedByProjectile(Projectile& current, int, ProjectileCollisionResult) override;
};

/// In its first meeting the projectile neither strikes nor is struck.
class TPCStealth : public TankProjectileCollision {
  ENGINE_CLASS(TPCStealth, TankProjectileCollision)

 public:
  CollisionOutcome Collide(Projectile& current, Projectile& opposing) override;
  CollisionOutcome OnGetDamagedByProjectile(Projectile& current, int, ProjectileCollisionResult) override;

 private:
  Ref<SceneObject> EffectOnRemovingStealth;
};

}  // namespace gearlock
