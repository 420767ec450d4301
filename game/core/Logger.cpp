/*
 * Passes the game's messages to the engine's LogInfo in verbose mode only; warnings and errors
 * differ just by a text prefix.
 */
#include "game/core/Logger.h"

#include "engine/object/VerboseLog.h"

namespace gearlock {

void Logger::Log(std::string_view text) {
  if (IsVerboseLog()) LogInfo(text);
}

void Logger::LogWarning(std::string_view text) {
  if (IsVerboseLog()) LogInfo(fmt::format("(warning) {}", text));
}

void Logger::LogError(std::string_view text) {
  if (IsVerboseLog()) LogInfo(fmt::format("(error) {}", text));
}

}  // namespace gearlock
