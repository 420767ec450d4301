/*
 * Builds changed copies of vectors and colours. Arguments come in by value, so the caller's own
 * stays as it was and the result has to be used.
 */
#pragma once
#include "engine/math/Color.h"
#include "game/core/Core.h"

namespace gearlock {

/// Copies of a vector with one part changed.
class VectorExtensions {
 public:
  static Vector2 SetX(Vector2 v, float value) { return {value, v.y}; }
  static Vector2 SetY(Vector2 v, float value) { return {v.x, value}; }
  static Vector3 SetX(Vector3 v, float value) { return {value, v.y, v.z}; }
  static Vector3 SetY(Vector3 v, float value) { return {v.x, value, v.z}; }
  static Vector3 SetZ(Vector3 v, float value) { return {v.x, v.y, value}; }
  // The type of v picks the SetX overload and so the result type: {1, 2, 3} plus 4 gives the
  // Vector3 {5, 2, 3}.
  static auto AddX(auto v, float value) { return SetX(v, v.x + value); }
  static auto AddY(auto v, float value) { return SetY(v, v.y + value); }
  static Vector3 AddZ(Vector3 v, float value) { return SetZ(v, v.z + value); }
};

class ColorExtensions {
 public:
  static Color SetA(Color color, float a) { return color.WithAlpha(a); }
};

}  // namespace gearlock
