/*
 * Lets one projectile strengthen another when they meet. Absorbing works towards the current
 * projectile, while the other two kinds feed the opposing one and then end the current one. Each
 * Collide leaves at once with an empty outcome if the meeting is to be ignored. Where numbers are
 * read from the giver, it is marked dead only afterwards.
 */
#include "game/battle/flight/collisions/MergingCollisions.h"

#include "game/battle/flight/FlightEffects.h"
#include "game/battle/flight/TankProjectileState.h"

namespace gearlock {

DESCRIBE(TPCAbsorbProjectile) {
  FIELDS(damageAbsorbtionRatio, durabilityAbsorbtionRatio, speedAbsorbtionRatio, killAbsorbedProjectile, absorbDebuff,
         tpcDivineShield, tPCStealth);
}
DESCRIBE(TPCGattai) { FIELDS(velocityAddition, stateAfterGattai); }
DESCRIBE(TPCGiveStats) { FIELDS(effectOnCollide); }

CollisionOutcome TPCAbsorbProjectile::Collide(Projectile& current, Projectile& opposing) {
  if (IsCollisionShouldBeIgnored(current, opposing)) return {};
  const ItemResourceInstanceData& absorbed = *opposing.data;
  if (absorbDebuff) AbsorbTraits(current, absorbed);
  // Damage 5 at a ratio of 0.5 gives 2.5, which becomes 3. Durability is rounded up likewise, but
  // speed is passed on unrounded.
  current.AddDamageEffector(
      current.MakeEffector(std::ceil(damageAbsorbtionRatio * static_cast<float>(absorbed.CurrentDamage()))));
  current.AddSpeedEffector(current.MakeEffector(speedAbsorbtionRatio * absorbed.CurrentSpeed()));
  current.AddDurability(CeilToInt(durabilityAbsorbtionRatio * static_cast<float>(absorbed.CurrentDurability())));
  if (killAbsorbedProjectile) opposing.SetAsDead(false);
  return {.counts = true};
}

void TPCAbsorbProjectile::AbsorbTraits(Projectile& current, const ItemResourceInstanceData& absorbed) const {
  for (const Ref<TankBuff>& debuff : absorbed.CurrentDebuff()) current.AddDebuff(debuff);
  // The flag and the behaviour go together, since TPCStealth does nothing without the flag and is
  // what clears it. A projectile that already has the flag is not given the behaviour again.
  if (absorbed.IsCurrentlyStealth() && !current.data->IsCurrentlyStealth()) {
    current.SetStealth(true);
    current.AddOnProjectileCollision(tPCStealth);
  }
  if (absorbed.IsCurrentlyDivineShield() && !current.data->IsCurrentlyDivineShield()) {
    current.SetDivineShield(true);
    current.AddOnProjectileCollision(tpcDivineShield);
  }
}

CollisionOutcome TPCGattai::Collide(Projectile& current, Projectile& opposing) {
  if (IsCollisionShouldBeIgnored(current, opposing)) return {};
  opposing.AddSpeedEffector(opposing.MakeEffector(velocityAddition));
  if (stateAfterGattai) opposing.ChangeStateTo(stateAfterGattai);
  current.SetAsDead(true);
  return {.counts = true};
}

CollisionOutcome TPCGiveStats::Collide(Projectile& current, Projectile& opposing) {
  if (IsCollisionShouldBeIgnored(current, opposing)) return {};
  FlightEffects::ShowClients(FlightEffects::Beside(effectOnCollide, opposing.GetObject()), effectOnCollide);
  opposing.AddSpeedEffector(opposing.MakeEffector(current.data->CurrentSpeed()));
  opposing.AddDamageEffector(opposing.MakeEffector(static_cast<float>(current.data->CurrentDamage())));
  // The current durability is given, not the maximum: a giver worn from 3 to 1 adds 1.
  opposing.AddDurability(current.data->CurrentDurability());
  current.SetAsDead(true);
  return {.counts = true};
}

}  // namespace gearlock
