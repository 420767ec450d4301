#include <gtest/gtest.h>

#include <thread>

#include "engine/object/Log.h"
#include "engine/object/VerboseLog.h"

namespace engine {
namespace {

TEST(Log, CollectsFromEveryThreadThatUsesIt) {
  Log log;
  Log* const before = Log::SetCurrent(&log);
  LogWarning("low fuel");
  std::vector<std::thread> threads;
  for (int i = 0; i < 4; ++i)
    threads.emplace_back([&log] {
      Log::SetCurrent(&log);
      for (int entry = 0; entry < 500; ++entry) LogInfo("loaded");
    });
  for (std::thread& thread : threads) thread.join();
  Log::SetCurrent(before);

  const std::vector<LogEntry> entries = log.Entries();
  ASSERT_EQ(entries.size(), 2001u);
  EXPECT_EQ(entries[0].level, LogLevel::Warning);
  EXPECT_EQ(entries[0].text, "low fuel");
  log.Clear();
  EXPECT_TRUE(log.Entries().empty());
}

TEST(Log, PrintsInformationOnlyWhenAsked) {
  Log log(true);
  testing::internal::CaptureStderr();
  log.Add(LogLevel::Info, "unheard");
  log.Add(LogLevel::Warning, "low fuel");
  SetVerboseLog(true);
  log.Add(LogLevel::Info, "heard");
  SetVerboseLog(false);
  EXPECT_EQ(testing::internal::GetCapturedStderr(), "Warning: low fuel\nheard\n");
  EXPECT_EQ(log.Entries().size(), 3u);
}

}  // namespace
}  // namespace engine
