/*
 * Builds Bullet shapes from colliders, with the scale baked in, and measures gaps, overlaps and
 * sweeps between them. The measuring rests on MeasureGap, which takes two convex shapes. A
 * triangle mesh is therefore split up: VisitNear picks the triangles near a box, and each is
 * measured as a convex shape of its own. Sweeps repeat the measurement while moving the shape
 * forward.
 */
#include "engine/physics/Shapes.h"

#include <BulletCollision/CollisionShapes/btShapeHull.h>
#include <BulletCollision/CollisionShapes/btTriangleShape.h>
#include <BulletCollision/NarrowPhaseCollision/btGjkEpa2.h>

#include "engine/render/Mesh.h"

namespace engine {

namespace {

constexpr float kThin = 0.005f;       // rounds the edges of boxes and hulls, so that closeness can be measured
// Works on both sides of zero: an overlap must be deeper than this, and a sweep has arrived once
// the gap is no larger. Shapes that merely rest on each other thus do not overlap.
constexpr float kTouching = 0.0001f;  // shapes this near touch

std::unique_ptr<btCollisionShape> MakeHull(const std::vector<btVector3>& corners) {
  auto hull = std::make_unique<btConvexHullShape>();
  // False puts off the bounds, which are then computed once for all points.
  for (const btVector3& corner : corners) hull->addPoint(corner, false);
  hull->recalcLocalAabb();
  hull->setMargin(kThin);
  // Support queries go through every point, so large sets are cut down to their outer corners.
  if (hull->getNumPoints() > 40) hull->optimizeConvexHull();
  return hull;
}

// Passes Bullet's triangle callback on to any callable. It holds only a reference, so the callable
// must outlive it. Corners arrive in the mesh's own space.
template <class Function>
struct TriangleVisitor : btTriangleCallback {
  explicit TriangleVisitor(Function& visit) : visit(visit) {}
  void processTriangle(btVector3* corners, int, int) override { visit(corners); }
  Function& visit;
};

/// Triangles of a mesh near a box that is given in the world.
template <class Function>
void VisitNear(const btConcaveShape& mesh, const btTransform& at, const btVector3& min, const btVector3& max,
               Function visit) {
  btVector3 localMin, localMax;
  // The box turned into mesh space is enclosed by a new upright one, which can be larger: half
  // sizes of 1 turned by 45 degrees about y become 1.41 along x and z. Visitors may get triangles
  // outside the original box and must test them.
  btTransformAabb((max - min) / 2, 0, at.inverse() * btTransform(btMatrix3x3::getIdentity(), (min + max) / 2), localMin,
                  localMax);
  TriangleVisitor<Function> visitor(visit);
  mesh.processAllTriangles(&visitor, localMin, localMax);
}

// Expects a direction of length 1. A head-on gap of 2 gives a step of 1.9996, the next leaves far
// less than kTouching, and that is a hit. Empty if the shapes overlap at the start, part, or stay
// out of reach.
std::optional<SweepHit> SweepConvex(const btConvexShape& shape, btTransform at, const btVector3& direction,
                                    float length, const btConvexShape& target, const btTransform& targetAt) {
  // Goes as far as the gap allows, measures again. The share left out covers the measure's own error.
  btVector3 normal = -direction;
  float travelled = 0;
  for (int round = 0; round < 100; ++round) {
    Gap gap = MeasureGap(shape, at, target, targetAt);
    if (round == 0 && gap.distance < -kTouching) return {};
    // The normal is zero where the cores meet; the last usable one then stays.
    if (gap.normal.length2() > 0.5f) normal = gap.normal;
    float approach = -direction.dot(normal);
    if (gap.distance <= kTouching) {
      // Already touching but sliding along or leaving is no hit, so a shape can move over the
      // ground it rests on.
      if (round == 0 && approach <= 1e-4f) return {};
      return SweepHit{std::max(0.0f, travelled + gap.distance / std::max(approach, 0.1f)), gap.point, normal};
    }
    if (approach <= 1e-5f) return {};
    // The gap closes only by the share of the motion that runs against the normal, so a slanted
    // approach may go further than the gap.
    float step = gap.distance / approach * 0.9998f;
    travelled += step;
    if (travelled > length) return {};
    at.setOrigin(at.getOrigin() + direction * step);
  }
  // Still closing in after 100 rounds counts as a hit, with the shape's origin as the point.
  return SweepHit{travelled, at.getOrigin(), normal};
}

}  // namespace

// Lengths lose the sign: an axis mirrored by -2 gives 2.
Vector3 AxisLengths(const SceneObject& object) {
  const Matrix4& world = object.LocalToWorld();
  return {world.TransformVector(Vector3::Right()).Length(), world.TransformVector(Vector3::Up()).Length(),
          world.TransformVector(Vector3::Forward()).Length()};
}

// Returned without scale. MakeShape leaves the center out, so callers have to apply it themselves.
Vector3 CenterOf(const Collider& collider) {
  if (auto* box = dynamic_cast<const BoxCollider*>(&collider)) return box->Center();
  if (auto* sphere = dynamic_cast<const SphereCollider*>(&collider)) return sphere->Center();
  if (auto* capsule = dynamic_cast<const CapsuleCollider*>(&collider)) return capsule->Center();
  return {};
}

// The shape stays null for a mesh that is missing, unsound or empty. isConvex forces a hull, since
// Bullet's triangle mesh shape cannot be a moving body.
OwnedShape MakeShape(const Collider& collider, const Vector3& scale, bool isConvex) {
  OwnedShape made;
  if (auto* box = dynamic_cast<const BoxCollider*>(&collider)) {
    Vector3 half = Scale(box->Size(), scale) / 2;
    half = {std::max(std::abs(half.x), 1e-3f), std::max(std::abs(half.y), 1e-3f), std::max(std::abs(half.z), 1e-3f)};
    auto shape = std::make_unique<btBoxShape>(ToBullet(half));
    // Bullet takes the margin off the inside of a box, so it must stay below the thinnest half
    // size: 0.001 gets 0.0005.
    shape->setMargin(std::min({kThin, half.x / 2, half.y / 2, half.z / 2}));
    made.shape = std::move(shape);
  } else if (auto* sphere = dynamic_cast<const SphereCollider*>(&collider)) {
    // A Bullet sphere cannot be stretched, so the largest axis decides.
    made.shape = std::make_unique<btSphereShape>(
        std::max(1e-3f, std::abs(sphere->Radius()) * std::max({scale.x, scale.y, scale.z})));
  } else if (auto* capsule = dynamic_cast<const CapsuleCollider*>(&collider)) {
    int axis = std::clamp(capsule->Direction(), 0, 2);
    float radius =
        std::max(1e-3f, std::abs(capsule->Radius()) * std::max(scale[(axis + 1) % 3], scale[(axis + 2) % 3]));
    // Height includes both caps, Bullet's only the part between: height 2 with radius 0.5 leaves
    // 1. A capsule shorter than its caps becomes a sphere.
    float straight = std::max(0.0f, std::abs(capsule->Height()) * scale[axis] - 2 * radius);
    if (axis == 0)
      made.shape = std::make_unique<btCapsuleShapeX>(radius, straight);
    else if (axis == 1)
      made.shape = std::make_unique<btCapsuleShape>(radius, straight);
    else
      made.shape = std::make_unique<btCapsuleShapeZ>(radius, straight);
  } else if (auto* mesh = dynamic_cast<const MeshCollider*>(&collider)) {
    Ref<Mesh> asset = mesh->GetMesh();
    if (!asset || !asset->Data().IsSound() || asset->Data().vertices.empty()) return made;
    std::vector<btVector3> corners;
    for (const Vector3& vertex : asset->Data().vertices) corners.push_back(ToBullet(Scale(vertex, scale)));
    if (isConvex || mesh->IsConvex()) {
      made.shape = MakeHull(corners);
    } else {
      made.triangles = std::make_unique<btTriangleMesh>();
      for (const std::vector<int>& part : asset->Data().parts)
        for (size_t i = 0; i + 2 < part.size(); i += 3)
          made.triangles->addTriangle(corners[size_t(part[i])], corners[size_t(part[i + 1])],
                                      corners[size_t(part[i + 2])]);
      if (made.triangles->getNumTriangles() == 0) return made;
      // The shape only points to the triangles, which is why both are handed out together.
      made.shape = std::make_unique<btBvhTriangleMeshShape>(made.triangles.get(), true);
      made.shape->setMargin(kThin);
    }
  }
  return made;
}

Gap MeasureGap(const btConvexShape& shape, const btTransform& at, const btConvexShape& target,
               const btTransform& targetAt) {
  // Bullet measures between the cores of the shapes, which their margins surround.
  float margins = shape.getMarginNonVirtual() + target.getMarginNonVirtual();
  btVector3 guess = targetAt.getOrigin() - at.getOrigin();
  if (guess.length2() < 1e-6f) guess = btVector3(1, 0, 0);
  btGjkEpaSolver2::sResults result;
  // Fails when the cores meet or the search gives up. The extra -1 marks deep overlap and is no
  // real depth: margins of 0.505 give -1.505.
  if (!btGjkEpaSolver2::Distance(&shape, at, &target, targetAt, guess, result))
    return {result.status == btGjkEpaSolver2::sResults::Penetrating ? -margins - 1 : -margins, btVector3(0, 0, 0),
            at.getOrigin()};
  // Bullet gives the normal in the first shape's space, pointing from the target to the shape, but
  // the witnesses in the world.
  btVector3 normal = at.getBasis() * result.normal;
  if (normal.length2() < 0.5f) normal = btVector3(0, 0, 0);
  return {result.distance - margins, normal, result.witnesses[1] + normal * target.getMarginNonVirtual()};
}

// A mesh counts as a surface only: a shape wholly inside it, clear of its triangles, does not
// overlap.
bool Overlap(const btConvexShape& shape, const btTransform& at, const btCollisionShape& target,
             const btTransform& targetAt) {
  if (target.isConvex())
    return MeasureGap(shape, at, static_cast<const btConvexShape&>(target), targetAt).distance < -kTouching;
  btVector3 min, max;
  shape.getAabb(at, min, max);
  bool overlaps = false;
  VisitNear(static_cast<const btConcaveShape&>(target), targetAt, min, max, [&](btVector3* corners) {
    // Bullet's walk cannot be stopped from here, so the remaining triangles are skipped.
    if (overlaps) return;
    btTriangleShape triangle(corners[0], corners[1], corners[2]);
    // The default margin would thicken the flat triangle.
    triangle.setMargin(0);
    overlaps = MeasureGap(shape, at, triangle, targetAt).distance < -kTouching;
  });
  return overlaps;
}

// Two triangle meshes never overlap here; one side has to be convex.
bool OverlapAny(const btCollisionShape& a, const btTransform& aAt, const btCollisionShape& b, const btTransform& bAt) {
  if (a.isConvex()) return Overlap(static_cast<const btConvexShape&>(a), aAt, b, bAt);
  return b.isConvex() && Overlap(static_cast<const btConvexShape&>(b), bAt, a, aAt);
}

std::optional<SweepHit> Sweep(const btConvexShape& shape, const btTransform& at, const btVector3& direction,
                              float length, const btCollisionShape& target, const btTransform& targetAt) {
  if (target.isConvex())
    return SweepConvex(shape, at, direction, length, static_cast<const btConvexShape&>(target), targetAt);
  // Checked for the whole mesh first, or a triangle further on could be reported although the
  // shape starts inside another.
  if (Overlap(shape, at, target, targetAt)) return {};
  btVector3 min, max, endMin, endMax;
  shape.getAabb(at, min, max);
  endMin = min + direction * length;
  endMax = max + direction * length;
  min.setMin(endMin);
  max.setMax(endMax);
  std::optional<SweepHit> nearest;
  VisitNear(static_cast<const btConcaveShape&>(target), targetAt, min, max, [&](btVector3* corners) {
    btVector3 front = targetAt.getBasis() * (corners[1] - corners[0]).cross(corners[2] - corners[0]);
    if (front.dot(direction) >= 0) return;  // its back
    btTriangleShape triangle(corners[0], corners[1], corners[2]);
    triangle.setMargin(0);
    // Each hit shortens the way left to search for the next triangle.
    auto hit = SweepConvex(shape, at, direction, nearest ? nearest->distance : length, triangle, targetAt);
    if (!hit || (nearest && hit->distance >= nearest->distance)) return;
    // Without margins the cores themselves meet at the hit, where the measured normal is
    // unreliable.
    if (shape.getMarginNonVirtual() == 0) hit->normal = front.normalized();
    nearest = hit;
  });
  return nearest;
}

// Gives triangles in the world. Those of convex shapes are wound to face outward, those of meshes
// keep their own winding.
void VisitTriangles(const btCollisionShape& shape, const btTransform& at,
                    const std::function<void(const Vector3 (&corners)[3])>& visit) {
  auto give = [&](const btVector3& a, const btVector3& b, const btVector3& c) {
    const Vector3 corners[3] = {FromBullet(at * a), FromBullet(at * b), FromBullet(at * c)};
    visit(corners);
  };
  if (!shape.isConvex()) {
    auto take = [&](btVector3* corners) { give(corners[0], corners[1], corners[2]); };
    TriangleVisitor<decltype(take)> visitor(take);
    btVector3 all(1e9f, 1e9f, 1e9f);
    static_cast<const btConcaveShape&>(shape).processAllTriangles(&visitor, -all, all);
    return;
  }
  // Needs a middle inside the shape. A normal that points towards it means the wrong winding, and
  // swapping two corners turns it.
  const auto giveOutward = [&](const btVector3& a, const btVector3& b, const btVector3& c, const btVector3& middle) {
    if ((b - a).cross(c - a).dot(a - middle) > 0)
      give(a, b, c);
    else
      give(a, c, b);
  };
  if (shape.getShapeType() == BOX_SHAPE_PROXYTYPE) {  // most are, and their hull needs no search
    btVector3 corners[8];
    for (int i = 0; i < 8; ++i) static_cast<const btBoxShape&>(shape).getVertex(i, corners[i]);
    // Each bit of a corner's index picks the side on one axis, so 0, 1, 3, 2 share z and run
    // around that face.
    constexpr int sides[6][4] = {{0, 1, 3, 2}, {4, 5, 7, 6}, {0, 1, 5, 4}, {2, 3, 7, 6}, {0, 2, 6, 4}, {1, 3, 7, 5}};
    for (const auto& s : sides) {
      giveOutward(corners[s[0]], corners[s[1]], corners[s[2]], btVector3(0, 0, 0));
      giveOutward(corners[s[0]], corners[s[2]], corners[s[3]], btVector3(0, 0, 0));
    }
    return;
  }
  btShapeHull hull(static_cast<const btConvexShape*>(&shape));
  if (!hull.buildHull(0)) return;
  btVector3 middle(0, 0, 0);
  // A hull may lie far from its origin, so the average of its corners serves as the inner point.
  for (int i = 0; i < hull.numVertices(); ++i) middle += hull.getVertexPointer()[i] / btScalar(hull.numVertices());
  for (int i = 0; i < hull.numTriangles(); ++i) {
    const unsigned* index = hull.getIndexPointer() + i * 3;
    giveOutward(hull.getVertexPointer()[index[0]], hull.getVertexPointer()[index[1]], hull.getVertexPointer()[index[2]],
                middle);
  }
}

}  // namespace engine
