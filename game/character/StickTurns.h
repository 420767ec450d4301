#pragma once
#include <limits>
#include <optional>

#include "engine/math/Vector.h"

namespace gearlock {

/// Which way a hero ends up facing once the stick is let go. A stick is a direction of length 1, or zero at rest.
class StickTurns {
 public:
  /// Each frame of walking: the new facing. The two keys of a diagonal never come up in the same frame: whoever lets go
  /// of both goes on facing that way.
  engine::Vector2 Follow(const engine::Vector2& stick, const engine::Vector2& facing);
  /// In each frame in which the hero can't walk.
  void Rest() { _wasSteered = false; }
  /// Each frame: whoever taps a direction towards the end of a blow turns that way after it, told once.
  std::optional<engine::Vector2> AfterBlow(const engine::Vector2& stick, bool isStriking);

 private:
  engine::Vector2 _facingBefore;                              // the latest turn in walking
  float _sinceTurn = std::numeric_limits<float>::infinity();  // seconds
  bool _wasSteered = false;

  engine::Vector2 _stick;  // in the last frame
  engine::Vector2 _tapped;
  float _tapCountsFor = 0;  // seconds
};

}  // namespace gearlock
