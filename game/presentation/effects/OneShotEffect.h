#pragma once
#include "engine/render/ParticleSystem.h"
#include "game/core/Core.h"

namespace gearlock {

/// For effects outside any pool: destroys its object when the particles beside it are gone.
class OneShotEffect : public Component, public IParticleListener {
  ENGINE_CLASS(OneShotEffect, Component)

 private:
  void OnParticlesStopped() override { Destroy(&GetObject()); }
};

}  // namespace gearlock
