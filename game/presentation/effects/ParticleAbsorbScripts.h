#pragma once
#include "game/core/Core.h"

namespace gearlock {

/// Bends the particles of the system beside it ever harder towards a target, which they reach as they die.
class ParticleAbsorbScripts : public Component {
  ENGINE_CLASS(ParticleAbsorbScripts, Component)

 public:
  /// `yRotation` in degrees.
  void Emit(int number, Vector3 initialPosition, float yRotation);

  Ref<SceneObject> targetTransform;
  Vector3 offsetTarget;

 private:
  void OnUpdate() override;
};

}  // namespace gearlock
