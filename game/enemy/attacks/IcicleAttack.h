#pragma once
#include "game/core/Core.h"

namespace gearlock {

/// Peeps out of the floor, shoots up and hurts what stands there, is in the way for a while, and shatters.
class IcicleAttack : public Component {
  ENGINE_CLASS(IcicleAttack, Component)

 private:
  void OnStart() override { StartRoutine(Grow()); }
  void OnTriggerEntered(Collider& other) override;
  Routine Grow();

  Ref<SceneObject> _renderer;
  float _anticipationTime = 0, _attackTime = 0, _sustainTime = 0;
  float _lowestYPosition = 0;  // of the renderer, as if it came from under the floor
  float _knockbackForce = 0;
  int _damageDealed = 0;
};

}  // namespace gearlock
