#include "engine/physics/Collider.h"

#include "engine/object/Describe.h"
#include "engine/physics/Rigidbody.h"
#include "engine/render/Mesh.h"

namespace engine {

DESCRIBE(PhysicsMaterial) { FIELDS(friction, bounciness); }

DESCRIBE(Collider) {
  description.Field("isTrigger", _isTrigger);
  description.Field("material", _material);
  OPERATIONS(SetIsTrigger, SetMaterial);
}
DESCRIBE(BoxCollider) {
  description.Field("center", _center);
  description.Field("size", _size);
  OPERATIONS(SetCenter, SetSize);
}
DESCRIBE(SphereCollider) {
  description.Field("center", _center);
  description.Field("radius", _radius);
  OPERATIONS(SetCenter, SetRadius);
}
DESCRIBE(CapsuleCollider) {
  description.Field("center", _center);
  description.Field("radius", _radius);
  description.Field("height", _height);
  description.Field("direction", _direction);
  OPERATIONS(SetCenter, SetRadius, SetHeight, SetDirection);
}
DESCRIBE(MeshCollider) {
  description.Field("mesh", _mesh);
  description.Field("shape", _shape);
  description.Field("convex", _convex);
  OPERATIONS(SetMesh, SetIsConvex);
}

void Collider::SetIsTrigger(bool isTrigger) {
  if (_isTrigger == isTrigger) return;
  _isTrigger = isTrigger;
  ShapeChanged();
}
void Collider::SetMaterial(const Ref<PhysicsMaterial>& material) {
  _material = material;
  ShapeChanged();
}
Ref<Rigidbody> Collider::Body() const { return FindAbove<Rigidbody>(true); }

// A value that is there already costs nothing, so that callers may write every frame.
template <class T>
static bool Write(T& member, const T& value) {
  if (std::memcmp(&member, &value, sizeof(T)) == 0) return false;
  member = value;
  return true;
}

void BoxCollider::SetCenter(const Vector3& center) {
  if (Write(_center, center)) ShapeChanged();
}
void BoxCollider::SetSize(const Vector3& size) {
  if (Write(_size, size)) ShapeChanged();
}
void SphereCollider::SetCenter(const Vector3& center) {
  if (Write(_center, center)) ShapeChanged();
}
void SphereCollider::SetRadius(float radius) {
  if (Write(_radius, radius)) ShapeChanged();
}
void CapsuleCollider::SetCenter(const Vector3& center) {
  if (Write(_center, center)) ShapeChanged();
}
void CapsuleCollider::SetRadius(float radius) {
  if (Write(_radius, radius)) ShapeChanged();
}
void CapsuleCollider::SetHeight(float height) {
  if (Write(_height, height)) ShapeChanged();
}
void CapsuleCollider::SetDirection(int axis) {
  if (Write(_direction, axis)) ShapeChanged();
}

Ref<Mesh> MeshCollider::GetMesh() const { return _mesh || _shape.empty() ? _mesh : Mesh::Shape(_shape); }
void MeshCollider::SetMesh(const Ref<Mesh>& mesh) {
  _mesh = mesh;
  ShapeChanged();
}
void MeshCollider::SetIsConvex(bool convex) {
  if (Write(_convex, convex)) ShapeChanged();
}

}  // namespace engine
