/*
 * Starts three groups of particle systems together, two of them tinted by the caller.
 */
#include "game/presentation/effects/ProjectileWeaknessEffect.h"

namespace gearlock {

DESCRIBE(ProjectileWeaknessEffect) { FIELDS(targetEffects, actorEffects, neutralEffects); }

void ProjectileWeaknessEffect::InitEffect(Color actorEffectColor, Color targetEffectColor) {
  const auto play = [](const List<Ref<ParticleSystem>>& effects, std::optional<Color> color) {
    for (const Ref<ParticleSystem>& effect : effects) {
      // Set before Play, so that the first particles already have it. The neutral group passes no
      // colour and keeps its own.
      if (color) effect->SetColor(*color);
      effect->Play();
    }
  };
  play(actorEffects, actorEffectColor);
  play(targetEffects, targetEffectColor);
  play(neutralEffects, std::nullopt);
}

}  // namespace gearlock
