#pragma once
#include <string_view>

namespace gearlock {

/// Where the game's own trace lines go. Players' devices keep none; use the engine's log for what must be seen.
class Logger {
 public:
  static void Log(std::string_view) {}
  static void LogWarning(std::string_view) {}
  static void LogError(std::string_view) {}
};

}  // namespace gearlock
