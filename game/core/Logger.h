#pragma once
#include <string_view>

namespace gearlock {

/// The game's own log. Silent in the shipped game; the engine's log is for what must be heard.
class Logger {
 public:
  static void Log(std::string_view) {}
  static void LogWarning(std::string_view) {}
  static void LogError(std::string_view) {}
};

}  // namespace gearlock
