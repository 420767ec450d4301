/*
 * Switches the emission of both particle systems together and tolerates that either is missing.
 * The state is read from the top one alone, so without it the answer is false even while the
 * bottom one emits.
 */
#include "game/presentation/effects/VFXSpeedUpConveyor.h"

#include "engine/render/ParticleSystem.h"

namespace gearlock {

DESCRIBE(VFXSpeedUpConveyor) {
  FIELDS(topParticle, botParticle);
  OPERATIONS(SetParticleActive);
}

bool VFXSpeedUpConveyor::IsParticleActive() const { return topParticle && topParticle->IsEmissionEnabled(); }

void VFXSpeedUpConveyor::SetParticleActive(bool isActive) {
  for (const Ref<ParticleSystem>& particles : {topParticle, botParticle})
    if (particles) particles->SetEmissionEnabled(isActive);
}

}  // namespace gearlock
