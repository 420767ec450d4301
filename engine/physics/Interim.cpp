// Holds the place of the simulation, which follows.
#include "engine/physics/Physics.h"
#include "engine/physics/Physics2D.h"

namespace engine {

void Collider::OnEnabled() {}
void Collider::OnDisabled() {}
void Collider::OnDestroyed() {}
void Collider::ShapeChanged() {}
Bounds Collider::GetBounds() const { return {Position(), Vector3::One()}; }
Vector3 Collider::ClosestPoint(const Vector3& point) const { return GetBounds().ClosestPoint(point); }
List<Ref<Collider>> Collider::Inside() const { return {}; }

Rigidbody::Rigidbody() = default;
Rigidbody::~Rigidbody() = default;
void Rigidbody::OnEnabled() {}
void Rigidbody::OnDisabled() {}
void Rigidbody::OnDestroyed() {}
Vector3 Rigidbody::Velocity() const { return _velocity; }
void Rigidbody::SetVelocity(const Vector3& velocity) { _velocity = velocity; }
Vector3 Rigidbody::AngularVelocity() const { return _angularVelocity; }
void Rigidbody::SetAngularVelocity(const Vector3& velocity) { _angularVelocity = velocity; }
void Rigidbody::SetMass(float mass) { _mass = mass; }
void Rigidbody::SetDrag(float drag) { _drag = drag; }
void Rigidbody::SetAngularDrag(float drag) { _angularDrag = drag; }
void Rigidbody::SetIsKinematic(bool isKinematic) { _isKinematic = isKinematic; }
void Rigidbody::SetUseGravity(bool use) { _useGravity = use; }
void Rigidbody::SetFrozenPosition(const Vector3Int& axes) { _freezePosition = axes; }
void Rigidbody::SetFrozenRotation(const Vector3Int& axes) { _freezeRotation = axes; }
void Rigidbody::AddForce(const Vector3&) {}
void Rigidbody::AddImpulse(const Vector3&) {}
void Rigidbody::AddTorque(const Vector3&) {}
void Rigidbody::MovePosition(const Vector3& position) { SetPosition(position); }
void Rigidbody::MoveRotation(const Quaternion& rotation) { GetObject().SetRotation(rotation); }

CastHit Physics::RayCast(const Vector3&, const Vector3&, float, LayerMask, bool) { return {}; }
List<CastHit> Physics::RayCastAll(const Vector3&, const Vector3&, float, LayerMask, bool) { return {}; }
CastHit Physics::SphereCast(const Vector3&, float, const Vector3&, float, LayerMask, bool) { return {}; }
List<CastHit> Physics::SphereCastAll(const Vector3&, float, const Vector3&, float, LayerMask, bool) { return {}; }
CastHit Physics::BoxCast(const Vector3&, const Vector3&, const Vector3&, const Quaternion&, float, LayerMask, bool) { return {}; }
List<CastHit> Physics::BoxCastAll(const Vector3&, const Vector3&, const Vector3&, const Quaternion&, float, LayerMask, bool) { return {}; }
CastHit Physics::CapsuleCast(const Vector3&, const Vector3&, float, const Vector3&, float, LayerMask, bool) { return {}; }
List<CastHit> Physics::CapsuleCastAll(const Vector3&, const Vector3&, float, const Vector3&, float, LayerMask, bool) { return {}; }
List<Ref<Collider>> Physics::OverlapBox(const Vector3&, const Vector3&, const Quaternion&, LayerMask, bool) { return {}; }
List<Ref<Collider>> Physics::OverlapSphere(const Vector3&, float, LayerMask, bool) { return {}; }
List<Ref<Collider>> Physics::OverlapCapsule(const Vector3&, const Vector3&, float, LayerMask, bool) { return {}; }
void Physics::IgnoreCollision(const Ref<Collider>&, const Ref<Collider>&, bool) {}
bool Physics::IgnoresCollision(const Ref<Collider>&, const Ref<Collider>&) { return false; }
bool Physics::LayersMeet(int, int) { return true; }

Collider2D::Collider2D() = default;
Collider2D::~Collider2D() = default;
void Collider2D::OnEnabled() {}
void Collider2D::OnDisabled() {}
Ref<Rigidbody2D> Collider2D::Body() const { return FindAbove<Rigidbody2D>(true); }
void Rigidbody2D::OnEnabled() {}
void Rigidbody2D::OnDisabled() {}
List<CastHit2D> Physics2D::RayCastAll(const Vector2&, const Vector2&, float, LayerMask) { return {}; }

}  // namespace engine
