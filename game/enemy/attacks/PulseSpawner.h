#pragma once
#include "engine/object/LayerMask.h"
#include "engine/tween/Ease.h"
#include "game/core/Core.h"

namespace engine {
class ParticleSystem;
}

namespace gearlock {

/// A ring that widens and hurts what it passes.
struct Pulse {
  Ref<SceneObject> ringTemplate;
  int damage = 0;
  float knockback = 0;
  LayerMask victims;
  float size = 0, seconds = 0;
  Ease ease = Ease::OutQuad;

  /// The ring removes itself.
  void Release(const Ref<SceneObject>& parent, const Vector3& center) const;
};

/// Sends out a pulse at a steady beat, each after a wind-up.
class PulseSpawner : public Component {
  ENGINE_CLASS(PulseSpawner, Component)

 public:
  void Attack();

 private:
  void OnUpdate() override;

  Ref<SceneObject> pulseAtk;
  int pulseDamage = 0, pulseKnockback = 0;
  float pulseMaxSize = 0, pulseExpandDuration = 0;
  LayerMask layerMask;
  float delay = 0;         // seconds from one to the next
  Ref<ParticleSystem> ps;  // the wind-up
  WiredEvent<> _onWindUp;

  float delayCounter = 0;
  bool isWindupPlayed = false;
};

}  // namespace gearlock
