#pragma once
#include "game/core/Core.h"

namespace gearlock {

class IDamageable;

/// Hosts routines that have to outlive scenes.
class GlobalGameobject : public Component {
  ENGINE_CLASS(GlobalGameobject, Component)

 private:
  void OnWake() override;
};

class GlobalFunction {
 public:
  // Pushes the target, and the actor the other way. Without a direction it is that from the actor to the target along
  // the floor; without a strength of its own the actor gets the game's usual share.
  static void ApplyKnockback(Ref<IDamageable> target, Ref<SceneObject> actor, float strength);
  static void ApplyKnockback(Ref<IDamageable> target, Ref<SceneObject> actor, float strengthToTarget,
                             float strengthToActor);
  static void ApplyKnockback(Ref<IDamageable> target, Ref<SceneObject> actor, Vector3 direction, float strength);
  static void ApplyKnockback(Ref<IDamageable> target, Ref<SceneObject> actor, Vector3 direction, float strengthToTarget,
                             float strengthToActor);

  /// Scaled seconds.
  static void DestroyWithDelay(Ref<SceneObject> go, float delay) { Destroy(go, delay); }
  static void ChangeLayer(Ref<SceneObject> obj, int newLayer) { obj->SetLayerBelow(newLayer); }

  static Ref<GlobalGameobject> GetGlobalGameobject();

  /// No frames: calls back as soon as it is started.
  static Routine WaitAFrame(Callback<void()> afterFinished, int frameCount = 1);
  /// Scaled seconds.
  static Routine WaitASecond(Callback<void()> afterFinished, float waitSeconds = 1);
  // The same, started where no scene change ends them.
  static Routine StartCoroutineWaitAFrame(Callback<void()> afterFinished, int frameCount = 1);
  static Routine StartCoroutineWaitASecond(Callback<void()> afterFinished, float waitSeconds = 1);

 private:
  static inline GameLocal<Ref<GlobalGameobject>> _globalGameobject;
};

}  // namespace gearlock
