#pragma once
#include "engine/asset/Asset.h"
#include "engine/math/Rect.h"
#include "engine/scene/Component.h"

namespace engine {

class Mesh;
class Rigidbody;
struct ColliderProxy;

/// How surfaces slide and bounce.
class PhysicsMaterial : public DataAsset {
  ENGINE_CLASS(PhysicsMaterial, DataAsset)

 public:
  float friction = 0.6f;
  float bounciness = 0;
};

/// A shape that bodies bump into, or that reports them when it is a trigger. It belongs to the nearest body above it.
///
/// A trigger contact needs a body on one of the two sides; a kinematic one is enough. Switched on inside a trigger it
/// reports "entered"; switched off, deactivated or destroyed it reports no "left": ask the trigger for Inside().
class Collider : public Component {
  ENGINE_CLASS(Collider, Component)

 public:
  bool IsTrigger() const { return _isTrigger; }
  void SetIsTrigger(bool isTrigger);
  Ref<PhysicsMaterial> Material() const { return _material; }
  void SetMaterial(const Ref<PhysicsMaterial>& material);

  /// In the world, as it stands now.
  engine::Bounds GetBounds() const;
  /// The nearest point of the shape, `point` itself when that lies inside.
  Vector3 ClosestPoint(const Vector3& point) const;
  /// Whose collider this is; none for scenery.
  Ref<Rigidbody> Body() const;
  /// The colliders that are in contact with this one now, by the rules above.
  List<Ref<Collider>> Inside() const;

 protected:
  void OnEnabled() override;
  void OnDisabled() override;
  void OnDestroyed() override;
  /// Call after a change of size.
  void ShapeChanged();

 private:
  friend class PhysicsSystem;

  bool _isTrigger = false;
  Ref<PhysicsMaterial> _material;
  ColliderProxy* _proxy = nullptr;
};

class BoxCollider : public Collider {
  ENGINE_CLASS(BoxCollider, Collider)

 public:
  Vector3 Center() const { return _center; }
  void SetCenter(const Vector3& center);
  Vector3 Size() const { return _size; }
  void SetSize(const Vector3& size);

 private:
  Vector3 _center, _size{1, 1, 1};
};

class SphereCollider : public Collider {
  ENGINE_CLASS(SphereCollider, Collider)

 public:
  Vector3 Center() const { return _center; }
  void SetCenter(const Vector3& center);
  float Radius() const { return _radius; }
  void SetRadius(float radius);

 private:
  Vector3 _center;
  float _radius = 0.5f;
};

class CapsuleCollider : public Collider {
  ENGINE_CLASS(CapsuleCollider, Collider)

 public:
  Vector3 Center() const { return _center; }
  void SetCenter(const Vector3& center);
  float Radius() const { return _radius; }
  void SetRadius(float radius);
  /// Round ends included.
  float Height() const { return _height; }
  void SetHeight(float height);
  /// Axis of its length: 0 x, 1 y, 2 z.
  int Direction() const { return _direction; }
  void SetDirection(int axis);

 private:
  Vector3 _center;
  float _radius = 0.5f, _height = 2;
  int _direction = 1;
};

/// Triangles of a mesh or of a simple shape (see MeshData::Shape). With a body or as a trigger it counts as the convex
/// hull of its corners.
class MeshCollider : public Collider {
  ENGINE_CLASS(MeshCollider, Collider)

 public:
  Ref<Mesh> GetMesh() const;
  /// Setting the present mesh again takes over its new triangles.
  void SetMesh(const Ref<Mesh>& mesh);
  bool IsConvex() const { return _convex; }
  void SetIsConvex(bool convex);

 private:
  Ref<Mesh> _mesh;
  std::string _shape;
  bool _convex = false;
};

struct ContactPoint {
  Vector3 point;
  Vector3 normal;  // away from the other collider, towards the one that is told
  float separation = 0;
};

/// What a collision tells each side.
struct Collision {
  Ref<Collider> own, other;
  List<ContactPoint> contacts;  // empty when a collision has ended
};

}  // namespace engine
