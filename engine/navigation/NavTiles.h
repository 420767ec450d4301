// The navigation mesh in square tiles, on Recast and Detour. Only sources of this folder include it.
#pragma once
#include <array>
#include <map>
#include <memory>
#include <vector>

#include "engine/math/Rect.h"
#include "engine/navigation/NavMesh.h"

class dtNavMesh;
class dtNavMeshQuery;

namespace engine {

/// One thing that agents walk on or around.
struct NavSolid {
  using Triangle = std::array<Vector3, 3>;
  static constexpr int kNotWalkable = -1;

  std::vector<Triangle> triangles;
  int area = kNotWalkable;
  bool isConvex = true;    // then it is filled, and no floor is left inside it
  bool isCarving = false;  // in the way however low it is
};

class NavTiles {
 public:
  using Tile = std::pair<int, int>;

  NavTiles();
  ~NavTiles();

  /// The tiles whose mesh depends on what lies in a box.
  static std::vector<Tile> TilesAt(const Bounds& box);
  /// All that can have an effect on a tile lies in this box.
  static Bounds Reach(Tile tile);
  void Build(Tile tile, const std::vector<NavSolid>& solids);

  NavMeshHit Nearest(const Vector3& point, float radius, uint32_t areas) const;
  NavMeshPath Path(const Vector3& from, const Vector3& to, uint32_t areas) const;
  NavMeshHit Edge(const Vector3& from, const Vector3& to, uint32_t areas) const;
  /// How far a step from a point of the mesh gets; it slides along edges.
  Vector3 Slide(const Vector3& from, const Vector3& to) const;
  /// Of all polygons, for looking at the mesh.
  std::vector<std::array<Vector3, 2>> Sides() const;

 private:
  struct Place;
  Place Locate(const Vector3& point, float radius, uint32_t areas) const;
  /// Of all that the last search for a path has reached.
  Place NearestReached(const Vector3& point) const;
  /// The mesh knows heights only roughly; this gives the ground's own.
  Vector3 OnGround(Vector3 point) const;

  std::unique_ptr<dtNavMesh, void (*)(dtNavMesh*)> _mesh;
  std::unique_ptr<dtNavMeshQuery, void (*)(dtNavMeshQuery*)> _query;
  std::map<Tile, std::vector<NavSolid::Triangle>> _ground;
};

}  // namespace engine
