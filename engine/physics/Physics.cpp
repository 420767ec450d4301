#include "engine/physics/Physics.h"

#include "engine/physics/PhysicsSystem.h"

namespace engine {

namespace {

btTransform At(const Vector3& position, const Quaternion& rotation = {}) {
  return btTransform(ToBullet(rotation), ToBullet(position));
}

List<CastHit> CastAll(const btConvexShape& shape, const btTransform& at, const Vector3& direction, float length,
                      LayerMask layers, bool withTriggers) {
  Vector3 way = direction.Normalized();
  if (way.LengthSquared() == 0 || !(length > 0)) return {};
  length = std::min(length, Physics::kAnyLength);
  List<CastHit> hits;
  for (ColliderProxy* proxy : PhysicsSystem::Current().Along(shape, at, ToBullet(way), length, layers, withTriggers))
    if (auto hit = Sweep(shape, at, ToBullet(way), length, *proxy->shape.shape, proxy->Pose()))
      hits.Add({proxy->collider, FromBullet(hit->point), FromBullet(hit->normal), hit->distance});
  // They come by age, and equal distances differ in their last digits.
  hits.Sort([](const CastHit& a, const CastHit& b) {
    return std::lround(a.distance * 5000.0) < std::lround(b.distance * 5000.0);
  });
  return hits;
}
CastHit First(const List<CastHit>& hits) { return hits.IsEmpty() ? CastHit() : hits[0]; }

List<Ref<Collider>> OverlapAll(const btConvexShape& shape, const btTransform& at, LayerMask layers, bool withTriggers) {
  btVector3 min, max;
  shape.getAabb(at, min, max);
  std::vector<ColliderProxy*> near = PhysicsSystem::Current().Near(min, max, layers, withTriggers);
  std::erase_if(near, [&](ColliderProxy* proxy) { return !Overlap(shape, at, *proxy->shape.shape, proxy->Pose()); });
  List<Ref<Collider>> found(static_cast<int>(near.size()));
  for (int i = 0; i < found.Count(); ++i) found[i] = near[i]->collider;
  return found;
}

btBoxShape Box(const Vector3& halfSize) {
  btBoxShape box(btVector3(std::max(std::abs(halfSize.x), 1e-3f), std::max(std::abs(halfSize.y), 1e-3f),
                           std::max(std::abs(halfSize.z), 1e-3f)));
  btVector3 half = box.getHalfExtentsWithMargin();
  box.setMargin(std::min({0.005f, half.x() / 2, half.y() / 2, half.z() / 2}));
  return box;
}
struct Capsule {
  Capsule(const Vector3& from, const Vector3& to, float radius)
      : shape(std::max(radius, 1e-4f), Distance(from, to)),
        at(At((from + to) / 2, Quaternion::FromToRotation(Vector3::Up(), to - from))) {}
  btCapsuleShape shape;
  btTransform at;
};

}  // namespace

List<CastHit> Physics::RayCastAll(const Vector3& origin, const Vector3& direction, float length, LayerMask layers,
                                  bool withTriggers) {
  return CastAll(btSphereShape(0), At(origin), direction, length, layers, withTriggers);
}
List<CastHit> Physics::SphereCastAll(const Vector3& origin, float radius, const Vector3& direction, float length,
                                     LayerMask layers, bool withTriggers) {
  return CastAll(btSphereShape(std::max(radius, 0.0f)), At(origin), direction, length, layers, withTriggers);
}
List<CastHit> Physics::BoxCastAll(const Vector3& center, const Vector3& halfSize, const Vector3& direction,
                                  const Quaternion& rotation, float length, LayerMask layers, bool withTriggers) {
  return CastAll(Box(halfSize), At(center, rotation), direction, length, layers, withTriggers);
}
List<CastHit> Physics::CapsuleCastAll(const Vector3& from, const Vector3& to, float radius, const Vector3& direction,
                                      float length, LayerMask layers, bool withTriggers) {
  Capsule capsule(from, to, radius);
  return CastAll(capsule.shape, capsule.at, direction, length, layers, withTriggers);
}
CastHit Physics::RayCast(const Vector3& origin, const Vector3& direction, float length, LayerMask layers,
                         bool withTriggers) {
  return First(RayCastAll(origin, direction, length, layers, withTriggers));
}
CastHit Physics::SphereCast(const Vector3& origin, float radius, const Vector3& direction, float length,
                            LayerMask layers, bool withTriggers) {
  return First(SphereCastAll(origin, radius, direction, length, layers, withTriggers));
}
CastHit Physics::BoxCast(const Vector3& center, const Vector3& halfSize, const Vector3& direction,
                         const Quaternion& rotation, float length, LayerMask layers, bool withTriggers) {
  return First(BoxCastAll(center, halfSize, direction, rotation, length, layers, withTriggers));
}
CastHit Physics::CapsuleCast(const Vector3& from, const Vector3& to, float radius, const Vector3& direction,
                             float length, LayerMask layers, bool withTriggers) {
  return First(CapsuleCastAll(from, to, radius, direction, length, layers, withTriggers));
}

List<Ref<Collider>> Physics::OverlapBox(const Vector3& center, const Vector3& halfSize, const Quaternion& rotation,
                                        LayerMask layers, bool withTriggers) {
  return OverlapAll(Box(halfSize), At(center, rotation), layers, withTriggers);
}
List<Ref<Collider>> Physics::OverlapSphere(const Vector3& center, float radius, LayerMask layers, bool withTriggers) {
  return OverlapAll(btSphereShape(std::max(radius, 0.0f)), At(center), layers, withTriggers);
}
List<Ref<Collider>> Physics::OverlapCapsule(const Vector3& from, const Vector3& to, float radius, LayerMask layers,
                                            bool withTriggers) {
  Capsule capsule(from, to, radius);
  return OverlapAll(capsule.shape, capsule.at, layers, withTriggers);
}

void Physics::IgnoreCollision(const Ref<Collider>& a, const Ref<Collider>& b, bool ignore) {
  PhysicsSystem::Current().Ignore(*a, *b, ignore);
}
bool Physics::IgnoresCollision(const Ref<Collider>& a, const Ref<Collider>& b) {
  return PhysicsSystem::Current().Ignores(*a, *b);
}
bool Physics::LayersMeet(int a, int b) { return PhysicsSystem::Current().LayersMeet(a, b); }

// What colliders say of themselves.

static OwnedShape ShapeNow(const Collider& collider, btTransform& at) {
  const SceneObject& object = collider.GetObject();
  at = At(object.TransformPoint(CenterOf(collider)), object.Rotation());
  return MakeShape(collider, AxisLengths(object), true);
}

Bounds Collider::GetBounds() const {
  btTransform at;
  OwnedShape shape = ShapeNow(*this, at);
  if (!shape.shape) return {Position(), Vector3()};
  btVector3 min, max;
  shape.shape->getAabb(at, min, max);
  return Bounds::MinMax(FromBullet(min), FromBullet(max));
}
Vector3 Collider::ClosestPoint(const Vector3& point) const {
  btTransform at;
  OwnedShape shape = ShapeNow(*this, at);
  if (!shape.shape) return Position();
  Gap gap = MeasureGap(btSphereShape(0), At(point), static_cast<btConvexShape&>(*shape.shape), at);
  return gap.distance <= 0 ? point : FromBullet(gap.point);
}
List<Ref<Collider>> Collider::Inside() const {
  PhysicsSystem& system = PhysicsSystem::Current();
  system.Sync();
  if (!_proxy || !_proxy->actor) return {};
  btVector3 min, max;
  btTransform at = _proxy->Pose();
  _proxy->shape.shape->getAabb(at, min, max);
  List<Ref<Collider>> found;
  for (ColliderProxy* other : system.Near(min, max, LayerMask::All(), true))
    if (other != _proxy && (_proxy->own.body || other->own.body) && system.Meet(*_proxy, *other) &&
        OverlapAny(*_proxy->shape.shape, at, *other->shape.shape, other->Pose()))
      found.Add(other->collider);
  return found;
}

void Collider::OnEnabled() { PhysicsSystem::Current().SwitchOn(*this); }
void Collider::OnDisabled() { PhysicsSystem::Current().SwitchOff(*this); }
void Collider::OnDestroyed() { PhysicsSystem::Current().Forget(*this); }
void Collider::ShapeChanged() {
  if (_proxy) PhysicsSystem::Current().ShapeChanged(*this);
}

}  // namespace engine
