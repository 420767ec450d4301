#pragma once
#include "engine/math/Color.h"

namespace engine {

/// Whatever shows one colour of its own: sprites, images, labels. Tweens and recolouring reach them all alike.
class IColored {
 public:
  virtual ~IColored() = default;
  virtual Color GetColor() const = 0;
  virtual void SetColor(const Color& color) = 0;

  float GetAlpha() const { return GetColor().a; }
  void SetAlpha(float alpha) { SetColor(GetColor().WithAlpha(alpha)); }
};

}  // namespace engine
