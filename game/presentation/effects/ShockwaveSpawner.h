#pragma once
#include "game/core/Core.h"

namespace gearlock {

/// Sends out rings that widen and fade.
class ShockwaveSpawner : public Component {
  ENGINE_CLASS(ShockwaveSpawner, Component)

 public:
  static inline GameLocal<Ref<ShockwaveSpawner>> instance;

  /// On the spawner that woke last; nothing without one.
  static void Explode(Vector3 center, Vector3 initialScale, Vector3 finalScale, float duration);
  /// A plain one at `epicenter`.
  void Boom();

 private:
  void OnWake() override { instance = this; }
  Ref<SceneObject> Spread(Vector3 center, Vector3 initialScale, Vector3 finalScale, float duration);

  Ref<SceneObject> shockwave;  // a sprite whose material has "_Magnitude"
  Vector3 epicenter;
  int _waves = 0;
};

}  // namespace gearlock
