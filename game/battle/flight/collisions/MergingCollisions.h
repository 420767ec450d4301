#pragma once
// Behaviours that make one projectile of two.
#include "game/battle/flight/collisions/ShieldingCollisions.h"

namespace gearlock {

/// Takes over shares of the other's numbers, rounded up.
class TPCAbsorbProjectile : public TankProjectileCollision {
  ENGINE_CLASS(TPCAbsorbProjectile, TankProjectileCollision)

 public:
  CollisionOutcome Collide(Projectile& current, Projectile& opposing) override;

 private:
  void AbsorbTraits(Projectile& current, const ItemResourceInstanceData& absorbed) const;

  float damageAbsorbtionRatio = 0.5f, durabilityAbsorbtionRatio = 1, speedAbsorbtionRatio = 0;
  bool killAbsorbedProjectile = true;
  bool absorbDebuff = true;  // and the other's stealth and shield, which work through these two:
  Ref<TPCDivineShield> tpcDivineShield;
  Ref<TPCStealth> tPCStealth;
};

/// Spends itself to speed the other up.
class TPCGattai : public TankProjectileCollision {
  ENGINE_CLASS(TPCGattai, TankProjectileCollision)

 public:
  CollisionOutcome Collide(Projectile& current, Projectile& opposing) override;

 private:
  float velocityAddition = 1;
  Ref<TankProjectileState> stateAfterGattai;  // for the other; none: it keeps its own
};

/// Spends itself to give the other its speed, damage and durability.
class TPCGiveStats : public TankProjectileCollision {
  ENGINE_CLASS(TPCGiveStats, TankProjectileCollision)

 public:
  CollisionOutcome Collide(Projectile& current, Projectile& opposing) override;

 private:
  Ref<SceneObject> effectOnCollide;
};

}  // namespace gearlock
