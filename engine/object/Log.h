#pragma once
#include <mutex>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

enum class LogLevel { Info, Warning, Error };

struct LogEntry {
  LogLevel level;
  std::string text;
};

/// What one running game has to say. Any thread may add to it.
class Log {
 public:
  explicit Log(bool isPrinted = false) : _isPrinted(isPrinted) {}

  void Add(LogLevel level, std::string_view text);
  /// The latest entries, oldest first.
  std::vector<LogEntry> Entries() const;
  /// Of all that were ever added.
  int ErrorCount() const;
  void Clear();
  void SetPrinted(bool isPrinted) { _isPrinted = isPrinted; }

  /// Where this thread logs. Threads without a log of their own share one that prints.
  static Log& Current();
  /// Null stands for the shared one. Returns what was set before.
  static Log* SetCurrent(Log* log);

 private:
  mutable std::mutex _mutex;
  std::vector<LogEntry> _entries;
  int _errorCount = 0;
  bool _isPrinted;  // to the error output
};

void LogInfo(std::string_view text);
void LogWarning(std::string_view text);
void LogError(std::string_view text);

}  // namespace engine
