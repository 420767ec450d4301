/*
 * Describes the data that projectile traits share, including the private weights GetValue sums.
 */
#include "game/battle/buffs/TankProjectileModifier.h"

namespace gearlock {

DESCRIBE(TankProjectileModifier) {
  FIELDS(BuffName, BuffSprite, vfxTrailMidAir, vfxEffectOnBelt, valueConst, opportunityValueMultiplier,
         attributeValueMultiplier);
}

}  // namespace gearlock
