#pragma once
#include "engine/math/Gradient.h"
#include "game/core/Core.h"

namespace engine {
class Light;
class ParticleSystem;
class Renderer;
}  // namespace engine

namespace gearlock {

/// A glowing marker at which the crew can be lined up.
class StageCheckpoint : public Component {
  ENGINE_CLASS(StageCheckpoint, Component)

 public:
  /// Each peer places its own heroes.
  void SpawnPlayers();
  /// A checkpoint has no menu to open.
  void OpenMenu() {}

  int ID = 0;

 private:
  void OnStart() override;
  void OnUpdate() override;
  void OnTriggerEntered(Collider& other) override;
  Routine Sparkle();

  Ref<SceneObject> spawnPoint1, spawnPoint2;  // else a step to either side
  Ref<Renderer> _glowing;
  Gradient glowGradient;
  Ref<Light> light;

  Ref<ParticleSystem> particle;
  float _glow = 0, _minGlowTimer = 0;
  Routine _sparkle;
};

}  // namespace gearlock
