/*
 * Keeps keys sorted by time and computes the value between two neighbours. AddKey holds the order
 * and allows one key for each time, and Evaluate relies on both for its binary search and its
 * division by the span. The constructor adds keys one by one, so they may come unsorted, and the
 * last of several at one time wins.
 */
#include "engine/math/Curve.h"

#include <algorithm>
#include <cmath>

namespace engine {

Curve::Curve(std::vector<CurveKey> keys) {
  for (const CurveKey& key : keys) AddKey(key);
}

void Curve::AddKey(const CurveKey& key) {
  // NaN compares false with everything and would break the sorted order.
  if (std::isnan(key.time)) return;
  const auto place = std::lower_bound(_keys.begin(), _keys.end(), key,
                                      [](const CurveKey& a, const CurveKey& b) { return a.time < b.time; });
  if (place != _keys.end() && place->time == key.time)
    *place = key;
  else
    _keys.insert(place, key);
}

float Curve::Evaluate(float time) const {
  if (_keys.empty()) return 0;
  // The first key later than `time`; exactly on a key, that key becomes `from`.
  const auto after =
      std::upper_bound(_keys.begin(), _keys.end(), time, [](float t, const CurveKey& key) { return t < key.time; });
  if (after == _keys.begin()) return _keys.front().value;
  if (after == _keys.end()) return _keys.back().value;
  const CurveKey &from = after[-1], &to = *after;
  const float span = to.time - from.time;
  const float straight = (to.value - from.value) / span;
  const float start = std::isnan(from.outSlope) ? straight : from.outSlope;
  const float end = std::isnan(to.inSlope) ? straight : to.inSlope;
  // A step holds the earlier value until the next key's time is reached.
  if (std::isinf(start) || std::isinf(end)) return from.value;
  if (std::isnan(from.outSlope) && std::isnan(to.inSlope)) return from.value + straight * (time - from.time);
  const float t = (time - from.time) / span, t2 = t * t, t3 = t2 * t;
  // Cubic Hermite form. Slopes are per unit of time but t runs 0..1, hence the factor span. From
  // value 0 to 4 with both slopes 0, t = 0.5 weighs each value by 0.5 and gives 2.
  return (2 * t3 - 3 * t2 + 1) * from.value + (t3 - 2 * t2 + t) * span * start + (3 * t2 - 2 * t3) * to.value +
         (t3 - t2) * span * end;
}

}  // namespace engine
