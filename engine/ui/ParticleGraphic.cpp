/*
 * Paints the particle system found beside the graphic with the graphic's own view, or nothing
 * without one.
 */
#include "engine/ui/ParticleGraphic.h"

#include "engine/object/Describe.h"
#include "engine/render/Painter.h"
#include "engine/render/ParticleSystem.h"

namespace engine {

DESCRIBE(ParticleGraphic) {}

void ParticleGraphic::Paint(Painter& painter) {
  if (const Ref<ParticleSystem> particles = Find<ParticleSystem>()) particles->Paint(painter, View());
}

}  // namespace engine
