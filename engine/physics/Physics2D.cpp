/*
 * Moves 2D bodies by plain integration, reports which triggers were met on the way, and answers
 * ray casts. Box2D lends only its shapes and measurements here; there is no Box2D world, so
 * nothing pushes solid colliders apart. A step first moves the bodies, then takes a snapshot of
 * the colliders that count, tests the pairs, passes the touches to the contact book and tells both
 * sides. Colliders take part through proxies, which outlive them until the book has followed the
 * next step.
 */
#include "engine/physics/Physics2D.h"

#include <box2d/b2_time_of_impact.h>
#include <box2d/box2d.h>

#include <variant>

#include "engine/object/Describe.h"
#include "engine/physics/Physics.h"
#include "engine/physics/Physics2DSystem.h"
#include "engine/scene/Game.h"
#include "engine/scene/Time.h"

namespace engine {

ENGINE_SYSTEM_NODE(Physics2DSystem, 21)

DESCRIBE(Collider2D) {
  description.Field("isTrigger", _isTrigger);
  description.Field("offset", _offset);
  OPERATIONS(SetIsTrigger);
}
DESCRIBE(BoxCollider2D) {
  description.Field("size", _size);
  OPERATIONS(SetSize);
}
DESCRIBE(CircleCollider2D) {
  description.Field("radius", _radius);
  OPERATIONS(SetRadius);
}
DESCRIBE(Rigidbody2D) {
  description.Field("isKinematic", _isKinematic);
  description.Field("gravityScale", _gravityScale);
  OPERATIONS(SetVelocity, SetIsKinematic, SetGravityScale);
}

namespace {

/// A collider as it stands now, for Box2D.
struct Flat {
  explicit Flat(const Collider2D& collider) {
    const SceneObject& object = collider.GetObject();
    Vector3 scale = object.WorldScale(), position = object.Position(), right = object.Right();
    // The angle is that of the object's right axis in the xy plane: right (0, 1) gives atan2(1,
    // 0), a quarter turn.
    at.Set({position.x, position.y}, std::atan2(right.y, right.x));
    b2Vec2 center(collider.Offset().x * scale.x, collider.Offset().y * scale.y);
    // A mirrored object has a negative scale and a flat one zero; Box2D gets a positive length for
    // both. Size 2 at scale -3 gives a half side of 3.
    auto length = [](float value) { return std::max(std::abs(value), 0.001f); };
    if (collider.GetClass().IsA(CircleCollider2D::StaticClass())) {
      const auto* circle = static_cast<const CircleCollider2D*>(&collider);
      b2CircleShape& shape = shapes.emplace<b2CircleShape>();
      shape.m_p = center;
      // A circle stays a circle under uneven scale and takes the larger axis: radius 0.5 at scale
      // (1, 3) becomes 1.5.
      shape.m_radius = length(circle->Radius() * std::max(std::abs(scale.x), std::abs(scale.y)));
    } else {
      auto* box = dynamic_cast<const BoxCollider2D*>(&collider);
      Vector2 size = box ? box->Size() : Vector2();
      shapes.emplace<b2PolygonShape>().SetAsBox(length(size.x * scale.x / 2), length(size.y * scale.y / 2), center, 0);
    }
  }
  const b2Shape& Shape() const {
    return std::visit([](const auto& shape) -> const b2Shape& { return shape; }, shapes);
  }
  /// The way by which it came here in this step.
  b2Sweep Sweep(const b2Vec2& way) const {
    // Time 0 is the start of the way and time 1 the present place. Both have the same angle, so
    // turning within a step isn't swept.
    b2Sweep sweep;
    sweep.localCenter.SetZero();
    sweep.c0 = at.p - way;
    sweep.c = at.p;
    sweep.a0 = sweep.a = at.q.GetAngle();
    sweep.alpha0 = 0;
    return sweep;
  }

  b2Transform at;
  std::variant<b2PolygonShape, b2CircleShape> shapes;
};

/// A collider with the way that its body has just gone.
struct Mover {
  explicit Mover(ColliderProxy2D& proxy)
      : proxy(&proxy), body(proxy.collider->Body().Get()), flat(*proxy.collider), way(0, 0) {
    // The bodies have already moved when this runs, so the way is reckoned backwards from the
    // velocity. Without a body, or with a kinematic one, it stays zero.
    if (body && !body->IsKinematic()) {
      const Vector2 gone = body->Velocity() * Time::kPhysicsStep;
      way.Set(gone.x, gone.y);
    }
    b2AABB before;
    flat.Shape().ComputeAABB(&box, flat.at, 0);
    flat.Shape().ComputeAABB(&before, b2Transform(flat.at.p - way, flat.at.q), 0);
    box.Combine(before);
  }

  ColliderProxy2D* proxy;
  Rigidbody2D* body;
  Flat flat;
  b2Vec2 way;
  b2AABB box;  // of all places that it crossed
};

/// Whether the two have touched anywhere on their ways, and one of them reports it.
bool HaveMet(const Mover& a, const Mover& b) {
  // The cheap tests come first, so that the costly search for the time of impact runs for few
  // pairs.
  if (!b2TestOverlap(a.box, b.box) || a.body == b.body) return false;  // two without a body never meet
  if (!a.proxy->collider->IsTrigger() && !b.proxy->collider->IsTrigger()) return false;
  if (!Physics::LayersMeet(a.proxy->place->Layer(), b.proxy->place->Layer())) return false;
  // Both sweeps share the same time from 0 to 1. A fast collider can't skip a thin one, and two
  // that cross the same spot at different moments don't meet.
  b2TOIInput input;
  input.proxyA.Set(&a.flat.Shape(), 0);
  input.proxyB.Set(&b.flat.Shape(), 0);
  input.sweepA = a.flat.Sweep(a.way);
  input.sweepB = b.flat.Sweep(b.way);
  input.tMax = 1;
  b2TOIOutput output;
  b2TimeOfImpact(&output, &input);
  return output.state == b2TOIOutput::e_touching || output.state == b2TOIOutput::e_overlapped;
}

}  // namespace

Physics2DSystem& Physics2DSystem::Current() { return Game::Current().Get<Physics2DSystem>(); }

Physics2DSystem::~Physics2DSystem() {
  for (ColliderProxy2D* proxy : _gone) delete proxy;
}

// A proxy is made once and kept while the collider is off, so its age stays; `life` tells one
// enabling from the next.
void Physics2DSystem::SwitchOn(Collider2D& collider) {
  if (!collider._proxy) {
    collider._proxy = new ColliderProxy2D{{&collider, &collider.GetObject(), ++_age}};
    _colliders.push_back(collider._proxy);
  }
  collider._proxy->isOn = true;
  ++collider._proxy->life;
}
// The book may still name the proxy, so it is only cut off from its collider here and freed in
// SimulatePhysics.
void Physics2DSystem::Forget(Collider2D& collider) {
  ColliderProxy2D* proxy = std::exchange(collider._proxy, nullptr);
  if (!proxy) return;
  proxy->isOn = false;
  proxy->collider = nullptr;
  std::erase(_colliders, proxy);
  _gone.push_back(proxy);
}

void Physics2DSystem::SimulatePhysics() {
  for (Rigidbody2D* body : bodies) {
    if (body->_isKinematic || body->IsBeingDestroyed()) continue;
    // Velocity changes before the position, which then uses the new value.
    body->_velocity.y += Physics::Gravity().y * body->_gravityScale * Time::kPhysicsStep;
    if (body->_velocity.LengthSquared() > 0)
      body->SetPosition(body->Position() + Vector3(body->_velocity * Time::kPhysicsStep));
  }

  // Built after the last body has moved, so that all ways end at the poses of this step.
  std::vector<Mover> movers;
  for (ColliderProxy2D* proxy : _colliders)
    if (proxy->Counts()) movers.emplace_back(*proxy);
  std::vector<Touch<ColliderProxy2D>> touches;
  // Starting at i + 1 takes each pair once, the older first: 10 movers make 45 tests.
  for (size_t i = 0; i < movers.size(); ++i)
    for (size_t k = i + 1; k < movers.size(); ++k)
      if (HaveMet(movers[i], movers[k])) touches.emplace_back(*movers[i].proxy, *movers[k].proxy, true);

  auto news = _book.Follow(std::move(touches));
  // Follow may still look at touches of the former step, so this must come after it.
  for (ColliderProxy2D* proxy : std::exchange(_gone, {})) delete proxy;
  for (const auto& [touch, notice] : news) {
    // A notice may switch off or destroy colliders, so later touches, and the second side of this
    // one, are checked again.
    if (!touch.Holds()) continue;
    for (bool isFirst : {true, false}) {
      const ColliderProxy2D &own = isFirst ? *touch.a : *touch.b, &other = isFirst ? *touch.b : *touch.a;
      if (!touch.AreBothThere()) break;
      Ref<Rigidbody2D> body = own.collider->Body();
      TellSide(touch, own.place, body ? &body->GetObject() : nullptr, notice,
               [&](Component& component) { TellTrigger(component, *other.collider, notice); });
    }
  }
}

List<CastHit2D> Physics2D::RayCastAll(const Vector2& origin, const Vector2& direction, float length, LayerMask layers) {
  Vector2 way = direction.Normalized();
  List<CastHit2D> hits;
  if (way.LengthSquared() == 0) return hits;
  b2RayCastInput ray;
  ray.p1.Set(origin.x, origin.y);
  ray.p2.Set(origin.x + way.x, origin.y + way.y);
  // The ray from p1 to p2 has length 1, so fractions are distances. Direction (0, 4) with length
  // 10 becomes (0, 1), and a hit at fraction 3 lies 3 units away.
  ray.maxFraction = length;
  for (ColliderProxy2D* proxy : Physics2DSystem::Current().Colliders()) {
    if (!proxy->Counts() || !layers.Contains(proxy->place->Layer())) continue;
    Flat flat(*proxy->collider);
    b2RayCastOutput hit;
    if (flat.Shape().RayCast(&hit, ray, flat.at, 0))
      hits.Add({proxy->collider, origin + way * hit.fraction, {hit.normal.x, hit.normal.y}, hit.fraction});
  }
  hits.Sort([](const CastHit2D& a, const CastHit2D& b) { return a.distance < b.distance; });
  return hits;
}

// The nearest enabled body wins, starting at the collider's own object; a disabled one is passed
// over and the search goes on upwards.
Ref<Rigidbody2D> Collider2D::Body() const {
  for (const SceneObject* object = &GetObject(); object; object = object->Parent().Get())
    if (Ref<Rigidbody2D> body = object->Find<Rigidbody2D>(); body && body->IsEnabled()) return body;
  return {};
}
void Collider2D::OnEnabled() { Physics2DSystem::Current().SwitchOn(*this); }
void Collider2D::OnDisabled() {
  if (_proxy) _proxy->isOn = false;
}
void Collider2D::OnDestroyed() { Physics2DSystem::Current().Forget(*this); }
void Rigidbody2D::OnEnabled() { Physics2DSystem::Current().bodies.push_back(this); }
void Rigidbody2D::OnDisabled() { std::erase(Physics2DSystem::Current().bodies, this); }

}  // namespace engine
