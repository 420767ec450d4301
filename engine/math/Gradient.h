#pragma once
#include <vector>

#include "engine/math/Color.h"

namespace engine {

/// A colour over 0..1. Colour and alpha have keys of their own, ordered by time and joined linearly.
struct Gradient {
  struct ColorKey {
    float time = 0;
    Color color;  // its alpha doesn't count
  };
  struct AlphaKey {
    float time = 0;
    float alpha = 1;
  };

  std::vector<ColorKey> colorKeys;
  std::vector<AlphaKey> alphaKeys;

  /// White where keys are missing.
  Color Evaluate(float time) const;
};

}  // namespace engine
