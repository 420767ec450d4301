#pragma once
#include "engine/render/ParticleSystem.h"
#include "game/core/Core.h"

namespace gearlock {

/// Draws the particles of a system into its own rectangle, so that each arrives as it dies, and reports every arrival.
class LumapaneParticleAbsorber : public Component {
  ENGINE_CLASS(LumapaneParticleAbsorber, Component)

 public:
  void SetOnParticleAbsorbed(Callback<void()> action) { _onParticleAbsorbed.Add(std::move(action)); }
  void UnsetOnParticleAbsorbed(const Callback<void()>& action) { _onParticleAbsorbed.Remove(action); }

  Ref<ParticleSystem> ps;
  float startAbsorbOnLifetimePercentage = 0.5f;  // until then a particle flies freely

 private:
  void OnUpdate() override;
  void OnLateUpdate() override;
  Vector3 TargetPoint() const;

  WiredEvent<> _onParticleAbsorbed;
  int _arriving = 0;  // in this frame
};

}  // namespace gearlock
