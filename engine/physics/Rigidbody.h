#pragma once
#include "engine/scene/Component.h"

namespace engine {

struct BodyProxy;

/// Moves its object, with all colliders on it and below it, by velocity, gravity and impacts. A kinematic one moves by
/// its transform or agent alone; writing its velocity is legal and has no effect.
class Rigidbody : public Component {
  ENGINE_CLASS(Rigidbody, Component)

 public:
  Vector3 Velocity() const;
  void SetVelocity(const Vector3& velocity);
  void SetAngularVelocity(const Vector3& velocity);

  float Mass() const { return _mass; }
  void SetMass(float mass);
  void SetDrag(float drag);
  bool IsKinematic() const { return _isKinematic; }
  void SetIsKinematic(bool isKinematic);
  bool UsesGravity() const { return _useGravity; }
  void SetUseGravity(bool use);

  /// A push that lasts one physics step: call it in each.
  void AddForce(const Vector3& force);
  /// Changes the velocity at once by impulse / mass.
  void AddImpulse(const Vector3& impulse);

 private:
  friend class PhysicsSystem;
  void OnEnabled() override;
  void OnDisabled() override;
  void Changed();

  float _mass = 1;
  float _drag = 0, _angularDrag = 0.05f;  // the share of the speed lost in a second, roughly
  bool _isKinematic = false, _useGravity = true;
  Vector3Int _freezePosition, _freezeRotation;  // axes along or about which it never moves: 1 frozen, 0 free
  Vector3 _velocity, _angularVelocity;          // as long as nothing simulates it
  BodyProxy* _proxy = nullptr;
};

}  // namespace engine
