#pragma once
#include "engine/math/Vector.h"

namespace gearlock {

/// A body that weapons and scripted commands can turn and move. Directions lie on the floor: y is the world's z.
class IMotionHandler {
 public:
  virtual ~IMotionHandler() = default;
  virtual engine::Vector2 GetDirection() = 0;
  virtual void SetDirection(engine::Vector2 direction) = 0;
  virtual void SetVelocity(engine::Vector3 velocity) = 0;
};

}  // namespace gearlock
