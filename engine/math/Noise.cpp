/*
 * Computes gradient noise on a grid of whole numbers. A hash gives each corner one of eight
 * directions, and PerlinNoise blends what the four corners around a point contribute. There is no
 * table, seed or state, so a point keeps its value between calls.
 */
#include "engine/math/Noise.h"

#include "engine/math/Scalar.h"

namespace engine {

namespace {

/// How much the slope of a grid corner adds at a distance from it.
float Slope(int cornerX, int cornerY, float dx, float dy) {
  // Unsigned arithmetic lets negative corners and large products wrap in a defined way.
  uint32_t hash = static_cast<uint32_t>(cornerX) * 0x9E3779B1u ^ static_cast<uint32_t>(cornerY) * 0x85EBCA77u;
  hash = (hash ^ hash >> 15) * 0x2C1B3C6Du;
  hash = (hash ^ hash >> 12) * 0x297A2D39u;
  constexpr float Diagonal = 0.70710678f;
  static constexpr float Directions[8][2] = {{1, 0},  {Diagonal, Diagonal},   {0, 1},  {-Diagonal, Diagonal},
                                             {-1, 0}, {-Diagonal, -Diagonal}, {0, -1}, {Diagonal, -Diagonal}};
  // The top three bits give an index of 0..7.
  const float* direction = Directions[hash >> 29];
  return direction[0] * dx + direction[1] * dy;
}

// Slope and curvature are 0 at both ends, so neighbouring cells join without a visible edge.
float Smooth(float t) { return t * t * t * (t * (t * 6 - 15) + 10); }

}  // namespace

float PerlinNoise(float x, float y) {
  // The bound leaves room for left + 1 in an int.
  const int left = Clamp(FloorToInt(x), -1'000'000'000, 1'000'000'000);
  const int below = Clamp(FloorToInt(y), -1'000'000'000, 1'000'000'000);
  const float dx = Clamp01(x - static_cast<float>(left)), dy = Clamp01(y - static_cast<float>(below));
  const float low = LerpUnclamped(Slope(left, below, dx, dy), Slope(left + 1, below, dx - 1, dy), Smooth(dx));
  const float high =
      LerpUnclamped(Slope(left, below + 1, dx, dy - 1), Slope(left + 1, below + 1, dx - 1, dy - 1), Smooth(dx));
  // The blend reaches about 0.707 either way, and the factor brings that to 0.5 around the middle.
  return 0.5f + LerpUnclamped(low, high, Smooth(dy)) * 0.70710678f;
}

}  // namespace engine
