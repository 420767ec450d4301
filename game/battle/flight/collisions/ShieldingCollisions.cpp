/*
 * Uses up a shield or stealth on the first meeting or hit that finds it, and reports that one
 * outcome as exclusive.
 */
#include "game/battle/flight/collisions/ShieldingCollisions.h"

#include "game/battle/flight/FlightEffects.h"

namespace gearlock {

DESCRIBE(TPCDivineShield) {}
DESCRIBE(TPCStealth) { FIELDS(EffectOnRemovingStealth); }

CollisionOutcome TPCDivineShield::OnGetDamagedByProjectile(Projectile& current, int, ProjectileCollisionResult) {
  // Read before the flag is cleared, because the outcome below still needs the old value.
  const bool isShielded = current.data->IsCurrentlyDivineShield();
  if (isShielded) {
    current.SetDivineShield(false);
    current.RemoveOnProjectileCollision(this);
  }
  return {.counts = true, .isExclusive = isShielded};
}

CollisionOutcome TPCStealth::Collide(Projectile& current, Projectile& opposing) {
  // The behaviour stays attached once stealth is gone, so the flag test makes it do nothing in
  // later meetings.
  if (IsCollisionShouldBeIgnored(current, opposing) || !current.data->IsCurrentlyStealth()) return {};
  current.SetStealth(false);
  const Ref<SceneObject> effect = FlightEffects::Beside(EffectOnRemovingStealth, current.GetObject());
  if (effect && current.isFromEnemy) FlightEffects::Flip(*effect);
  return {.isExclusive = true};
}

CollisionOutcome TPCStealth::OnGetDamagedByProjectile(Projectile& current, int, ProjectileCollisionResult) {
  if (!current.data->IsCurrentlyStealth()) return {};
  current.SetStealth(false);
  return {.isExclusive = true};
}

}  // namespace gearlock
