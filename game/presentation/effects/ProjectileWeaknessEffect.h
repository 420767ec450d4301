#pragma once
#include "engine/render/ParticleSystem.h"
#include "game/core/Core.h"

namespace gearlock {

/// The burst of a projectile that hits a weakness, in the colours of the two.
class ProjectileWeaknessEffect : public Component {
  ENGINE_CLASS(ProjectileWeaknessEffect, Component)

 public:
  void InitEffect(Color actorEffectColor, Color targetEffectColor);

 private:
  List<Ref<ParticleSystem>> targetEffects, actorEffects, neutralEffects;
};

}  // namespace gearlock
