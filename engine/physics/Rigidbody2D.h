#pragma once
#include "engine/scene/Component.h"

namespace engine {

/// Moves its object in the plane of x and y by its velocity. A kinematic one stays where its transform is put; its
/// velocity can still be read.
class Rigidbody2D : public Component {
  ENGINE_CLASS(Rigidbody2D, Component)

 public:
  Vector2 Velocity() const { return _velocity; }
  void SetVelocity(const Vector2& velocity) { _velocity = velocity; }
  bool IsKinematic() const { return _isKinematic; }
  void SetIsKinematic(bool isKinematic) { _isKinematic = isKinematic; }
  void SetGravityScale(float scale) { _gravityScale = scale; }

 private:
  friend class Physics2DSystem;
  void OnEnabled() override;
  void OnDisabled() override;

  Vector2 _velocity;
  bool _isKinematic = false;
  float _gravityScale = 1;  // the share of the earth's gravity that pulls it along y
};

}  // namespace engine
