#pragma once
#include <ctime>

namespace engine {

/// Unlike the game's clock, this one goes on while the device sleeps.
inline double SecondsSinceBoot() {
  timespec now{};
  clock_gettime(CLOCK_BOOTTIME, &now);
  return static_cast<double>(now.tv_sec) + static_cast<double>(now.tv_nsec) / 1e9;
}

}  // namespace engine
