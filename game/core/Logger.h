#pragma once
#include <string_view>

namespace gearlock {

/// The game's own log. Silent without --verbose; a real failure belongs in the engine's log.
class Logger {
 public:
  static void Log(std::string_view text);
  static void LogWarning(std::string_view text);
  static void LogError(std::string_view text);
};

}  // namespace gearlock
