#pragma once
#include "engine/math/Vector.h"

namespace gearlock {

/// Leads somebody who runs against the corner of a machine round it, where the way beside it is free. The longer they
/// push, the further aside that may be, but who stops before a machine that they can use stays there.
class CornerSlip {
 public:
  /// The way aside, at most `furthest`. Zero where nothing is in the way, where nothing is free beside it, and where
  /// flames or a trap wait there. `mayStay`: they may have come for something there.
  engine::Vector3 Find(const engine::Vector3& from, const engine::Vector3& stick, float furthest, bool mayStay);
  /// In each frame in which they don't run.
  void Rest();
  /// Whether flames or a trap wait there.
  static bool HurtsAt(const engine::Vector3& place);

 private:
  float _pushedFor = 0, _restedFor = 0;  // seconds
};

}  // namespace gearlock
