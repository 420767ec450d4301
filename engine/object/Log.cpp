#include "engine/object/Log.h"

#include <atomic>
#include <cstdio>
#include <utility>

#include "engine/object/VerboseLog.h"

namespace engine {

namespace {

constexpr size_t kMostEntries = 10'000;

thread_local Log* currentLog = nullptr;
std::atomic<bool> printsInformation = false;

}  // namespace

void Log::Add(LogLevel level, std::string_view text) {
  const std::lock_guard lock(_mutex);
  const bool isWanted = level != LogLevel::Info || printsInformation;
  if (_isPrinted && isWanted && (_entries.empty() || _entries.back().text != text)) {
    static constexpr const char* Prefixes[] = {"", "Warning: ", "Error: "};
    std::fprintf(stderr, "%s%.*s\n", Prefixes[static_cast<int>(level)], static_cast<int>(text.size()), text.data());
  }
  if (_entries.size() >= kMostEntries) _entries.erase(_entries.begin(), _entries.begin() + kMostEntries / 2);
  _entries.push_back({level, std::string(text)});
  if (level == LogLevel::Error) ++_errorCount;
}

int Log::ErrorCount() const {
  const std::lock_guard lock(_mutex);
  return _errorCount;
}

std::vector<LogEntry> Log::Entries() const {
  const std::lock_guard lock(_mutex);
  return _entries;
}

void Log::Clear() {
  const std::lock_guard lock(_mutex);
  _entries.clear();
}

void SetVerboseLog(bool isVerbose) { printsInformation = isVerbose; }

bool IsVerboseLog() { return printsInformation; }

Log& Log::Current() {
  static Log* const shared = new Log(true);  // never freed: threads may log while the program ends
  return currentLog ? *currentLog : *shared;
}

Log* Log::SetCurrent(Log* log) { return std::exchange(currentLog, log); }

void LogInfo(std::string_view text) { Log::Current().Add(LogLevel::Info, text); }
void LogWarning(std::string_view text) { Log::Current().Add(LogLevel::Warning, text); }
void LogError(std::string_view text) { Log::Current().Add(LogLevel::Error, text); }

}  // namespace engine
