/*
 * Tints the listed particle systems, either plainly or with a gradient that keeps the colour and
 * fades opacity from 1 to 0.
 */
#include "game/character/aim/PointPing.h"

namespace gearlock {

DESCRIBE(PointPing) {
  FIELDS(coloredParticles, isUsingGradient);
  OPERATIONS(SetColor);
}

void PointPing::SetColor(Color pingColor) {
  for (const Ref<ParticleSystem>& particles : coloredParticles) {
    if (isUsingGradient)
      particles->SetStartGradient({{{0, pingColor}, {1, pingColor}}, {{0, 1}, {1, 0}}});
    else
      particles->SetColor(pingColor);
  }
}

}  // namespace gearlock
