#pragma once
#include "engine/render/ParticleSystem.h"
#include "game/core/ui/BaseView.h"

namespace gearlock {

/// Hides an effect when its particles have stopped, so that its owner can use it again.
class ParticlePoolObject : public BaseView, public IParticleListener {
  ENGINE_CLASS(ParticlePoolObject, BaseView)

 private:
  void OnParticlesStopped() override { Deactivate(); }
};

}  // namespace gearlock
