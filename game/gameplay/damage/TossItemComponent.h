#pragma once
#include "game/core/Core.h"

namespace engine {
class Rigidbody;
}

namespace gearlock {

/// One hop or slide of a body. It is added for that and removes itself; `onComplete` is called once, however it ends.
class TossItemComponent : public Component {
  ENGINE_CLASS(TossItemComponent, Component)

 public:
  using Action = Callback<void()>;

  static void ApplyTo(Ref<SceneObject> target, Vector2 tossDirection, Action onStart = {}, Action onLanding = {},
                      Action onComplete = {});
  static void ApplyToRigid(Ref<Rigidbody> body, Vector3 knockbackSpeed, Action onStart = {}, Action onLanding = {},
                           Action onComplete = {});
  static void ClearTossingOn(Ref<SceneObject> target);

 private:
  static Ref<TossItemComponent> Begin(const Ref<SceneObject>& target, const Action& onStart, Action onLanding,
                                      Action onComplete);
  void OnDisabled() override { Finish(); }
  Routine Toss(Vector2 direction);
  Routine Slide(Vector2 speed);
  void Finish();

  Action _onLanding, _onComplete;
  Ref<SceneObject> _effect, _effectHome;
};

}  // namespace gearlock
