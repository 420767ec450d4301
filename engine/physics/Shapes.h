// Bullet's shapes and the questions asked of single ones. Only sources of this folder include it.
#pragma once
#include <btBulletDynamicsCommon.h>

#include <functional>
#include <memory>
#include <optional>

#include "engine/math/Quaternion.h"
#include "engine/physics/Collider.h"

namespace engine {

inline btVector3 ToBullet(const Vector3& v) { return {v.x, v.y, v.z}; }
inline Vector3 FromBullet(const btVector3& v) { return {v.x(), v.y(), v.z()}; }
inline btQuaternion ToBullet(const Quaternion& q) { return {q.x, q.y, q.z, q.w}; }
inline Quaternion FromBullet(const btQuaternion& q) { return {q.x(), q.y(), q.z(), q.w()}; }

/// A Bullet shape with the data that it points to.
struct OwnedShape {
  std::unique_ptr<btTriangleMesh> triangles;
  std::unique_ptr<btCollisionShape> shape;
};

/// The collider's shape at its object's scale, about the collider's centre.
OwnedShape MakeShape(const Collider& collider, const Vector3& scale, bool isConvex);
Vector3 CenterOf(const Collider& collider);
/// Lengths of the object's axes in the world.
Vector3 AxisLengths(const SceneObject& object);

/// What lies between two shapes.
struct Gap {
  float distance;    // below 0 when they overlap
  btVector3 normal;  // from the target to the asking shape, no length when it is unknown
  btVector3 point;   // on the target
};
Gap MeasureGap(const btConvexShape& shape, const btTransform& at, const btConvexShape& target,
               const btTransform& targetAt);

/// Touching alone is no overlap.
bool Overlap(const btConvexShape& shape, const btTransform& at, const btCollisionShape& target,
             const btTransform& targetAt);
/// For two of which one at most has triangles.
bool OverlapAny(const btCollisionShape& a, const btTransform& aAt, const btCollisionShape& b, const btTransform& bAt);

struct SweepHit {
  float distance;
  btVector3 point, normal;
};
/// Where a shape that travels along a direction of unit length first touches the target; none when it starts inside.
std::optional<SweepHit> Sweep(const btConvexShape& shape, const btTransform& at, const btVector3& direction,
                              float length, const btCollisionShape& target, const btTransform& targetAt);

/// The surface in triangles whose corners run clockwise seen from outside.
void VisitTriangles(const btCollisionShape& shape, const btTransform& at,
                    const std::function<void(const Vector3 (&corners)[3])>& visit);

}  // namespace engine
