/*
 * Keeps the mesh up to date and moves the agents on it. Changes of scenery, surfaces and carving
 * obstacles mark tiles as old; Tiles() builds those anew and raises the version, by which its
 * users notice. MoveAgents lets the agents step one by one, then pushes apart those that overlap,
 * and these look for a new path in their next step. Obstacles that don't carve leave the mesh
 * alone: paths are led round them and agents pushed out of them.
 */
#include "engine/navigation/NavigationSystem.h"

#include "engine/navigation/NavMeshSurface.h"
#include "engine/physics/PhysicsSystem.h"
#include "engine/scene/Game.h"
#include "engine/scene/Time.h"

namespace engine {

ENGINE_SYSTEM_NODE(NavigationSystem, 25)

namespace {

/// Bit 0 of a corner's number is its side in x, bit 1 in y, bit 2 in z.
std::array<Vector3, 8> CornersOf(const NavMeshObstacle& obstacle) {
  std::array<Vector3, 8> corners;
  const Vector3 half = obstacle.Size() / 2;
  for (size_t i = 0; i < 8; ++i) {
    // Corner 5, bits 0 and 2, lies at +x, -y, +z.
    const Vector3 side{i & 1 ? half.x : -half.x, i & 2 ? half.y : -half.y, i & 4 ? half.z : -half.z};
    corners[i] = obstacle.GetObject().TransformPoint(obstacle.Center() + side);
  }
  return corners;
}

Bounds BoundsOf(const std::array<Vector3, 8>& corners) {
  // Begins at a corner, not at the origin, which may lie outside.
  Bounds box{corners[0], {}};
  for (const Vector3& corner : corners) box.Encapsulate(corner);
  return box;
}

NavSolid SolidOf(const std::array<Vector3, 8>& c) {
  NavSolid solid{.isCarving = true};
  solid.triangles.reserve(12);
  // Each face names its corners in turn, so two triangles along a diagonal fill it. Some faces
  // wind inwards, which does no harm, as nobody walks on this solid.
  constexpr size_t faces[6][4] = {{0, 1, 3, 2}, {4, 5, 7, 6}, {0, 1, 5, 4}, {2, 3, 7, 6}, {0, 2, 6, 4}, {1, 3, 7, 5}};
  for (const auto& f : faces) {
    solid.triangles.push_back({c[f[0]], c[f[1]], c[f[2]]});
    solid.triangles.push_back({c[f[0]], c[f[2]], c[f[3]]});
  }
  return solid;
}

int AreaOf(const SceneObject& object) {
  // The nearest enabled surface decides, the object's own before its parents', and the layer
  // counts if there is none. Areas wrap at 32, so 33 becomes 1.
  for (const SceneObject* owner = &object; owner; owner = owner->Parent().Get())
    if (const Ref<NavMeshSurface> surface = owner->Find<NavMeshSurface>(); surface && surface->IsEnabled())
      return surface->IsWalkable() ? surface->Area() & 31 : NavSolid::kNotWalkable;
  return object.Layer() == LayerByName("Ground") ? 0 : NavSolid::kNotWalkable;
}

/// Whether a line passes through a box around the origin. One that begins or ends inside has no way round.
bool CrossesBox(const Vector2& from, const Vector2& to, const Vector2& half) {
  const auto isInside = [&](const Vector2& point) {
    constexpr float slack = 0.01f;  // who was pushed out stands on the edge
    return std::abs(point.x) < half.x - slack && std::abs(point.y) < half.y - slack;
  };
  if (isInside(from) || isInside(to)) return false;
  // Entry and exit are shares of the line, narrowed by one axis after the other. From x = -4 to 4
  // past a half width of 1, they are 0.375 and 0.625. A line that misses the box ends with exit
  // before entry, and one that grazes a corner with hardly anything between.
  float entry = 0, exit = 1;
  for (const auto& [start, way, reach] : {std::tuple{from.x, to.x - from.x, half.x}, {from.y, to.y - from.y, half.y}}) {
    // Running along this axis's sides, the line is either beyond them for good or not limited by
    // them.
    if (way == 0 && std::abs(start) >= reach) return false;
    if (way == 0) continue;
    const float one = (-reach - start) / way, other = (reach - start) / way;
    entry = std::max(entry, std::min(one, other));
    exit = std::min(exit, std::max(one, other));
  }
  return exit - entry > 1e-3f;
}

/// The corners of a box around the origin on one side of a line, in the order in which it passes them.
List<Vector2> CornersBeside(const Vector2& from, const Vector2& to, const Vector2& half, bool isLeft) {
  const Vector2 way = to - from;
  List<Vector2> corners;
  for (const Vector2& side : {Vector2(1, 1), Vector2(1, -1), Vector2(-1, 1), Vector2(-1, -1)}) {
    const Vector2 corner(half.x * side.x, half.y * side.y), offset = corner - from;
    // The sign of the cross product tells the side. From (-4, 0) to (4, 0) round a half size of 1,
    // the left gives (-1, 1) and then (1, 1).
    if ((way.x * offset.y - way.y * offset.x > 0) == isLeft) corners.Add(corner);
  }
  corners.Sort([&](const Vector2& a, const Vector2& b) { return Dot(a, way) < Dot(b, way); });
  return corners;
}

}  // namespace

NavigationSystem& NavigationSystem::Current() { return Game::Current().Get<NavigationSystem>(); }

void NavigationSystem::MoveAgents() {
  NoteChanges();
  for (const Ref<NavMeshAgent>& agent : _agents)
    if (agent) agent->Step(Time::Delta());
  // While time stands still, nobody is pushed.
  if (Time::Delta() > 0) KeepAgentsApart();
}

void NavigationSystem::KeepAgentsApart() {
  const auto takesPart = [](const Ref<NavMeshAgent>& agent) { return agent && agent->_keepsApart && agent->_isOnMesh; };
  for (int i = 0; i < _agents.Count(); ++i)
    for (int j = i + 1; j < _agents.Count(); ++j) {
      if (!takesPart(_agents[i]) || !takesPart(_agents[j])) continue;
      NavMeshAgent &one = *_agents[i], &other = *_agents[j];
      const Vector3 way = other._position - one._position, flat(way.x, 0, way.z);
      // The slimmer of the two decides for both: two radii of 0.5 at slimness 0.4 keep 0.6 apart,
      // and at 1 they pass through each other.
      const float share = 1 - std::max(one._slimness, other._slimness);
      const float overlap = (one._radius + other._radius) * share - flat.Length();
      // Beyond one's height they stand on different floors.
      if (overlap <= 0 || std::abs(way.y) > one._height) continue;
      // A little sideways, so that two who meet head-on pass each other and a queue spreads out.
      const Vector3 apart =
          flat.Length() > 1e-3f ? flat.Normalized() : Vector3(std::cos(float(j)), 0, std::sin(float(j)));
      // Each gives way by half the overlap, in opposite directions, with a fifth of that to the
      // side. Two on the same spot have no direction between them, so the index supplies one.
      const Vector3 push = (apart + Vector3(apart.z, 0, -apart.x) * 0.2f) * (overlap / 2);
      one.StepTo(_tiles->Slide(one._position, one._position - push));
      other.StepTo(_tiles->Slide(other._position, other._position + push));
      // Both are off the line of their paths now.
      one._needsNewPath = other._needsNewPath = true;
    }
}

void NavigationSystem::Add(NavMeshObstacle& obstacle) { _obstacles.Add({&obstacle, {}}); }

void NavigationSystem::Remove(NavMeshObstacle& obstacle) {
  // The entry stays until NoteChanges has marked the place it had carved; dropped at once, it
  // would leave its hole in the mesh.
  for (Obstacle& entry : _obstacles)
    if (entry.source == &obstacle) entry.source = nullptr;
}

void NavigationSystem::SurfaceChanged(const SceneObject& object) {
  for (const Ref<Collider>& collider : object.FindAllBelow<Collider>()) Touch(collider->GetBounds());
}

void NavigationSystem::Touch(const Bounds& box) {
  constexpr float kLargestReach = 1000, kWorldRadius = 100'000;  // beyond lies only what a faulty peer has sent
  // Written as a negation so that a box with NaN in it, for which every comparison is false, is
  // turned away too.
  if (!(box.extents.Length() < kLargestReach && box.center.Length() < kWorldRadius)) return;
  for (const NavTiles::Tile& tile : NavTiles::TilesAt(box)) _oldTiles.insert(tile);
}

void NavigationSystem::NoteChanges() {
  PhysicsSystem& physics = PhysicsSystem::Current();
  physics.Sync();
  for (const Bounds& box : physics.TakeSceneryChanges()) Touch(box);
  for (Obstacle& obstacle : _obstacles) {
    // Empty when the obstacle is gone or doesn't carve. A moved one marks both its old place, to
    // be filled, and its new one, to be cut.
    std::optional<Corners> now;
    if (obstacle.source && obstacle.source->IsCarving()) now = CornersOf(*obstacle.source);
    if (now == obstacle.carved) continue;
    if (obstacle.carved) Touch(BoundsOf(*obstacle.carved));
    if (now) Touch(BoundsOf(*now));
    obstacle.carved = now;
  }
  _obstacles.RemoveWhere([](const Obstacle& obstacle) { return !obstacle.source; });
}

const NavTiles& NavigationSystem::Tiles() {
  NoteChanges();
  if (!_tiles) _tiles.emplace();
  // Goes up once for all tiles built together, so agents renew their paths once.
  if (!_oldTiles.empty()) ++_version;
  for (const NavTiles::Tile& tile : std::exchange(_oldTiles, {})) _tiles->Build(tile, SolidsIn(NavTiles::Reach(tile)));
  return *_tiles;
}

std::vector<NavSolid> NavigationSystem::SolidsIn(const Bounds& box) const {
  std::vector<NavSolid> solids;
  for (const ColliderProxy* proxy :
       PhysicsSystem::Current().Near(ToBullet(box.Min()), ToBullet(box.Max()), LayerMask::All(), false)) {
    if (!proxy->isScenery) continue;
    NavSolid& solid = solids.emplace_back();
    solid.area = AreaOf(proxy->collider->GetObject());
    solid.isConvex = proxy->shape.shape->isConvex();
    solid.triangles.reserve(12);  // a box
    VisitTriangles(*proxy->shape.shape, proxy->Pose(),
                   [&](const Vector3(&corners)[3]) { solid.triangles.push_back(std::to_array(corners)); });
  }
  // Takes the corners that NoteChanges recorded, so the mesh matches what later changes are
  // compared with.
  for (const Obstacle& obstacle : _obstacles)
    if (obstacle.carved && BoundsOf(*obstacle.carved).Intersects(box)) solids.push_back(SolidOf(*obstacle.carved));
  return solids;
}

Vector3 NavigationSystem::OutsideObstacles(Vector3 point, float radius) const {
  for (const Obstacle& obstacle : _obstacles) {
    if (!obstacle.source || obstacle.source->IsCarving()) continue;
    const SceneObject& object = obstacle.source->GetObject();
    const Vector3 size = obstacle.source->Size(), scale = AxisLengths(object);
    // The offset is turned into the obstacle's axes but not scaled, so the sizes are scaled
    // instead.
    const Vector3 offset = object.InverseTransformDirection(point - object.TransformPoint(obstacle.source->Center()));
    const float depthX = size.x * scale.x / 2 + radius - std::abs(offset.x);
    const float depthZ = size.z * scale.z / 2 + radius - std::abs(offset.z);
    if (depthX <= 0 || depthZ <= 0 || std::abs(offset.y) > size.y * scale.y / 2 + radius) continue;
    // Leaves by the nearer side. With a half size of 1 and a radius of 0.5, a point 1.2 out in x
    // and 0 in z is 0.3 deep in x and 1.5 in z, so it moves 0.3 in x. Later obstacles see the
    // moved point.
    point +=
        depthX < depthZ ? object.Right() * (depthX * Sign(offset.x)) : object.Forward() * (depthZ * Sign(offset.z));
  }
  return point;
}

// Uses the tiles as they are, so Tiles() must have been called before, as an agent's step does.
void NavigationSystem::LeadRoundObstacles(NavMeshPath& path, float radius) const {
  constexpr float kGap = 0.05f;  // so that the way along a side doesn't touch it
  for (const Obstacle& obstacle : _obstacles) {
    if (!obstacle.source || obstacle.source->IsCarving()) continue;
    const SceneObject& object = obstacle.source->GetObject();
    const Vector3 middle = object.TransformPoint(obstacle.source->Center());
    const Vector3 size = obstacle.source->Size(), scale = AxisLengths(object);
    const Vector2 half(size.x * scale.x / 2 + radius, size.z * scale.z / 2 + radius);
    const auto seenFromIt = [&](const Vector3& point) { return object.InverseTransformDirection(point - middle).XZ(); };
    // From the end backwards, so that inserted corners don't shift the legs still to be looked at.
    for (int i = path.corners.Count() - 1; i > 0; --i) {
      const Vector3 from = path.corners[i - 1], to = path.corners[i];
      if (std::abs(from.y - middle.y) > size.y * scale.y || !CrossesBox(seenFromIt(from), seenFromIt(to), half))
        continue;
      List<Vector3> best;
      float least = std::numeric_limits<float>::infinity();
      // Tries both ways round and takes the shorter one that no edge of the mesh cuts. If both are
      // cut, `best` stays empty and the leg runs on as before.
      for (const bool isLeft : {false, true}) {
        List<Vector3> way{from};
        for (const Vector2& corner :
             CornersBeside(seenFromIt(from), seenFromIt(to), half + Vector2(kGap, kGap), isLeft))
          way.Add(Vector3(middle.x, from.y, middle.z) + object.Right() * corner.x + object.Forward() * corner.y);
        way.Add(to);
        float length = 0;
        bool isOpen = true;
        for (int leg = 1; leg < way.Count(); ++leg) {
          length += Distance(way[leg - 1], way[leg]);
          isOpen = isOpen && !_tiles->Edge(way[leg - 1], way[leg], NavMesh::kAllAreas);
        }
        if (!isOpen || length >= least) continue;
        least = length;
        best = way;
      }
      // The two ends are in the path already, so just the corners between them go in. For the leg
      // ending at corner 3, the first lands at index 3.
      for (int corner = 1; corner + 1 < best.Count(); ++corner) path.corners.Insert(i - 1 + corner, best[corner]);
    }
  }
}

}  // namespace engine
