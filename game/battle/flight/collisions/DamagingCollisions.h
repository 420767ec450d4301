#pragma once
// Behaviours by which projectiles lose durability.
#include "game/battle/flight/TankProjectileCollision.h"

namespace gearlock {

/// The usual one: strikes as the base does, and takes what it is dealt.
class TPCDealMidAirDamage : public TankProjectileCollision {
  ENGINE_CLASS(TPCDealMidAirDamage, TankProjectileCollision)

 public:
  CollisionOutcome OnGetDamagedByProjectile(Projectile& current, int damage, ProjectileCollisionResult) override;
};

/// Strikes past every defence and every element.
class TPCDealMidAirDamageMjolnir : public TankProjectileCollision {
  ENGINE_CLASS(TPCDealMidAirDamageMjolnir, TankProjectileCollision)

 public:
  CollisionOutcome Collide(Projectile& current, Projectile& opposing) override;

 private:
  bool isCollideWithAlly = false, isCollideWithEnemy = true;
};

/// Strikes with the durability of its whole group, and spreads what it takes over the group.
class TPCSyncDurability : public TankProjectileCollision {
  ENGINE_CLASS(TPCSyncDurability, TankProjectileCollision)

 public:
  CollisionOutcome Collide(Projectile& current, Projectile& opposing) override;
  CollisionOutcome OnGetDamagedByProjectile(Projectile& current, int damage, ProjectileCollisionResult) override;
};

/// A marker without any behaviour.
class TPCTypeNul : public Component {
  ENGINE_CLASS(TPCTypeNul, Component)
};

}  // namespace gearlock
