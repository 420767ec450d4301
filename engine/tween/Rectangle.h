#pragma once
#include "engine/math/Vector.h"

namespace engine {

/// The rectangle of an object on a screen. It belongs to the object's transform, so tweens of the rectangle and of the
/// object are stopped together.
class IRectangle {
 public:
  virtual ~IRectangle() = default;
  virtual Vector2 GetAnchoredPosition() const = 0;
  virtual void SetAnchoredPosition(const Vector2& position) = 0;
  /// Beyond what the anchors span.
  virtual Vector2 GetSizeDelta() const = 0;
  virtual void SetSizeDelta(const Vector2& size) = 0;
};

}  // namespace engine
