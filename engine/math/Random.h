#pragma once
#include <string>

#include "engine/math/Vector.h"

namespace engine {

/// Gives the same numbers for the same seed on every device.
class Random {
 public:
  /// Another seed at each start.
  Random();
  explicit Random(uint64_t seed) { Seed(seed); }
  void Seed(uint64_t seed);
  /// The source of the running game.
  static Random& Current();

  /// From `low` up to `high`, which itself never comes; `low` when both are the same.
  int Range(int low, int high);
  /// Both ends can come.
  float Range(float low, float high);
  /// 0 to 1, both included.
  float Unit();
  Vector2 InUnitDisc();
  Vector3 InUnitSphere();
  Vector3 OnUnitSphere();

  /// Such as "3f2b8c1e-5d07-4a69-9c3e-0b1d2f4a6c88". Leaves the order of the other draws alone.
  std::string NewId();

 private:
  uint64_t _state = 0;
  uint64_t _idState = 0;
};

}  // namespace engine
