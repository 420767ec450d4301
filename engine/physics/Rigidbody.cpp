/*
 * Keeps a body's settings and velocity and hands changes to the physics system. The velocity lives
 * in two places: in the simulated Bullet body while the proxy has one, otherwise in the fields
 * here. The setters write both, and Velocity() prefers Bullet's. Forces and impulses end in
 * SetVelocity, so a kinematic body ignores them too.
 */
#include "engine/physics/Rigidbody.h"

#include "engine/object/Describe.h"
#include "engine/physics/PhysicsSystem.h"
#include "engine/scene/Time.h"

namespace engine {

DESCRIBE(Rigidbody) {
  description.Field("mass", _mass);
  description.Field("drag", _drag);
  description.Field("angularDrag", _angularDrag);
  description.Field("isKinematic", _isKinematic);
  description.Field("useGravity", _useGravity);
  description.Field("freezePosition", _freezePosition);
  description.Field("freezeRotation", _freezeRotation);
  OPERATIONS(SetVelocity, SetIsKinematic, SetUseGravity, SetMass, SetDrag, AddForce, AddImpulse);
}

static btRigidBody* Simulated(const BodyProxy* proxy) { return proxy ? proxy->Simulated() : nullptr; }

void Rigidbody::OnEnabled() { PhysicsSystem::Current().SwitchOn(*this); }
void Rigidbody::OnDisabled() {
  PhysicsSystem::Current().SwitchOff(*this);
  _velocity = _angularVelocity = {};
}

Vector3 Rigidbody::Velocity() const {
  if (_isKinematic) return {};
  btRigidBody* simulated = Simulated(_proxy);
  return simulated ? FromBullet(simulated->getLinearVelocity()) : _velocity;
}
void Rigidbody::SetVelocity(const Vector3& velocity) {
  if (_isKinematic) return;
  _velocity = velocity;
  if (btRigidBody* simulated = Simulated(_proxy)) {
    simulated->setLinearVelocity(ToBullet(velocity));
    // A sleeping body would hold the new velocity without moving, so it is woken.
    simulated->activate(true);
  }
}
void Rigidbody::SetAngularVelocity(const Vector3& velocity) {
  if (_isKinematic) return;
  _angularVelocity = velocity;
  if (btRigidBody* simulated = Simulated(_proxy)) {
    simulated->setAngularVelocity(ToBullet(velocity));
    simulated->activate(true);
  }
}

void Rigidbody::SetIsKinematic(bool isKinematic) {
  if (_isKinematic == isKinematic) return;
  // Both are zeroed before the flag turns: once the body is kinematic the setters return early,
  // and the old speed would stay stored.
  SetVelocity({});
  SetAngularVelocity({});
  _isKinematic = isKinematic;
  Changed();
}
void Rigidbody::SetMass(float mass) {
  if (std::exchange(_mass, mass) != mass) Changed();
}
void Rigidbody::SetDrag(float drag) {
  if (std::exchange(_drag, drag) != drag) Changed();
}
void Rigidbody::SetUseGravity(bool use) {
  if (std::exchange(_useGravity, use) != use) Changed();
}
void Rigidbody::Changed() {
  if (_proxy) PhysicsSystem::Current().Changed(*this);
}

void Rigidbody::AddForce(const Vector3& force) { AddImpulse(force * Time::kPhysicsStep); }
// With mass 2, an impulse of 6 adds 3 to the velocity. The floor keeps a mass of 0 from dividing
// by zero.
void Rigidbody::AddImpulse(const Vector3& impulse) { SetVelocity(Velocity() + impulse / std::max(_mass, 1e-3f)); }

}  // namespace engine
