/*
 * Applies what a meeting does to durability, and reports back through a CollisionOutcome. The
 * plain kind wears down its own data, the Mjolnir kind writes to the opposing data, and the group
 * kind hands a hit to the group controller. An empty outcome means that the behaviour dealt or
 * took nothing, as when the side does not match or the group is gone.
 */
#include "game/battle/flight/collisions/DamagingCollisions.h"

#include "game/battle/flight/areas/TankProjectileSyncDurabilityController.h"

namespace gearlock {

DESCRIBE(TPCDealMidAirDamage) {}
DESCRIBE(TPCDealMidAirDamageMjolnir) { FIELDS(isCollideWithAlly, isCollideWithEnemy); }
DESCRIBE(TPCSyncDurability) {}
DESCRIBE(TPCTypeNul) {}

namespace {

/// None for a projectile that is in no group, or no longer.
Ref<TankProjectileSyncDurabilityController> MembershipOf(const TankProjectileMidAirView& projectile) {
  const auto member = projectile.Find<TankProjectileSyncDurabilityController>();
  if (!member || member->IsInGroup()) return member;
  // A controller left without a source is cleared away at this look, so callers must be ready for
  // null.
  Destroy(member);
  return nullptr;
}

}  // namespace

CollisionOutcome TPCDealMidAirDamage::OnGetDamagedByProjectile(Projectile& current, int damage,
                                                               ProjectileCollisionResult) {
  current.data->ReduceCurrentDurability(damage);
  return {.counts = true};
}

CollisionOutcome TPCDealMidAirDamageMjolnir::Collide(Projectile& current, Projectile& opposing) {
  if (!(current.isFromEnemy == opposing.isFromEnemy ? isCollideWithAlly : isCollideWithEnemy)) return {};
  // Goes straight to the data, not through TryApplyDamage as the group kind does. The maximum
  // counts, so a projectile worn from 3 to 1 still deals 3.
  opposing.data->ReduceCurrentDurability(current.data->GetMaxDurability());
  return {.counts = true};
}

CollisionOutcome TPCSyncDurability::Collide(Projectile& current, Projectile& opposing) {
  if (!ActsOnSideOf(current, opposing)) return {};
  const auto member = MembershipOf(current);
  if (!member) return {};

  // Built on maximum durabilities, so wear on the members does not lower this figure.
  int damage = member->GetTotalInitialDurability();
  const ProjectileCollisionResult effectiveness = Effectiveness(current, opposing);
  if (effectiveness == ProjectileCollisionResult::superEffective) {
    damage = current.data->GetMaxDurability() + 1;
    AnimateProjectileSuperEffective(current);
  } else if (effectiveness == ProjectileCollisionResult::notEffective) {
    damage = current.data->GetMaxDurability() - 1;
    AnimateProjectileNotEffective(current);
  }
  return {.counts = opposing.TryApplyDamage(damage, effectiveness), .isExclusive = true};
}

CollisionOutcome TPCSyncDurability::OnGetDamagedByProjectile(Projectile& current, int damage,
                                                             ProjectileCollisionResult) {
  const auto member = MembershipOf(current);
  if (!member) return {};
  member->OnGetDamaged(damage);
  return {.counts = true, .isExclusive = true};
}

}  // namespace gearlock
