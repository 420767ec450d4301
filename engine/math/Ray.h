#pragma once
#include "engine/math/Vector.h"

namespace engine {

/// A half line. `direction` has unit length.
struct Ray {
  Vector3 origin, direction = Vector3::Forward();

  constexpr Vector3 At(float distance) const { return origin + direction * distance; }
};

}  // namespace engine
