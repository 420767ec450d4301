/*
 * Builds the mesh tile by tile and answers searches on it. Build draws solids into a field of
 * cells, makes polygons of the open ground and hands them to Detour; beside them it keeps the
 * triangles that face up. Point searches go through Locate, which finds the polygon for a point,
 * and OnGround, which corrects heights by those triangles. The searches share one query object,
 * and NearestReached reads what findPath has left in it, so it must follow that call directly.
 */
#include "engine/navigation/NavTiles.h"

#include <recastnavigation/DetourCommon.h>
#include <recastnavigation/DetourNavMesh.h>
#include <recastnavigation/DetourNavMeshBuilder.h>
#include <recastnavigation/DetourNavMeshQuery.h>
#include <recastnavigation/DetourNode.h>
#include <recastnavigation/Recast.h>

#include <span>

#include "engine/math/Scalar.h"

namespace engine {

namespace {

// In units, a tile is 48 × 0.25 = 12 wide, and the agent below has a radius of 0.5, is 2 high and
// climbs 0.4.
constexpr float kCell = 0.25f, kCellHeight = 0.1f;
constexpr int kTileCells = 48;
constexpr float kTileSize = kTileCells * kCell;
// The one size of agent that the mesh is made for, in cells.
constexpr int kRadius = 2, kHeight = 20, kClimb = 4;
// Ground beyond a tile's edge is drawn too, 5 cells or 1.25 units of it, so that walls just
// outside keep their distance and neighbouring tiles fit together.
constexpr int kBorder = kRadius + 3;
// How far an edge may run beside its cells, in cells: from 1 on, sides of boxes are askew.
constexpr float kEdgeError = 0.8f;
// The cosine of 45 degrees is 0.707, so a slope of exactly 45 still passes.
constexpr float kLeastUpness = 0.7f;  // of a normal: slopes up to 45 degrees
constexpr float kLowest = -200, kHighest = 200;
constexpr float kWorldReach = 2000;  // ground further out than this has no mesh
constexpr float kPathEndReach = 10;  // how far from the mesh a path may be asked to begin or end
constexpr int kMostPolygons = 1024;  // on one path

// Recast's objects must go back through its own free functions, so each owner carries the right
// one.
template <class T>
using Owned = std::unique_ptr<T, void (*)(T*)>;

/// Detour has 16 flags a polygon, so the areas from 15 on share the last.
uint16_t FlagsOf(uint32_t areas) { return static_cast<uint16_t>((areas & 0x7fff) | (areas >> 15 ? 0x8000 : 0)); }

dtQueryFilter FilterFor(uint32_t areas) {
  dtQueryFilter filter;
  filter.setIncludeFlags(FlagsOf(areas));
  return filter;
}

// Depends on the order of the corners: the same triangle wound the other way faces down and is no
// ground.
bool FacesUp(const NavSolid::Triangle& t) { return Cross(t[1] - t[0], t[2] - t[0]).Normalized().y > kLeastUpness; }

Owned<rcHeightfield> NewField(rcContext& context, const Bounds& reach) {
  Owned<rcHeightfield> field(rcAllocHeightfield(), rcFreeHeightField);
  const Vector3 min = reach.Min(), max = reach.Max();
  constexpr int side = kTileCells + 2 * kBorder;
  rcCreateHeightfield(&context, *field, side, side, &min.x, &max.x, kCell, kCellHeight);
  return field;
}

/// `shell` is empty, and is so again afterwards.
void Rasterize(rcContext& context, const NavSolid& solid, rcHeightfield& shell, rcHeightfield& field) {
  auto draw = [&](rcHeightfield& into) {
    for (const NavSolid::Triangle& t : solid.triangles) {
      // Recast keeps 0 for ground that can't be walked on, so areas are stored one higher.
      // kNotWalkable, being -1, becomes that 0 by itself. Build takes the one off again.
      const auto area = static_cast<unsigned char>(FacesUp(t) ? solid.area + 1 : RC_NULL_AREA);
      rcRasterizeTriangle(&context, &t[0].x, &t[1].x, &t[2].x, area, into, 1);
    }
  };
  if (!solid.isConvex) return draw(field);

  // A convex solid is drawn alone first. Each column is then filled from its lowest span to its
  // highest as one span with the top's area, so that the hollow inside a box doesn't pass for a
  // room.
  draw(shell);
  for (int i = 0; i < field.width * field.height; ++i) {
    rcSpan *bottom = std::exchange(shell.spans[i], nullptr), *top = bottom;
    if (!bottom) continue;
    while (top->next) top = top->next;
    rcAddSpan(&context, field, i % field.width, i / field.width, bottom->smin, top->smax, top->area, 1);
    // Hands the column's spans back to the shell's free list in one piece; the next solid finds
    // the shell empty and uses them again.
    top->next = std::exchange(shell.freelist, bottom);
  }
}

Owned<rcPolyMesh> MakePolygons(const std::vector<NavSolid>& solids, const Bounds& reach) {
  rcContext context(false);
  const Owned<rcHeightfield> field = NewField(context, reach), shell = NewField(context, reach);
  for (const NavSolid& solid : solids)
    if (!solid.isCarving) Rasterize(context, solid, *shell, *field);
  rcFilterLowHangingWalkableObstacles(&context, kClimb, *field);
  // Drawn after the filter above, which makes low things beside walkable ground walkable. A flat
  // carving box would otherwise be stepped onto instead of walked round.
  for (const NavSolid& solid : solids)
    if (solid.isCarving) Rasterize(context, solid, *shell, *field);
  rcFilterWalkableLowHeightSpans(&context, kHeight, *field);

  const Owned<rcCompactHeightfield> open(rcAllocCompactHeightfield(), rcFreeCompactHeightfield);
  const Owned<rcContourSet> contours(rcAllocContourSet(), rcFreeContourSet);
  Owned<rcPolyMesh> polygons(rcAllocPolyMesh(), rcFreePolyMesh);
  // The ground is eroded by the agent's radius, so that its centre may stand anywhere on the
  // polygons, up to their edges.
  if (!rcBuildCompactHeightfield(&context, kHeight, kClimb, *field, *open) ||
      !rcErodeWalkableArea(&context, kRadius, *open) || !rcBuildLayerRegions(&context, *open, kBorder, 4) ||
      !rcBuildContours(&context, *open, kEdgeError, 0, *contours) ||
      !rcBuildPolyMesh(&context, *contours, DT_VERTS_PER_POLYGON, *polygons))
    throw std::runtime_error("a tile of the navigation mesh can't be built");
  return polygons;
}

}  // namespace

struct NavTiles::Place {
  // 0 means that none was found.
  dtPolyRef polygon = 0;
  Vector3 point;
};

NavTiles::NavTiles() : _mesh(dtAllocNavMesh(), dtFreeNavMesh), _query(dtAllocNavMeshQuery(), dtFreeNavMeshQuery) {
  // Room for 4096 tiles of up to 1024 polygons. The origin is 0, so a tile's number is its
  // coordinate divided by 12 and rounded down, as TilesAt and OnGround reckon too.
  const dtNavMeshParams params{{0, 0, 0}, kTileSize, kTileSize, 4096, 1024};
  _mesh->init(&params);
  _query->init(_mesh.get(), 4096);
}

NavTiles::~NavTiles() = default;

std::vector<NavTiles::Tile> NavTiles::TilesAt(const Bounds& box) {
  // The clamp also bounds the loops below, however large the box is.
  auto index = [](float at) { return FloorToInt(Clamp(at, -kWorldReach, kWorldReach) / kTileSize); };
  constexpr float border = kBorder * kCell;
  std::vector<Tile> tiles;
  // The border widens the box: one from x = 11 to 11.5 reaches 12.75 and so concerns tiles 0 and
  // 1.
  for (int x = index(box.Min().x - border); x <= index(box.Max().x + border); ++x)
    for (int z = index(box.Min().z - border); z <= index(box.Max().z + border); ++z) tiles.emplace_back(x, z);
  return tiles;
}

Bounds NavTiles::Reach(Tile tile) {
  // 12 + 2 × 1.25 = 14.5, so tile 0 reaches from -1.25 to 13.25.
  constexpr float side = kTileSize + 2 * kBorder * kCell;
  return {{(tile.first + 0.5f) * kTileSize, (kLowest + kHighest) / 2, (tile.second + 0.5f) * kTileSize},
          {side, kHighest - kLowest, side}};
}

void NavTiles::Build(Tile tile, const std::vector<NavSolid>& solids) {
  // The old tile goes first, because Detour takes no second one in the same place, and because a
  // tile that has lost its ground must stay empty.
  _mesh->removeTile(_mesh->getTileRefAt(tile.first, tile.second, 0), nullptr, nullptr);
  _ground.erase(tile);
  for (const NavSolid& solid : solids)
    for (const NavSolid::Triangle& triangle : solid.triangles)
      if (solid.area != NavSolid::kNotWalkable && FacesUp(triangle)) _ground[tile].push_back(triangle);
  if (!_ground.contains(tile)) return;

  const Owned<rcPolyMesh> polygons = MakePolygons(solids, Reach(tile));
  if (polygons->npolys == 0) return;
  // Area 3 is stored as 4 and gets the flag of bit 3, which is 8.
  for (int i = 0; i < polygons->npolys; ++i) polygons->flags[i] = FlagsOf(1u << (polygons->areas[i] - 1));

  dtNavMeshCreateParams params{};
  params.verts = polygons->verts;
  params.vertCount = polygons->nverts;
  params.polys = polygons->polys;
  params.polyAreas = polygons->areas;
  params.polyFlags = polygons->flags;
  params.polyCount = polygons->npolys;
  params.nvp = polygons->nvp;
  params.walkableHeight = kHeight * kCellHeight;
  params.walkableRadius = kRadius * kCell;
  params.walkableClimb = kClimb * kCellHeight;
  params.tileX = tile.first;
  params.tileY = tile.second;
  rcVcopy(params.bmin, polygons->bmin);
  rcVcopy(params.bmax, polygons->bmax);
  params.cs = kCell;
  params.ch = kCellHeight;
  unsigned char* data = nullptr;
  int size = 0;
  // Once the tile is added, the mesh owns the data and frees it. If either call fails, it is still
  // ours to free.
  if (dtCreateNavMeshData(&params, &data, &size) &&
      dtStatusSucceed(_mesh->addTile(data, size, DT_TILE_FREE_DATA, 0, nullptr)))
    return;
  dtFree(data);
  throw std::runtime_error("the navigation mesh has no room for another tile");
}

Vector3 NavTiles::OnGround(Vector3 point) const {
  const auto ground = _ground.find({FloorToInt(point.x / kTileSize), FloorToInt(point.z / kTileSize)});
  if (ground == _ground.end()) return point;
  // Ground 1 or more above or below the point isn't considered, so a floor overhead is never
  // taken. If nothing fits, the height stays.
  float best = point.y, least = 1;
  for (const NavSolid::Triangle& t : ground->second) {
    const Vector3 a = t[1] - t[0], b = t[2] - t[0], p = point - t[0];
    // Seen from above, u and v say how far the point lies along the two sides. Sides of (0, 0, 4)
    // and (4, 2, 0) with the point at (1, 1) give 0.25 each, so the height is 0.25 × 2 = 0.5 above
    // the first corner. `whole` isn't 0, since upright triangles aren't kept.
    const float whole = a.x * b.z - a.z * b.x;
    const float u = (p.x * b.z - p.z * b.x) / whole, v = (a.x * p.z - a.z * p.x) / whole;
    const float height = t[0].y + u * a.y + v * b.y;
    constexpr float slack = 1e-4f;
    if (u < -slack || v < -slack || u + v > 1 + slack || std::abs(height - point.y) >= least) continue;
    least = std::abs(height - point.y);
    best = height;
  }
  point.y = best;
  return point;
}

NavTiles::Place NavTiles::Locate(const Vector3& point, float radius, uint32_t areas) const {
  const dtQueryFilter filter = FilterFor(areas);
  Place place;
  // Most points lie on the mesh, and a small search finds those quickly.
  for (const float reach : {std::min(radius, 0.5f), std::min(radius, kWorldReach)}) {
    // Searches higher than wide, because the mesh's own heights are rough. The distance to the
    // corrected point decides below; the box's corners also reach beyond the radius.
    const Vector3 extents{reach, reach + kClimb * kCellHeight, reach};
    _query->findNearestPoly(&point.x, &extents.x, &filter, &place.polygon, &place.point.x);
    if (!place.polygon) continue;
    place.point = OnGround(place.point);
    if (Distance(point, place.point) <= reach) return place;
  }
  return {};
}

NavMeshHit NavTiles::Nearest(const Vector3& point, float radius, uint32_t areas) const {
  const Place place = Locate(point, radius, areas);
  return place.polygon ? NavMeshHit{place.point, Distance(point, place.point), true} : NavMeshHit{};
}

NavTiles::Place NavTiles::NearestReached(const Vector3& point) const {
  const dtNodePool& reached = *_query->getNodePool();
  Place nearest;
  // Detour numbers its nodes from 1. A node's id is the polygon it stands for.
  for (int i = 1; i <= reached.getNodeCount(); ++i) {
    Place place{reached.getNodeAtIdx(static_cast<unsigned>(i))->id, {}};
    _query->closestPointOnPoly(place.polygon, &point.x, &place.point.x, nullptr);
    if (!nearest.polygon || Distance(place.point, point) < Distance(nearest.point, point)) nearest = place;
  }
  return nearest;
}

NavMeshPath NavTiles::Path(const Vector3& from, const Vector3& to, uint32_t areas) const {
  const Place start = Locate(from, kPathEndReach, areas);
  Place end = Locate(to, kPathEndReach, areas);
  const bool isFarOff = !end.polygon;
  // A goal far from the mesh is sought as far as the start lies from it, and 1 more: at a distance
  // of 30 within 31, which takes in the start itself. Such a path counts as partial.
  if (isFarOff && start.polygon) end = Locate(to, Distance(start.point, to) + 1, areas);
  if (!start.polygon || !end.polygon) return {};

  const dtQueryFilter filter = FilterFor(areas);
  dtPolyRef polygons[kMostPolygons];
  int count = 0;
  _query->findPath(start.polygon, end.polygon, &start.point.x, &end.point.x, &filter, polygons, &count, kMostPolygons);
  if (count == 0) return {};
  // Detour also returns a path when it can't get to the goal, so the last polygon tells whether it
  // did.
  const bool arrives = polygons[count - 1] == end.polygon;
  if (!arrives) {
    // Detour ends in the polygon whose entrance is nearest, which may be far from the one that comes nearest.
    end = NearestReached(end.point);
    _query->findPath(start.polygon, end.polygon, &start.point.x, &end.point.x, &filter, polygons, &count,
                     kMostPolygons);
    if (count == 0) return {};
  }

  Vector3 corners[kMostPolygons];
  int cornerCount = 0;
  _query->findStraightPath(&start.point.x, &end.point.x, polygons, count, &corners[0].x, nullptr, nullptr, &cornerCount,
                           kMostPolygons);
  NavMeshPath path{{}, arrives && !isFarOff ? NavMeshPathStatus::Complete : NavMeshPathStatus::Partial};
  for (int i = 0; i < cornerCount; ++i) {
    const Vector3 corner = OnGround(corners[i]);
    // Tile borders bend a way that could be straight.
    const int last = path.corners.Count() - 1;
    // The corner before is dropped if the mesh is open between its two neighbours. The first
    // corner always stays.
    if (last > 0 && !Edge(path.corners[last - 1], corner, areas)) path.corners.RemoveAt(last);
    path.corners.Add(corner);
  }
  return path;
}

NavMeshHit NavTiles::Edge(const Vector3& from, const Vector3& to, uint32_t areas) const {
  const Place start = Locate(from, 2, areas);
  // Who isn't on the mesh stands at an edge already, at distance 0.
  if (!start.polygon) return {from, 0, true};
  const dtQueryFilter filter = FilterFor(areas);
  dtRaycastHit hit{};
  _query->raycast(start.polygon, &start.point.x, &to.x, &filter, 0, &hit);
  // `t` is the share of the way up to the edge: 0.25 on a way of 8 is a hit after 2. From 1 on,
  // the whole way is open, and the empty result reads as false.
  if (hit.t >= 1) return {};
  const Vector3 point = OnGround(start.point + (to - start.point) * hit.t);
  return {point, Distance(from, point), true};
}

Vector3 NavTiles::Slide(const Vector3& from, const Vector3& to) const {
  const Place start = Locate(from, 2, NavMesh::kAllAreas);
  if (!start.polygon) return from;
  const dtQueryFilter filter = FilterFor(NavMesh::kAllAreas);
  Vector3 end = start.point;
  dtPolyRef visited[32];
  int count = 0;
  _query->moveAlongSurface(start.polygon, &start.point.x, &to.x, &filter, &end.x, visited, &count, 32);
  // moveAlongSurface doesn't settle the height, so it comes from the last polygon visited, and the
  // start's serves if that fails.
  end.y = start.point.y;
  if (count > 0) _query->getPolyHeight(visited[count - 1], &end.x, &end.y);
  return OnGround(end);
}

std::vector<std::array<Vector3, 2>> NavTiles::Sides() const {
  std::vector<std::array<Vector3, 2>> sides;
  const dtNavMesh& mesh = *_mesh;
  for (int index = 0; index < mesh.getMaxTiles(); ++index) {
    const dtMeshTile& tile = *mesh.getTile(index);
    // A slot without a header holds no tile.
    if (!tile.header) continue;
    for (const dtPoly& polygon : std::span(tile.polys, static_cast<size_t>(tile.header->polyCount))) {
      const auto corner = [&](int i) {
        const float* at = &tile.verts[polygon.verts[i % polygon.vertCount] * 3];
        return Vector3(at[0], at[1], at[2]);
      };
      // The remainder in `corner` closes the outline: after the last corner comes the first.
      for (int i = 0; i < polygon.vertCount; ++i) sides.push_back({corner(i), corner(i + 1)});
    }
  }
  return sides;
}

}  // namespace engine
