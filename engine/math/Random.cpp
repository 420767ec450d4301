/*
 * Draws numbers, points and identifiers from two 64-bit counters that are scrambled on each step.
 * Seed sets both, one for the draws and one for NewId, so the same calls in the same order repeat
 * the same results. The shapes build on Range, which builds on Unit.
 */
#include "engine/math/Random.h"

#include <random>

namespace engine {

namespace {

uint64_t Next(uint64_t& state) {  // SplitMix64
  uint64_t z = state += 0x9E3779B97F4A7C15;
  z = (z ^ z >> 30) * 0xBF58476D1CE4E5B9;
  z = (z ^ z >> 27) * 0x94D049BB133111EB;
  return z ^ z >> 31;
}

}  // namespace

Random::Random() {
  std::random_device device;
  Seed(uint64_t{device()} << 32 | device());
}

void Random::Seed(uint64_t seed) {
  _state = seed;
  // Next advances only the local `seed`, so `_state` keeps the value given while the identifiers
  // start elsewhere.
  _idState = Next(seed);
}

int Random::Range(int low, int high) {
  // 64 bits hold the widest distance between two ints. A negative span counts down from `low`:
  // Range(5, 2) gives 5, 4 or 3.
  const int64_t span = int64_t{high} - low;
  const uint64_t size = static_cast<uint64_t>(span < 0 ? -span : span);
  // Scales 32 random bits to 0..size-1 without a division: 0x80000000 with size 10 gives 5.
  const int64_t step = static_cast<int64_t>((Next(_state) >> 32) * size >> 32);
  return static_cast<int>(low + (span < 0 ? -step : step));
}

float Random::Range(float low, float high) {
  return static_cast<float>(low + (static_cast<double>(high) - low) * Unit());
}

// Keeps the top 24 bits, which a float holds exactly; dividing by 2^24 - 1 lets 1 come up.
float Random::Unit() { return static_cast<float>(Next(_state) >> 40) / 16777215.0f; }

// Points are drawn in the square or cube until one lies inside: trigonometry differs between devices.

Vector2 Random::InUnitDisc() {
  while (true) {
    const float x = Range(-1.0f, 1.0f), y = Range(-1.0f, 1.0f);
    if (const Vector2 point(x, y); point.LengthSquared() <= 1) return point;
  }
}

Vector3 Random::InUnitSphere() {
  while (true) {
    const float x = Range(-1.0f, 1.0f), y = Range(-1.0f, 1.0f), z = Range(-1.0f, 1.0f);
    if (const Vector3 point(x, y, z); point.LengthSquared() <= 1) return point;
  }
}

Vector3 Random::OnUnitSphere() {
  while (true) {
    const Vector3 point = InUnitSphere();
    // Points within 0.1 of the centre are drawn again, as their direction is coarse.
    if (point.LengthSquared() > 0.01f) return point.Normalized();
  }
}

std::string Random::NewId() {
  std::string id;
  uint64_t bits = 0;
  for (int digit = 0; digit < 32; ++digit) {
    // One draw supplies 16 digits, lowest four bits first.
    if (digit % 16 == 0) bits = Next(_idState);
    if (digit == 8 || digit == 12 || digit == 16 || digit == 20) id += '-';
    unsigned value = bits & 15;
    if (digit == 12) value = 4;                // a random identifier
    if (digit == 16) value = 8 | (value & 3);  // of the usual layout
    id += "0123456789abcdef"[value];
    bits >>= 4;
  }
  return id;
}

}  // namespace engine
