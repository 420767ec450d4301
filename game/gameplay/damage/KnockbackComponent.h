#pragma once
#include "game/core/Core.h"

namespace engine {
class NavMeshAgent;
class Rigidbody;
}  // namespace engine

namespace gearlock {

/// One push along the floor. It is added for the push and removes itself when the speed has faded.
class KnockbackComponent : public Component {
  ENGINE_CLASS(KnockbackComponent, Component)

 public:
  /// Ends the push before. `onComplete` is called once, however the push ends.
  static void ApplyTo(Ref<SceneObject> targetObject, Vector3 knockbackSpeed, Callback<void()> onStart = {},
                      Callback<void()> onComplete = {});
  static void ClearKnockbackOn(Ref<SceneObject> target);
  /// What this frame leaves of a push, on a slow machine as on a fast one. `leastLoss` is that of a 60th of a second.
  static Vector2 Fade(Vector2 speed, float leastLoss);

 private:
  void OnDisabled() override { Finish(); }
  Routine Slide(Vector2 speed);
  Vector3 Velocity() const;
  void SetVelocity(const Vector3& velocity);
  void Finish();

  Ref<NavMeshAgent> targetAgent;
  Ref<Rigidbody> targetRigidbody;
  Callback<void()> _onComplete;
};

}  // namespace gearlock
