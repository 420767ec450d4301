/*
 * Supplies the number helpers on which the vector and quaternion code rests: rounding, conversion
 * to int, clamping, blending and angles in degrees. The conversions pass through ToInt, so they
 * share its limits, and the angle functions build on Repeat.
 */
#pragma once
#include <cmath>
#include <cstdint>
#include <limits>
#include <type_traits>

namespace engine {

inline constexpr float Pi = 3.14159274f;
inline constexpr float DegreesToRadians = Pi / 180;
inline constexpr float RadiansToDegrees = 180 / Pi;

/// Halves go to the even neighbour; independent of the processor's rounding mode.
inline double RoundHalfEven(double value) {
  const double below = std::floor(value);
  const double rest = value - below;
  if (rest < 0.5) return below;
  if (rest > 0.5) return below + 1;
  // 2.5 gives 2 and 3.5 gives 4; -2.5 has -3 below it, which is odd, so it gives -2.
  return std::fmod(below, 2) == 0 ? below : below + 1;
}
inline float RoundHalfEven(float value) { return static_cast<float>(RoundHalfEven(static_cast<double>(value))); }

/// Cuts the fraction off. Not-a-number gives 0, values out of range the nearest limit.
constexpr int ToInt(double value) {
  // Converting not-a-number or an out-of-range value to int is undefined, so these cases must be
  // caught before the cast.
  if (value != value) return 0;
  if (value >= 2147483647.0) return std::numeric_limits<int>::max();
  if (value <= -2147483648.0) return std::numeric_limits<int>::min();
  return static_cast<int>(value);
}
inline int FloorToInt(double value) { return ToInt(std::floor(value)); }
inline int CeilToInt(double value) { return ToInt(std::ceil(value)); }
inline int RoundToInt(double value) { return ToInt(RoundHalfEven(value)); }

/// The limits may be given in either order.
template <typename T>
constexpr T Clamp(T value, std::type_identity_t<T> low, std::type_identity_t<T> high) {
  if (high < low) {
    const T swapped = low;
    low = high;
    high = swapped;
  }
  return value < low ? low : high < value ? high : value;
}
constexpr float Clamp01(float value) { return value < 0 ? 0 : value > 1 ? 1 : value; }

constexpr float LerpUnclamped(float from, float to, float share) { return from + (to - from) * share; }
constexpr float Lerp(float from, float to, float share) { return LerpUnclamped(from, to, Clamp01(share)); }
constexpr float InverseLerp(float from, float to, float value) {
  // Equal ends would divide by zero.
  return from == to ? 0 : Clamp01((value - from) / (to - from));
}

// Zero counts as positive.
constexpr float Sign(float value) { return value < 0 ? -1.0f : 1.0f; }

inline float MoveTowards(float current, float target, float maxDelta) {
  if (std::abs(target - current) <= maxDelta) return target;
  return current + Sign(target - current) * maxDelta;
}

/// Wraps into 0..length.
inline float Repeat(float value, float length) {
  // Floor makes negatives wrap upwards: -30 with length 360 gives 330. The clamp catches rounding
  // just past either end.
  return Clamp(value - std::floor(value / length) * length, 0.0f, length);
}
// 5 with length 3 runs up to 3 and back to 1.
inline float PingPong(float value, float length) { return length - std::abs(Repeat(value, length * 2) - length); }

/// Shortest way from one angle to another, in degrees, within -180..180.
inline float DeltaAngle(float from, float to) {
  // From 350 to 10 the difference -340 wraps to 20; from 10 to 350 it is 340, which becomes -20.
  const float delta = Repeat(to - from, 360);
  return delta > 180 ? delta - 360 : delta;
}
inline float MoveTowardsAngle(float current, float target, float maxDelta) {
  const float delta = DeltaAngle(current, target);
  if (-maxDelta < delta && delta < maxDelta) return target;
  // Aims at current + delta so the step crosses 0 the short way: 350 towards 10 by 5 gives 355.
  // The result is not wrapped back into 0..360.
  return MoveTowards(current, current + delta, maxDelta);
}

}  // namespace engine
