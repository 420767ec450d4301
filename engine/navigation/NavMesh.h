#pragma once
#include <cstdint>

#include "engine/math/Vector.h"
#include "engine/object/Enum.h"
#include "engine/object/List.h"

namespace engine {

ENGINE_ENUM(NavMeshPathStatus, Complete, Partial, Invalid);

struct NavMeshPath {
  List<Vector3> corners;  // start and end included
  NavMeshPathStatus status = NavMeshPathStatus::Invalid;

  float Length() const;
};

/// A point on the mesh. Reads as false when none was near enough.
struct NavMeshHit {
  Vector3 position;
  float distance = 0;
  bool hit = false;

  explicit operator bool() const { return hit; }
};

/// Questions to the navigation mesh of the current game. It covers the ground of the loaded scenes on which an agent
/// can stand: solid colliders without a body on the layer "Ground", and those below a NavMeshSurface. Other solid
/// colliders without a body that stand on it are in the way; NavMeshObstacle says what moves.
class NavMesh {
 public:
  static constexpr uint32_t kAllAreas = ~0u;

  /// The nearest point of the mesh within a radius.
  static NavMeshHit SamplePosition(const Vector3& point, float radius, uint32_t areas = kAllAreas);
  /// The way between two points, each taken to the mesh nearby. To an unreachable point it is partial and leads to the
  /// nearest reachable one.
  static NavMeshPath CalculatePath(const Vector3& from, const Vector3& to, uint32_t areas = kAllAreas);
  /// The edge of the mesh on the straight way, or none.
  static NavMeshHit RayCast(const Vector3& from, const Vector3& to, uint32_t areas = kAllAreas);
};

}  // namespace engine
