#pragma once
#include <limits>
#include <vector>

namespace engine {

struct CurveKey {
  /// Slope of a side that runs straight to the neighbouring key.
  static constexpr float Straight = std::numeric_limits<float>::quiet_NaN();

  float time = 0, value = 0;
  float inSlope = Straight, outSlope = Straight;  // value per time; an infinite one makes a step
};

/// A value over time: cubic between its keys, constant outside them, 0 without any.
class Curve {
 public:
  Curve() = default;
  Curve(std::vector<CurveKey> keys);
  static Curve Constant(float value) { return Curve({{0, value}}); }
  static Curve Linear(float startTime, float startValue, float endTime, float endValue) {
    return Curve({{startTime, startValue}, {endTime, endValue}});
  }

  /// Takes the place of a key at the same time.
  void AddKey(const CurveKey& key);
  void AddKey(float time, float value) { AddKey(CurveKey{time, value}); }
  void Clear() { _keys.clear(); }

  /// Ordered by time.
  const std::vector<CurveKey>& Keys() const { return _keys; }
  float Evaluate(float time) const;

 private:
  std::vector<CurveKey> _keys;
};

}  // namespace engine
