#pragma once
#include <algorithm>

namespace engine {

/// Whole numbers from other players are cut to a million either way, so that the game can add them up, and multiply
/// them by its own, without a check in each place.
constexpr int CutForeignNumber(int number) {
  constexpr int kMost = 1'000'000;
  return std::clamp(number, -kMost, kMost);
}

}  // namespace engine
