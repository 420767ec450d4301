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
  /// Radians a second about each axis.
  Vector3 AngularVelocity() const;
  void SetAngularVelocity(const Vector3& velocity);

  float Mass() const { return _mass; }
  void SetMass(float mass);
  /// Share of the speed lost in a second, roughly.
  float Drag() const { return _drag; }
  void SetDrag(float drag);
  float AngularDrag() const { return _angularDrag; }
  void SetAngularDrag(float drag);
  bool IsKinematic() const { return _isKinematic; }
  void SetIsKinematic(bool isKinematic);
  bool UsesGravity() const { return _useGravity; }
  void SetUseGravity(bool use);
  /// Axes along or about which it never moves: 1 frozen, 0 free.
  Vector3Int FrozenPosition() const { return _freezePosition; }
  Vector3Int FrozenRotation() const { return _freezeRotation; }
  void SetFrozenPosition(const Vector3Int& axes);
  void SetFrozenRotation(const Vector3Int& axes);

  /// A push that lasts one physics step: call it in each.
  void AddForce(const Vector3& force);
  /// Changes the velocity at once by impulse / mass.
  void AddImpulse(const Vector3& impulse);
  /// Brings it there during the next physics step, pushing what lies in a kinematic body's way.
  void MovePosition(const Vector3& position);
  void MoveRotation(const Quaternion& rotation);

 private:
  friend class PhysicsSystem;
  void OnEnabled() override;
  void OnDisabled() override;
  void Changed();

  float _mass = 1, _drag = 0, _angularDrag = 0.05f;
  bool _isKinematic = false, _useGravity = true;
  Vector3Int _freezePosition, _freezeRotation;
  Vector3 _velocity, _angularVelocity;  // as long as nothing simulates it
  BodyProxy* _proxy = nullptr;
};

}  // namespace engine
