// The simulation behind 2D colliders. Only sources of this folder include it.
#pragma once
#include <memory>
#include <vector>

#include "engine/physics/Contacts.h"
#include "engine/physics/Physics2D.h"
#include "engine/scene/System.h"

namespace engine {

struct ColliderProxy2D : ContactSide<Collider2D> {};

/// Few things move here, so each step looks at every pair. Box2D measures when they meet.
class Physics2DSystem : public System {
  ENGINE_SYSTEM(Physics2DSystem)

 public:
  ~Physics2DSystem() override;
  static Physics2DSystem& Current();
  void SimulatePhysics() override;

  void SwitchOn(Collider2D& collider);
  void Forget(Collider2D& collider);
  std::vector<Rigidbody2D*> bodies;
  const std::vector<ColliderProxy2D*>& Colliders() const { return _colliders; }

 private:
  std::vector<ColliderProxy2D*> _colliders, _gone;  // oldest first
  ContactBook<ColliderProxy2D> _book;
  int _age = 0;
};

}  // namespace engine
