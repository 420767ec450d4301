#pragma once
#include "game/core/Core.h"

namespace engine {
class ParticleSystem;
}

namespace gearlock {

/// The particles over the belts while they run faster.
class VFXSpeedUpConveyor : public Component {
  ENGINE_CLASS(VFXSpeedUpConveyor, Component)

 public:
  static inline GameLocal<Ref<VFXSpeedUpConveyor>> Instance;

  bool IsParticleActive() const;
  /// Living particles finish.
  void SetParticleActive(bool isActive);

 private:
  void OnWake() override {
    if (!Instance) Instance = this;
  }

  Ref<ParticleSystem> topParticle, botParticle;
};

}  // namespace gearlock
