// The simulation behind colliders, bodies and queries. Only sources of the engine include it.
#pragma once
#include <unordered_map>
#include <vector>

#include "engine/object/LayerMask.h"
#include "engine/physics/Contacts.h"
#include "engine/physics/Rigidbody.h"
#include "engine/physics/Shapes.h"
#include "engine/scene/System.h"

namespace engine {

/// What the simulation knows of one or several colliders: a dynamic body takes its solid ones along as one.
struct Actor {
  std::unique_ptr<btCollisionObject> object;
  std::vector<ColliderProxy*> colliders;
  BodyProxy* body = nullptr;
  bool isTrigger = false;
};

struct ColliderProxy : ContactSide<Collider> {
  bool isQueued = false;
  bool isShapeOld = true;
  bool isScenery = false;

  Vector3 scale;
  OwnedShape shape;
  btTransform at;  // the shape in the world, or, as a part of a dynamic body, in the body's object
  Actor own;
  Actor* actor = nullptr;  // the own one or its body's, null while it is off

  btTransform Pose() const;
};

struct BodyProxy {
  Rigidbody* rigidbody;  // null when it is gone
  SceneObject* place;
  bool isQueued = false;
  bool isChanged = false;                 // in more than its pose
  uint32_t knownPose = 0;                 // the object's pose version that the simulation has
  btVector3 center = btVector3(0, 0, 0);  // of mass, turned with the object
  std::unique_ptr<btCompoundShape> compound;
  Actor actor;                          // of a dynamic body with solid colliders
  std::vector<ColliderProxy*> members;  // all its colliders

  bool IsDynamic() const { return rigidbody && !rigidbody->IsKinematic(); }
  btRigidBody* Simulated() const { return static_cast<btRigidBody*>(actor.object.get()); }
};

class PhysicsSystem : public System {
  ENGINE_SYSTEM(PhysicsSystem)

 public:
  PhysicsSystem();
  ~PhysicsSystem() override;
  static PhysicsSystem& Current();

  void OnGameStarted() override;
  void OnGameEnding() override { Sync(); }
  void SimulatePhysics() override;

  // What components report.
  void SwitchOn(Collider& collider);
  void SwitchOff(Collider& collider);
  void Forget(Collider& collider);
  void ShapeChanged(Collider& collider);
  void SwitchOn(Rigidbody& body);
  void SwitchOff(Rigidbody& body);
  void Changed(Rigidbody& body);  // mass, flags, drag

  /// Brings the simulation up to what the objects are now.
  void Sync();

  /// Colliders that count, near a box or along a way, oldest first.
  std::vector<ColliderProxy*> Near(const btVector3& min, const btVector3& max, LayerMask layers, bool withTriggers);
  std::vector<ColliderProxy*> Along(const btConvexShape& shape, const btTransform& at, const btVector3& direction,
                                    float length, LayerMask layers, bool withTriggers);
  /// Whether the two may touch or report each other at all.
  bool Meet(const ColliderProxy& a, const ColliderProxy& b) const;
  void Ignore(Collider& a, Collider& b, bool ignore);
  bool Ignores(const Collider& a, const Collider& b) const;
  bool LayersMeet(int a, int b) const { return _meets[a & 31] >> (b & 31) & 1; }

  /// Where solid colliders without a body have come, gone or moved since the last call; for the navigation mesh.
  std::vector<Bounds> TakeSceneryChanges();

 private:
  struct World;
  static void MeetPair(btBroadphasePair& pair, btCollisionDispatcher& dispatcher, const btDispatcherInfo& info);
  void Queue(ColliderProxy& proxy);
  void Queue(BodyProxy& body);
  void QueueBelow(SceneObject& object);
  BodyProxy* BodyAbove(const SceneObject& object) const;
  void Update(ColliderProxy& proxy);
  void Move(ColliderProxy& proxy, const btTransform& at);
  void AddAlone(ColliderProxy& proxy);
  void Update(BodyProxy& body);
  static void SetMotion(btRigidBody& object, const Rigidbody& rigidbody);
  void Leave(ColliderProxy& proxy);
  void Remove(Actor& actor);
  void Disband(BodyProxy& body);
  void Join(ColliderProxy& proxy, BodyProxy* body);
  void Rouse(btCollisionObject& object);
  void NoteScenery(ColliderProxy& proxy);
  void TakePosesOver();
  void CollectContacts(std::vector<Touch<ColliderProxy>>& touches);
  List<ContactPoint> PointsOf(const Touch<ColliderProxy>& touch) const;
  void Tell(const Touch<ColliderProxy>& touch, Notice notice, const List<ContactPoint>& points);

  struct ColliderPair {
    Ref<Collider> one, other;
    bool Is(const Collider& a, const Collider& b) const {
      return (one.Get() == &a && other.Get() == &b) || (one.Get() == &b && other.Get() == &a);
    }
  };
  struct Place {
    std::vector<ColliderProxy*> colliders;
    BodyProxy* body = nullptr;
  };

  std::unique_ptr<World> _world;
  std::unordered_map<const SceneObject*, Place> _places;
  std::vector<ColliderProxy*> _queue;
  std::vector<BodyProxy*> _bodyQueue;
  std::vector<BodyProxy*> _bodies;
  std::vector<ColliderProxy*> _goneColliders;
  std::vector<BodyProxy*> _goneBodies;
  std::vector<btCollisionObject*> _roused;
  std::vector<Touch<ColliderProxy>> _triggerTouches;
  ContactBook<ColliderProxy> _book;
  std::vector<ColliderPair> _ignored;
  std::vector<Bounds> _sceneryChanges;
  uint32_t _meets[32];  // layers by layer
  int _age = 0;
};

}  // namespace engine
