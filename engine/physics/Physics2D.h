#pragma once
#include "engine/object/LayerMask.h"
#include "engine/physics/Collider2D.h"
#include "engine/physics/Rigidbody2D.h"

namespace engine {

struct CastHit2D {
  Ref<Collider2D> collider;
  Vector2 point;
  Vector2 normal;
  float distance = 0;
};

/// Questions to the 2D physics of the current game.
class Physics2D {
 public:
  /// All colliders along a ray by distance, then age, triggers included; not those in which it starts.
  static List<CastHit2D> RayCastAll(const Vector2& origin, const Vector2& direction, float length = 1e5f,
                                    LayerMask layers = LayerMask::All());
};

}  // namespace engine
