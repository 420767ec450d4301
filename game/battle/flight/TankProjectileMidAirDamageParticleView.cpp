/*
 * Turns a damage number into particle size and emission rates by reading it off curves. Either
 * particle system may be absent.
 */
#include "game/battle/flight/TankProjectileMidAirDamageParticleView.h"

#include "engine/render/ParticleSystem.h"

namespace gearlock {

DESCRIBE(TankProjectileMidAirDamageParticleView) {
  FIELDS(testDamage, mainParticle, secondaryParticle, mainEmmisionPerDamage, secondaryEmmisionPerDamage,
         scalePerDamage);
  OPERATIONS(SetDamageVisual, Test);
}

void TankProjectileMidAirDamageParticleView::SetDamageVisual(int damage) {
  // Kept as a float, the form in which the curves are evaluated.
  _damageNow = static_cast<float>(damage);
  if (mainParticle) {
    // Only the main particles grow with damage, equally on all axes; the secondary ones change
    // just their rate.
    mainParticle->GetObject().SetLocalScale(Vector3::One() * scalePerDamage.Evaluate(_damageNow));
    mainParticle->SetEmissionRate(mainEmmisionPerDamage.Evaluate(_damageNow));
  }
  if (secondaryParticle) secondaryParticle->SetEmissionRate(secondaryEmmisionPerDamage.Evaluate(_damageNow));
}

}  // namespace gearlock
