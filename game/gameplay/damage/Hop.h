#pragma once
#include "game/core/Core.h"

namespace engine {
class Rigidbody;
}

namespace gearlock {

/// What a helping hand's toss does to a body: up, a moment's hovering, and down.
class HopFlight {
 public:
  /// Takes off.
  HopFlight(Ref<Rigidbody> body, Vector2 direction);
  /// Before each physics step. True when the hovering has just ended.
  bool Step();

 private:
  Ref<Rigidbody> _body;
  float _threshold, _hoverSpeed;
  std::optional<float> _entrySpeed;
};

/// A whole flight. Ends on the ground, or on what it has come to lie on.
Routine Hop(Ref<Rigidbody> body, Vector2 direction);
/// Whether a ball of that radius, standing at the object's position, has ground right below it.
bool IsOnGround(const SceneObject& object, float radius);
/// Half the height of the object's collider.
float BallRadiusOf(const SceneObject& object);
/// Puts what has come down exactly onto the ground, if there is some just above or below.
void SettleOnGround(SceneObject& object);

}  // namespace gearlock
