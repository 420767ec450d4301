/*
 * Answers yes-or-no questions about a projectile's position or time in its state by comparing one
 * reading with a set number. The decisions change nothing on the projectile, so they can be asked
 * at any time and in any order.
 */
#include "game/battle/flight/TankProjectileDecision.h"

#include "game/battle/flight/TankProjectileMidAirView.h"

namespace gearlock {

DESCRIBE(TankProjectileDecision) {}
DESCRIBE(PositionXLessThan) { FIELDS(comparator); }
DESCRIBE(TPDElapsedTime) { FIELDS(comparator); }
DESCRIBE(TPDPositionPercentage) { FIELDS(tankProjectileArea, comparator); }
DESCRIBE(TPDPositionPercentageLessThan) { FIELDS(tankProjectileArea, comparator); }

bool PositionXLessThan::Decide(const TankProjectileMidAirView& projectile) const {
  return projectile.GetObject().LocalPosition().x < comparator;
}

bool TPDElapsedTime::Decide(const TankProjectileMidAirView& projectile) const {
  // Reaching the time is enough, so a comparator of 0 holds from the start.
  return projectile.elapsedTimeOnState >= comparator;
}

bool TPDPositionPercentage::Decide(const TankProjectileMidAirView& projectile) const {
  // Strict, like its counterpart below: at exactly 0.5 with a comparator of 0.5, neither of the
  // two holds.
  return projectile.Progress(tankProjectileArea) > comparator;
}

bool TPDPositionPercentageLessThan::Decide(const TankProjectileMidAirView& projectile) const {
  return projectile.Progress(tankProjectileArea) < comparator;
}

}  // namespace gearlock
