/*
 * Keeps a Bullet world in line with the scene's colliders and rigidbodies, steps it, reports
 * contacts and finds candidates for casts and overlaps. Components merely queue their proxies;
 * Sync works the queues off, colliders before bodies, because a changed collider can force its
 * body to be rebuilt. A step syncs, simulates, writes poses back to the scene, gathers touches and
 * tells the components. Questions sync first as well, so they see changes made since the last
 * step. Proxies of components that are gone stay until the contact book has followed the next
 * step.
 */
#include "engine/physics/PhysicsSystem.h"

#include <BulletCollision/CollisionDispatch/btCompoundCollisionAlgorithm.h>
#include <BulletCollision/CollisionDispatch/btCompoundCompoundCollisionAlgorithm.h>

#include "engine/asset/Assets.h"
#include "engine/physics/Physics.h"
#include "engine/scene/Game.h"
#include "engine/scene/Scenes.h"
#include "engine/scene/Time.h"

namespace engine {

ENGINE_SYSTEM_NODE(PhysicsSystem, 20)

namespace {

// Broadphase groups: scenery never meets scenery.
enum Group { kScenery = 1, kBodied = 2 };

constexpr float kTeleport = 1;  // a kinematic body that moves further in one step was put there and pushes nothing

// Relies on AddAlone and Update having set the user pointer to the Actor before the object enters
// the world.
Actor& ActorOf(const btCollisionObject* object) { return *static_cast<Actor*>(object->getUserPointer()); }
ColliderProxy& ProxyOf(const btCollisionShape* shape) { return *static_cast<ColliderProxy*>(shape->getUserPointer()); }

// The roots turn Bullet's product into a geometric mean: 0.9 against 0.4 gives 0.949 * 0.632 =
// 0.6, and two equal surfaces keep their own value. Without a material, friction is 0.6 and
// nothing bounces.
void SetSurface(btCollisionObject& object, const Collider& collider) {
  Ref<PhysicsMaterial> material = collider.Material();
  // Bullet multiplies the frictions of two surfaces.
  object.setFriction(std::sqrt(material ? std::max(material->friction, 0.0f) : 0.6f));
  object.setRestitution(material ? material->bounciness : 0);
}

// Bullet calls this for the child shapes of compounds, so layers and ignored pairs are judged by
// collider and not by whole body.
bool MayTouch(const btCollisionShape* a, const btCollisionShape* b) {
  return PhysicsSystem::Current().Meet(ProxyOf(a), ProxyOf(b));
}

/// Bullet asks this for sweeps of fast bodies.
class Dispatcher : public btCollisionDispatcher {
 public:
  using btCollisionDispatcher::btCollisionDispatcher;
  // Triggers don't stop a sweep. A body of several colliders is judged by its first one here.
  bool needsCollision(const btCollisionObject* a, const btCollisionObject* b) override {
    return !ActorOf(a).isTrigger && !ActorOf(b).isTrigger &&
           PhysicsSystem::Current().Meet(*ActorOf(a).colliders[0], *ActorOf(b).colliders[0]);
  }
};

}  // namespace

/// For this many at once memory is kept ready. Bullet's usual 4096 are several MiB, written at the start of each game.
static btDefaultCollisionConstructionInfo ContactPools() {
  // More than these still work; Bullet then allocates them one by one.
  btDefaultCollisionConstructionInfo pools;
  pools.m_defaultMaxPersistentManifoldPoolSize = pools.m_defaultMaxCollisionAlgorithmPoolSize = 1024;
  return pools;
}

// The order of members matters: `bullet` points to all the others, so it is built last and
// destroyed first.
struct PhysicsSystem::World {
  btDefaultCollisionConfiguration configuration{ContactPools()};
  Dispatcher dispatcher{&configuration};
  btDbvtBroadphase broadphase;
  btSequentialImpulseConstraintSolver solver;
  btDiscreteDynamicsWorld bullet{&dispatcher, &broadphase, &solver, &configuration};
};

PhysicsSystem& PhysicsSystem::Current() { return Game::Current().Get<PhysicsSystem>(); }

PhysicsSystem::PhysicsSystem() : _world(std::make_unique<World>()) {
  // These callbacks are globals of Bullet and carry no system with them, which is why MayTouch
  // asks for Current().
  gCompoundChildShapePairCallback = gCompoundCompoundChildShapePairCallback = &MayTouch;
  _world->bullet.setGravity(ToBullet(Physics::Gravity()));
  // Bullet now refreshes the boxes of active objects only, so code that moves an object by hand
  // must call updateSingleAabb.
  _world->bullet.setForceUpdateAllAabbs(false);
  _world->dispatcher.setNearCallback(&MeetPair);
}
PhysicsSystem::~PhysicsSystem() {
  for (ColliderProxy* proxy : _goneColliders) delete proxy;
  for (BodyProxy* body : _goneBodies) delete body;
}
void PhysicsSystem::OnGameStarted() {
  const std::vector<uint32_t>& meets = Game::Current().Assets().Index().MeetingLayers();
  // Layers beyond the end of the list get all bits set.
  for (size_t i = 0; i < 32; ++i) _meets[i] = i < meets.size() ? meets[i] : ~0u;
}

// What components report.

void PhysicsSystem::Queue(ColliderProxy& proxy) {
  // The flag keeps a proxy in the queue once, however often it is reported before the next Sync.
  if (std::exchange(proxy.isQueued, true)) return;
  _queue.push_back(&proxy);
}
void PhysicsSystem::Queue(BodyProxy& body) {
  if (std::exchange(body.isQueued, true)) return;
  _bodyQueue.push_back(&body);
}
// Reaches colliders at any depth, also those beneath a nested body; Update then finds the nearest
// body for each.
void PhysicsSystem::QueueBelow(SceneObject& object) {
  if (auto place = _places.find(&object); place != _places.end())
    for (ColliderProxy* proxy : place->second.colliders) Queue(*proxy);
  for (SceneObject* child : object.ChildObjects()) QueueBelow(*child);
}

// The proxy is made at the first enabling and kept while the collider is off, so its age stays the
// same.
void PhysicsSystem::SwitchOn(Collider& collider) {
  if (!collider._proxy) {
    collider._proxy = new ColliderProxy{{&collider, &collider.GetObject(), ++_age}};
    _places[&collider.GetObject()].colliders.push_back(collider._proxy);
    collider.GetObject().WatchPose();
  }
  ColliderProxy& proxy = *collider._proxy;
  proxy.isOn = true;
  ++proxy.life;
  Queue(proxy);
}
// The proxy is still in the world after this; Update takes it out at the next Sync.
void PhysicsSystem::SwitchOff(Collider& collider) {
  if (!collider._proxy) return;
  collider._proxy->isOn = false;
  Queue(*collider._proxy);
}
// The queue, the world and the contact book may still hold the proxy, so it outlives its collider.
// SimulatePhysics frees it once the book has followed the next step.
void PhysicsSystem::Forget(Collider& collider) {
  ColliderProxy* proxy = std::exchange(collider._proxy, nullptr);
  if (!proxy) return;
  Place& place = _places[proxy->place];
  std::erase(place.colliders, proxy);
  if (place.colliders.empty() && !place.body) _places.erase(proxy->place);
  proxy->isOn = false;
  proxy->collider = nullptr;
  Queue(*proxy);
  _goneColliders.push_back(proxy);
}
void PhysicsSystem::ShapeChanged(Collider& collider) {
  if (!collider._proxy) return;
  collider._proxy->isShapeOld = true;
  Queue(*collider._proxy);
}

// Unlike a collider, a body gets a new proxy at each enabling. The colliders below are queued
// because they may have belonged to a higher body, or to none, until now.
void PhysicsSystem::SwitchOn(Rigidbody& rigidbody) {
  SceneObject& object = rigidbody.GetObject();
  auto* body = new BodyProxy{&rigidbody, &object};
  rigidbody._proxy = body;
  body->actor.body = body;
  _places[&object].body = body;
  _bodies.push_back(body);
  object.WatchPose();
  Queue(*body);
  QueueBelow(object);
}
void PhysicsSystem::SwitchOff(Rigidbody& rigidbody) {
  BodyProxy* body = std::exchange(rigidbody._proxy, nullptr);
  if (!body) return;
  Place& place = _places[body->place];
  if (place.body == body) place.body = nullptr;
  // The members have to look for another body above, or stand alone. Their Update also takes them
  // off this proxy's list before it is freed.
  for (ColliderProxy* proxy : body->members) Queue(*proxy);
  if (place.colliders.empty() && !place.body) _places.erase(body->place);
  body->rigidbody = nullptr;
  std::erase(_bodies, body);
  Queue(*body);
  _goneBodies.push_back(body);
}
// The colliders are queued too, because a switch between kinematic and dynamic moves them between
// objects of their own and the shared one of the body.
void PhysicsSystem::Changed(Rigidbody& rigidbody) {
  if (!rigidbody._proxy) return;
  rigidbody._proxy->isChanged = true;
  Queue(*rigidbody._proxy);
  for (ColliderProxy* proxy : rigidbody._proxy->members) Queue(*proxy);
}

// Taking over what has changed.

BodyProxy* PhysicsSystem::BodyAbove(const SceneObject& object) const {
  // Starts at the object itself, so its own body comes before one further up. Bodies that are
  // switched off aren't in _places and are passed over.
  for (const SceneObject* above = &object; above; above = above->Parent().Get())
    if (auto place = _places.find(above); place != _places.end() && place->second.body) return place->second.body;
  return nullptr;
}

void PhysicsSystem::Sync() {
  for (SceneObject* object : SceneManager::Current().TakeMoved()) {
    object->LocalToWorld();  // reading it makes the next move known
    auto place = _places.find(object);
    if (place == _places.end()) continue;
    BodyProxy* body = place->second.body;
    // TakePosesOver notes the version that it wrote. If it still holds, nobody else has moved the
    // object, and queueing the body would only set back and wake what the simulation is moving.
    if (body && body->knownPose == object->PoseVersion()) {
      // The simulation itself has moved it; its solid colliders came along.
      for (ColliderProxy* proxy : place->second.colliders)
        if (proxy->actor != &body->actor) Queue(*proxy);
      continue;
    }
    if (body) Queue(*body);
    for (ColliderProxy* proxy : place->second.colliders) Queue(*proxy);
  }
  // Colliders come first: their Update may Disband a body and so put it into _bodyQueue, which the
  // second loop then works off.
  for (size_t i = 0; i < _queue.size(); ++i) Update(*_queue[i]);
  for (ColliderProxy* proxy : _queue) proxy->isQueued = false;
  _queue.clear();
  // The flags are cleared after the loop, so a Disband within Update doesn't queue the same body
  // again.
  for (size_t i = 0; i < _bodyQueue.size(); ++i) Update(*_bodyQueue[i]);
  for (BodyProxy* body : _bodyQueue) body->isQueued = false;
  _bodyQueue.clear();
}

// The object leaves the world and _roused before it is destroyed, since both keep plain pointers
// to it.
void PhysicsSystem::Remove(Actor& actor) {
  if (!actor.object) return;
  if (actor.object->getBroadphaseHandle()) _world->bullet.removeCollisionObject(actor.object.get());
  std::erase(_roused, actor.object.get());
  actor.object.reset();
}

/// Takes a dynamic body out of the simulation; it is put together anew from what colliders it then has.
void PhysicsSystem::Disband(BodyProxy& body) {
  // The velocities are saved so that the rebuilt body flies on; SetMotion hands them back. If the
  // body was already disbanded in this Sync, the saved values stay.
  if (btRigidBody* simulated = body.Simulated(); simulated && body.IsDynamic()) {
    body.rigidbody->_velocity = FromBullet(simulated->getLinearVelocity());
    body.rigidbody->_angularVelocity = FromBullet(simulated->getAngularVelocity());
  }
  Remove(body.actor);
  Queue(body);
}

// An object of its own can simply go, but a part shares one shape with its siblings, so the whole
// body has to be rebuilt.
void PhysicsSystem::Leave(ColliderProxy& proxy) {
  if (!proxy.actor) return;
  if (proxy.actor == &proxy.own) {
    Remove(proxy.own);
  } else {
    std::erase(proxy.actor->colliders, &proxy);
    Disband(*proxy.actor->body);
  }
  proxy.actor = nullptr;
}

// Keeps both directions in line: own.body here and `members` there. `members` holds triggers too,
// while the body's actor.colliders holds just the solid parts.
void PhysicsSystem::Join(ColliderProxy& proxy, BodyProxy* body) {
  if (proxy.own.body == body) return;
  if (proxy.own.body) std::erase(proxy.own.body->members, &proxy);
  if (body) body->members.push_back(&proxy);
  proxy.own.body = body;
}

std::vector<Bounds> PhysicsSystem::TakeSceneryChanges() { return std::exchange(_sceneryChanges, {}); }

// Reads the shape and pose that the proxy has now. Callers therefore call it before a change for
// the old place and after it for the new one.
void PhysicsSystem::NoteScenery(ColliderProxy& proxy) {
  btVector3 min, max;
  proxy.shape.shape->getAabb(proxy.at, min, max);
  _sceneryChanges.push_back(Bounds::MinMax(FromBullet(min), FromBullet(max)));
}

/// What lies still is skipped; this one has moved.
void PhysicsSystem::Rouse(btCollisionObject& object) {
  // An active object was either noted already or is a body that Bullet keeps awake itself, so it
  // isn't noted again.
  if (object.getActivationState() == ACTIVE_TAG) return;
  object.forceActivationState(ACTIVE_TAG);
  _roused.push_back(&object);
}

// Scale is left out because the shapes are built with it.
static btTransform PlaceOf(const SceneObject& object) {
  return btTransform(ToBullet(object.Rotation()), ToBullet(object.Position()));
}

// `at` has two meanings: a world pose for a collider with its own object, and a pose relative to
// the body for a part.
btTransform ColliderProxy::Pose() const { return actor == &own ? at : PlaceOf(*actor->body->place) * at; }

void PhysicsSystem::Update(ColliderProxy& proxy) {
  bool wasScenery = proxy.isScenery;
  if (!proxy.isOn || !proxy.Counts()) {
    // Must come before the changes below, while shape and pose still tell where the scenery was.
    if (wasScenery) NoteScenery(proxy);
    proxy.isScenery = false;
    Leave(proxy);
    Join(proxy, nullptr);
    return;
  }
  Collider& collider = *proxy.collider;
  BodyProxy* body = BodyAbove(*proxy.place);
  // Triggers, and colliders of a kinematic body, get an object of their own even though they
  // belong to the body.
  bool isPart = body && body->IsDynamic() && !collider.IsTrigger();
  Actor* actor = isPart ? &body->actor : &proxy.own;
  Vector3 scale = AxisLengths(*proxy.place);
  btTransform at(ToBullet(proxy.place->Rotation()), ToBullet(proxy.place->TransformPoint(CenterOf(collider))));
  if (isPart) at = PlaceOf(*body->place).inverse() * at;

  // Scales are compared with a tolerance, as rounding would otherwise cause rebuilding: squared
  // 1e-8 means a difference of 0.0001.
  bool isSame = !proxy.isShapeOld && (scale - proxy.scale).LengthSquared() < 1e-8f && proxy.actor == actor &&
                proxy.own.body == body && proxy.own.isTrigger == collider.IsTrigger();
  if (isSame && isPart) {
    // The body carries it along unless it was moved within.
    bool isCarried = at.getOrigin().distance2(proxy.at.getOrigin()) < 1e-6f &&
                     std::abs(at.getRotation().dot(proxy.at.getRotation())) > 0.99999f;
    if (isCarried) return;
    proxy.at = at;
    Disband(*body);
    return;
  }
  if (isSame) return Move(proxy, at);

  if (wasScenery) NoteScenery(proxy);
  // Bullet objects and compounds point to the old shape, so the collider has to leave before the
  // shape is replaced.
  Leave(proxy);
  proxy.shape = MakeShape(collider, scale, body || collider.IsTrigger());
  proxy.scale = scale;
  proxy.isShapeOld = false;
  proxy.at = at;
  Join(proxy, body);
  proxy.own.isTrigger = collider.IsTrigger();
  proxy.isScenery = proxy.shape.shape && !body && !collider.IsTrigger();
  // Without a shape there is no actor, but the proxy has joined its body and is queued again when
  // the body changes.
  if (!proxy.shape.shape) return;
  proxy.shape.shape->setUserPointer(&proxy);
  if (proxy.isScenery) NoteScenery(proxy);
  proxy.actor = actor;
  if (isPart) {
    body->actor.colliders.push_back(&proxy);
    // The new part takes effect when Sync reaches the bodies and puts this one together again.
    Disband(*body);
  } else {
    AddAlone(proxy);
  }
}

/// The same collider has another place.
void PhysicsSystem::Move(ColliderProxy& proxy, const btTransform& at) {
  if (proxy.isScenery) NoteScenery(proxy);
  btCollisionObject& object = *proxy.own.object;
  // Bullet derives the velocity of a kinematic body from the way between this transform and the
  // present one. A move of 0.2 leaves the old value and so pushes others; a jump of 5 sets both
  // alike, which gives no speed.
  if (at.getOrigin().distance2(proxy.at.getOrigin()) > kTeleport * kTeleport) object.setInterpolationWorldTransform(at);
  proxy.at = at;
  object.setWorldTransform(at);
  if (proxy.isScenery) NoteScenery(proxy);
  // A question may come before the next step, so the box is brought up to date at once.
  _world->bullet.updateSingleAabb(&object);
  Rouse(object);
}

/// A collider that no dynamic body takes along: scenery, a trigger, or a part of what only code moves.
void PhysicsSystem::AddAlone(ColliderProxy& proxy) {
  const Collider& collider = *proxy.collider;
  const bool hasBody = proxy.own.body != nullptr;
  // Solid colliders of a kinematic body become rigid bodies, because Bullet works out a velocity
  // for these and lets them push. Scenery and triggers have no velocity and are plain objects.
  if (hasBody && !collider.IsTrigger()) {
    proxy.own.object =
        std::make_unique<btRigidBody>(btRigidBody::btRigidBodyConstructionInfo(0, nullptr, proxy.shape.shape.get()));
    proxy.own.object->setCollisionFlags(btCollisionObject::CF_KINEMATIC_OBJECT);
  } else {
    proxy.own.object = std::make_unique<btCollisionObject>();
    proxy.own.object->setCollisionShape(proxy.shape.shape.get());
    proxy.own.object->setCollisionFlags(btCollisionObject::CF_STATIC_OBJECT |
                                        (collider.IsTrigger() ? btCollisionObject::CF_NO_CONTACT_RESPONSE : 0));
  }
  btCollisionObject& object = *proxy.own.object;
  proxy.own.colliders = {&proxy};
  object.setUserPointer(&proxy.own);
  object.setWorldTransform(proxy.at);
  object.setInterpolationWorldTransform(proxy.at);
  SetSurface(object, collider);
  // Two objects pair up when each one's group is in the other's mask. Scenery has group 1 and mask
  // 2, so it misses other scenery; a trigger without a body counts as scenery here and meets
  // bodied colliders only.
  int group = hasBody ? kBodied : kScenery, mask = hasBody ? kBodied | kScenery : kBodied;
  if (btRigidBody* kinematic = btRigidBody::upcast(&object))
    _world->bullet.addRigidBody(kinematic, group, mask);
  else
    _world->bullet.addCollisionObject(&object, group, mask);
  // A new object starts as active, and Rouse would skip it. Put to sleep first, it lands in
  // _roused and, if it isn't a rigid body, rests again after the step.
  object.forceActivationState(ISLAND_SLEEPING);
  Rouse(object);
}

/// One shape of all solid colliders of a dynamic body, about the centre of mass that lies between them.
static btCollisionShape& PutTogether(BodyProxy& body) {
  const std::vector<ColliderProxy*>& parts = body.actor.colliders;
  body.center = btVector3(0, 0, 0);
  // The centre is the plain mean of the parts' origins, whatever their sizes. Parts at x 0 and 4
  // give 2, and become children at -2 and 2.
  for (ColliderProxy* part : parts) body.center += part->at.getOrigin() / btScalar(parts.size());
  // A single part lies on the centre, so its shape can serve directly; if it is turned, a compound
  // has to carry the rotation.
  if (parts.size() == 1 && parts[0]->at.getRotation().getAngleShortestPath() <= 1e-3f) return *parts[0]->shape.shape;
  body.compound = std::make_unique<btCompoundShape>(false);
  for (ColliderProxy* part : parts)
    body.compound->addChildShape(btTransform(btQuaternion::getIdentity(), -body.center) * part->at,
                                 part->shape.shape.get());
  // MayTouch reads a proxy from whatever shape it is given, so the compound names its first part.
  body.compound->setUserPointer(parts[0]);
  return *body.compound;
}

void PhysicsSystem::Update(BodyProxy& body) {
  if (!body.IsDynamic()) {
    Remove(body.actor);
    return;
  }
  btTransform place = PlaceOf(*body.place);
  // Notes the pose as taken over, so that Sync doesn't queue the body for it again.
  body.knownPose = body.place->PoseVersion();
  std::vector<ColliderProxy*>& parts = body.actor.colliders;
  if (parts.empty()) return;  // see TakePosesOver
  // Code has moved the body but changed nothing else: the object is put there and woken, and keeps
  // its velocity.
  if (body.actor.object && !body.isChanged) {
    // Bullet places a body by its centre of mass, the scene by the object's origin; `center` leads
    // from one to the other.
    btTransform at(place.getRotation(), place * body.center);
    body.Simulated()->setWorldTransform(at);
    body.Simulated()->setInterpolationWorldTransform(at);
    body.Simulated()->activate(true);
    _world->bullet.updateSingleAabb(body.Simulated());
    return;
  }

  if (body.actor.object) Disband(body);
  body.isChanged = false;
  btCollisionShape& shape = PutTogether(body);
  // Bullet takes mass 0 for a static body, hence the lower limit.
  const float mass = std::max(body.rigidbody->_mass, 1e-3f);
  btVector3 inertia(1, 1, 1);
  shape.calculateLocalInertia(mass, inertia);
  body.actor.object =
      std::make_unique<btRigidBody>(btRigidBody::btRigidBodyConstructionInfo(mass, nullptr, &shape, inertia));
  btRigidBody& object = *body.Simulated();
  object.setUserPointer(&body.actor);
  // One object has one surface, so the first collider's material holds for all parts.
  SetSurface(object, *parts[0]->collider);
  SetMotion(object, *body.rigidbody);
  btTransform at(place.getRotation(), place * body.center);
  object.setWorldTransform(at);
  object.setInterpolationWorldTransform(at);
  _world->bullet.addRigidBody(&object, kBodied, kBodied | kScenery);
}

void PhysicsSystem::SetMotion(btRigidBody& object, const Rigidbody& rigidbody) {
  auto freedom = [](const Vector3Int& frozen) {
    return btVector3(frozen.x ? 0 : 1, frozen.y ? 0 : 1, frozen.z ? 0 : 1);
  };
  object.setLinearFactor(freedom(rigidbody._freezePosition));
  object.setAngularFactor(freedom(rigidbody._freezeRotation));
  // Bullet's damping is the share of velocity lost in a second. Drag 1 gives 0.632, so 0.368 is
  // left after a second, the same decay that TakePosesOver applies to bodies without colliders.
  object.setDamping(1 - std::exp(-rigidbody._drag), 1 - std::exp(-rigidbody._angularDrag));
  object.setSleepingThresholds(0.01f, 0.02f);
  // Has to be set before addRigidBody, which otherwise gives the body the world's gravity.
  if (!rigidbody._useGravity) object.setFlags(object.getFlags() | BT_DISABLE_WORLD_GRAVITY);
  // Fast ones are swept, so that they don't fly through walls.
  btVector3 min, max;
  object.getCollisionShape()->getAabb(btTransform::getIdentity(), min, max);
  // Half the thinnest side: a box of 1 x 1 x 0.2 is swept once it moves more than 0.1 in a step,
  // with a sphere of radius 0.08 that fits inside it.
  float thinnest = std::min({max.x() - min.x(), max.y() - min.y(), max.z() - min.z()}) / 2;
  object.setCcdMotionThreshold(thinnest);
  object.setCcdSweptSphereRadius(thinnest * 0.8f);
  object.setLinearVelocity(ToBullet(rigidbody._velocity));
  object.setAngularVelocity(ToBullet(rigidbody._angularVelocity));
}

// Who meets whom.

bool PhysicsSystem::Meet(const ColliderProxy& a, const ColliderProxy& b) const {
  // The test for a body matters: two colliders without one both have null there and aren't of the
  // same body.
  if (!a.Counts() || !b.Counts() || (a.own.body && a.own.body == b.own.body)) return false;
  if (!LayersMeet(a.place->Layer(), b.place->Layer())) return false;
  return _ignored.empty() || !Ignores(*a.collider, *b.collider);
}

void PhysicsSystem::Ignore(Collider& a, Collider& b, bool ignore) {
  // Removing the pair first keeps it from being listed twice, and pairs with a destroyed collider
  // go along the way.
  std::erase_if(_ignored, [&](const ColliderPair& pair) { return !pair.one || !pair.other || pair.Is(a, b); });
  if (ignore) _ignored.push_back({&a, &b});
  for (ColliderProxy* proxy : {a._proxy, b._proxy}) {
    if (!proxy || !proxy->actor || !proxy->actor->object || !proxy->actor->object->getBroadphaseHandle()) continue;
    // Contacts that the simulation remembers go, and both are looked at again.
    _world->broadphase.getOverlappingPairCache()->cleanProxyFromPairs(proxy->actor->object->getBroadphaseHandle(),
                                                                      &_world->dispatcher);
    if (proxy->actor == &proxy->own)
      Rouse(*proxy->actor->object);
    else
      proxy->actor->object->activate(true);
  }
}
bool PhysicsSystem::Ignores(const Collider& a, const Collider& b) const {
  return std::any_of(_ignored.begin(), _ignored.end(), [&](const ColliderPair& pair) { return pair.Is(a, b); });
}

/// Called by Bullet for each pair whose boxes overlap.
void PhysicsSystem::MeetPair(btBroadphasePair& pair, btCollisionDispatcher& dispatcher, const btDispatcherInfo& info) {
  auto* objectA = static_cast<btCollisionObject*>(pair.m_pProxy0->m_clientObject);
  auto* objectB = static_cast<btCollisionObject*>(pair.m_pProxy1->m_clientObject);
  Actor &a = ActorOf(objectA), &b = ActorOf(objectB);
  bool areStill = !objectA->isActive() && !objectB->isActive();
  PhysicsSystem& self = Current();

  if (a.isTrigger || b.isTrigger) {
    constexpr int kUnknown = -1;
    // The pair itself remembers the last answer as 0 or 1, or -1 if there is none. While both
    // objects lie still, it is used again without measuring.
    int& wasTouching = pair.m_internalTmpValue;
    for (ColliderProxy* one : a.colliders) {
      for (ColliderProxy* other : b.colliders) {
        if (!self.Meet(*one, *other)) {
          wasTouching = kUnknown;  // their layers may meet later
          continue;
        }
        // There is one slot for the whole pair, so it can be trusted only if both sides have a
        // single collider.
        bool isKnown = areStill && wasTouching != kUnknown && a.colliders.size() == 1 && b.colliders.size() == 1;
        bool touches;
        if (isKnown) {
          touches = wasTouching;
        } else {
          touches = OverlapAny(*one->shape.shape, one->Pose(), *other->shape.shape, other->Pose());
        }
        wasTouching = touches;
        // Added in every step while the touch lasts, even from memory, because the list starts
        // empty each time.
        if (touches) self._triggerTouches.emplace_back(*one, *other, true);
      }
    }
    return;
  }

  bool isFree = !objectA->isStaticOrKinematicObject() || !objectB->isStaticOrKinematicObject();
  // With several colliders on a side the pair can't be refused as a whole; MayTouch then decides
  // child by child. Cleaning a refused pair also drops its old contacts, which CollectContacts
  // would still find.
  if (!isFree || (a.colliders.size() == 1 && b.colliders.size() == 1 && !self.Meet(*a.colliders[0], *b.colliders[0]))) {
    if (pair.m_algorithm) self._world->broadphase.getOverlappingPairCache()->cleanOverlappingPair(pair, &dispatcher);
    return;
  }
  // The algorithm and its contacts stay, so a touch between sleeping bodies goes on.
  if (areStill) return;
  btCollisionObjectWrapper wrapA(nullptr, objectA->getCollisionShape(), objectA, objectA->getWorldTransform(), -1, -1);
  btCollisionObjectWrapper wrapB(nullptr, objectB->getCollisionShape(), objectB, objectB->getWorldTransform(), -1, -1);
  if (!pair.m_algorithm)
    pair.m_algorithm = dispatcher.findAlgorithm(&wrapA, &wrapB, nullptr, BT_CONTACT_POINT_ALGORITHMS);
  if (!pair.m_algorithm) return;
  btManifoldResult result(&wrapA, &wrapB);
  pair.m_algorithm->processCollision(&wrapA, &wrapB, info, &result);
}

// A step.

void PhysicsSystem::TakePosesOver() {
  for (BodyProxy* body : _bodies) {
    if (!body->IsDynamic()) continue;
    SceneObject& object = *body->place;
    Rigidbody& rigidbody = *body->rigidbody;
    if (!body->actor.object) {
      // Without a solid collider there is nothing to simulate but its flight.
      if (rigidbody._useGravity) rigidbody._velocity += Physics::Gravity() * Time::kPhysicsStep;
      rigidbody._velocity = rigidbody._velocity * std::exp(-rigidbody._drag * Time::kPhysicsStep);
      if (rigidbody._velocity.LengthSquared() > 0)
        object.SetPosition(object.Position() + rigidbody._velocity * Time::kPhysicsStep);
    } else {
      btRigidBody& simulated = *body->Simulated();
      // A sleeping body keeps its pose, and its object isn't touched.
      if (!simulated.isActive()) continue;
      const btTransform& at = simulated.getWorldTransform();
      Quaternion rotation = FromBullet(at.getRotation());
      // From the centre of mass back to the object's origin: with center (0, 1, 0), no rotation
      // and the body at height 5, the object stands at 4.
      object.SetPosition(FromBullet(at * -body->center));
      if (!(rigidbody._freezeRotation == Vector3Int::One())) object.SetRotation(rotation);
    }
    object.LocalToWorld();
    // Must follow the writes above; by this version Sync knows the move as the simulation's own.
    body->knownPose = object.PoseVersion();
  }
}

void PhysicsSystem::CollectContacts(std::vector<Touch<ColliderProxy>>& touches) {
  for (int i = 0; i < _world->dispatcher.getNumManifolds(); ++i) {
    const btPersistentManifold& manifold = *_world->dispatcher.getManifoldByIndexInternal(i);
    // A manifold can outlast its contacts while the boxes are still near each other; an empty one
    // is no touch.
    if (manifold.getNumContacts() == 0) continue;
    // All points of a manifold belong to the same two colliders.
    const btManifoldPoint& point = manifold.getContactPoint(0);
    auto part = [](const btCollisionObject* object, int index) -> ColliderProxy& {
      const std::vector<ColliderProxy*>& parts = ActorOf(object).colliders;
      // The index is that of the child in the compound, and PutTogether adds children in the order
      // of `colliders`. Shapes without children may give -1, which max turns into 0.
      return *parts[parts.size() == 1 ? 0 : size_t(std::max(index, 0))];
    };
    // The manifold's index goes along as `detail`, by which PointsOf finds it again.
    touches.emplace_back(part(manifold.getBody0(), point.m_index0), part(manifold.getBody1(), point.m_index1), false,
                         i);
  }
}

/// Normals point to the older one.
List<ContactPoint> PhysicsSystem::PointsOf(const Touch<ColliderProxy>& touch) const {
  const btPersistentManifold& manifold = *_world->dispatcher.getManifoldByIndexInternal(touch.detail);
  // Bullet's normal points from its second body to its first, and touch.a may be either. The sign
  // makes it point to touch.a in both cases.
  float side = &ActorOf(manifold.getBody0()) == touch.a->actor ? 1 : -1;
  List<ContactPoint> points;
  for (int i = 0; i < manifold.getNumContacts(); ++i) {
    const btManifoldPoint& point = manifold.getContactPoint(i);
    points.Add(
        {FromBullet(point.getPositionWorldOnB()), FromBullet(point.m_normalWorldOnB) * side, point.getDistance()});
  }
  return points;
}

void PhysicsSystem::SimulatePhysics() {
  Sync();
  _triggerTouches.clear();
  // With 0 substeps Bullet makes one step of just this length and carries no time over to the
  // next.
  _world->bullet.stepSimulation(Time::kPhysicsStep, 0);
  // Objects that aren't rigid bodies were active for this one step; asleep again, they let
  // MeetPair skip what doesn't move.
  for (btCollisionObject* object : _roused)
    if (!btRigidBody::upcast(object)) object->forceActivationState(ISLAND_SLEEPING);
  _roused.clear();
  TakePosesOver();

  std::vector<Touch<ColliderProxy>> touches = std::exchange(_triggerTouches, {});
  CollectContacts(touches);
  auto news = _book.Follow(std::move(touches));
  // Nothing names these any more.
  for (ColliderProxy* proxy : std::exchange(_goneColliders, {})) delete proxy;
  for (BodyProxy* body : std::exchange(_goneBodies, {})) delete body;

  // Whoever is told may change the simulation, so all points are read first.
  std::vector<List<ContactPoint>> points(news.size());
  // Only a touch that has begun surely has a manifold to read; one that has ended is told with an
  // empty list.
  for (size_t i = 0; i < news.size(); ++i)
    if (!news[i].touch.isTrigger && news[i].notice == Notice::Entered) points[i] = PointsOf(news[i].touch);
  for (size_t i = 0; i < news.size(); ++i) Tell(news[i].touch, news[i].notice, points[i]);
}

void PhysicsSystem::Tell(const Touch<ColliderProxy>& touch, Notice notice, const List<ContactPoint>& points) {
  if (!touch.Holds()) return;
  for (bool isFirst : {true, false}) {
    const ColliderProxy &own = isFirst ? *touch.a : *touch.b, &other = isFirst ? *touch.b : *touch.a;
    // Asked again for the second side, because a hook of the first may have destroyed either
    // collider.
    if (!touch.AreBothThere()) return;
    Collision collision{own.collider, other.collider, points};
    // The points were read with normals towards touch.a. Turned round for the second side, they
    // point to the one being told in both cases.
    if (!isFirst)
      for (ContactPoint& point : collision.contacts) point.normal = -point.normal;
    TellSide(touch, own.place, own.own.body ? own.own.body->place : nullptr, notice, [&](Component& component) {
      if (touch.isTrigger)
        TellTrigger(component, *other.collider, notice);
      else if (notice == Notice::Entered)
        ComponentHooks::CollisionBegan(component, collision);
      else
        ComponentHooks::CollisionEnded(component, collision);
    });
  }
}

// Questions.

namespace {

// Filters what the broadphase finds, collider by collider, so one body can add several. Just boxes
// have been compared so far; the results are candidates that still need an exact test.
struct Finder {
  std::vector<ColliderProxy*>& found;
  LayerMask layers;
  bool withTriggers;
  bool Take(const btBroadphaseProxy* proxy) {
    for (ColliderProxy* collider : ActorOf(static_cast<btCollisionObject*>(proxy->m_clientObject)).colliders)
      if (collider->Counts() && layers.Contains(collider->place->Layer()) &&
          (withTriggers || !collider->collider->IsTrigger()))
        found.push_back(collider);
    return true;
  }
};
struct BoxFinder : Finder, btBroadphaseAabbCallback {
  explicit BoxFinder(Finder finder) : Finder(finder) {}
  bool process(const btBroadphaseProxy* proxy) override { return Take(proxy); }
};
struct WayFinder : Finder, btBroadphaseRayCallback {
  explicit WayFinder(Finder finder) : Finder(finder) {}
  bool process(const btBroadphaseProxy* proxy) override { return Take(proxy); }
};
// The broadphase finds objects in the order of its tree, which says nothing of age; sorting gives
// the same scene the same order.
void SortByAge(std::vector<ColliderProxy*>& proxies) {
  std::sort(proxies.begin(), proxies.end(), [](ColliderProxy* a, ColliderProxy* b) { return a->age < b->age; });
}

}  // namespace

std::vector<ColliderProxy*> PhysicsSystem::Near(const btVector3& min, const btVector3& max, LayerMask layers,
                                                bool withTriggers) {
  // May change the world, so it has to come before the broadphase is searched.
  Sync();
  std::vector<ColliderProxy*> found;
  constexpr size_t kUsual = 16;
  found.reserve(kUsual);
  BoxFinder finder({found, layers, withTriggers});
  _world->broadphase.aabbTest(min, max, finder);
  SortByAge(found);
  return found;
}

std::vector<ColliderProxy*> PhysicsSystem::Along(const btConvexShape& shape, const btTransform& at,
                                                 const btVector3& direction, float length, LayerMask layers,
                                                 bool withTriggers) {
  Sync();
  std::vector<ColliderProxy*> found;
  WayFinder finder({found, layers, withTriggers});
  for (int i = 0; i < 3; ++i) {
    // The box test multiplies by the inverse direction. For (0, 0, -1) it is (large, large, -1),
    // with a sign of 1 for z alone; the large number avoids a division by zero.
    finder.m_rayDirectionInverse[i] = direction[i] == 0 ? btScalar(BT_LARGE_FLOAT) : 1 / direction[i];
    finder.m_signs[i] = finder.m_rayDirectionInverse[i] < 0;
  }
  finder.m_lambda_max = length;
  btVector3 min, max;
  // The shape's box is taken as turned but at the origin. rayTest widens the boxes it meets by it,
  // so that a thin ray finds all that the whole shape could reach.
  shape.getAabb(btTransform(at.getBasis()), min, max);
  btVector3 from = at.getOrigin();
  _world->broadphase.rayTest(from, from + direction * length, finder, min, max);
  SortByAge(found);
  return found;
}

}  // namespace engine
