#pragma once
#include "game/core/Core.h"

namespace engine {
class SpriteRenderer;
}

namespace gearlock {

class EnemyBehaviour;

/// A sign on the floor that points where an attack will go. It turns red as the moment comes, then removes itself.
class AttackTelegraph : public Component {
  ENGINE_CLASS(AttackTelegraph, Component)

 public:
  /// A copy of this template, at an enemy who aims for a while. It goes when the attack is cut short.
  void ShowFrom(EnemyBehaviour& attacker, float duration, Ref<SceneObject> _target);
  /// Without a target it keeps the direction, whose y is the world's z.
  void StartTelegraphing(float duration, Vector2 direction, Ref<SceneObject> _target);
  void AdjustTelegraphToDirection(Vector2 direction);

 private:
  void OnUpdate() override;

  Ref<SpriteRenderer> sr;
  float anticipation = 0, overshoot = 0;  // seconds of fading in, and of fading out after the moment

  Ref<SceneObject> target;
};

}  // namespace gearlock
