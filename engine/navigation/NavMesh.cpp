/*
 * Measures paths and passes questions about the mesh to the tiles of the current NavigationSystem,
 * so the answers depend on which system is current at the call.
 */
#include "engine/navigation/NavMesh.h"

#include "engine/navigation/NavigationSystem.h"

namespace engine {

float NavMeshPath::Length() const {
  float length = 0;
  // Starts at the second corner, so paths with fewer than two corners measure 0.
  for (int i = 1; i < corners.Count(); ++i) length += Distance(corners[i - 1], corners[i]);
  return length;
}

NavMeshHit NavMesh::SamplePosition(const Vector3& point, float radius, uint32_t areas) {
  return NavigationSystem::Current().Tiles().Nearest(point, radius, areas);
}

NavMeshPath NavMesh::CalculatePath(const Vector3& from, const Vector3& to, uint32_t areas) {
  return NavigationSystem::Current().Tiles().Path(from, to, areas);
}

NavMeshHit NavMesh::RayCast(const Vector3& from, const Vector3& to, uint32_t areas) {
  return NavigationSystem::Current().Tiles().Edge(from, to, areas);
}

}  // namespace engine
