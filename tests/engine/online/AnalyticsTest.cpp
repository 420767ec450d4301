#include <filesystem>
#include <fstream>

#include "engine/online/Analytics.h"
#include "engine/online/Application.h"
#include "tests/support/TestGame.h"

using namespace engine;

namespace {

struct AnalyticsGame : TestGame {
  AnalyticsGame() {
    (*this)->Get<Http>().answers = [this](const HttpMessage& message) {
      sent.push_back(message);
      return answer;
    };
  }
  std::vector<std::string> Names(size_t batch) {
    std::vector<std::string> names;
    const Json body = Json::Parse(sent.at(batch).body);
    for (const Json& event : body.Find("events")->Items()) names.push_back(event.Find("name")->AsText());
    return names;
  }
  std::vector<HttpMessage> sent;
  HttpAnswer answer{HttpResult::Success, 200, "", ""};
};

using Names = std::vector<std::string>;

struct Folder {
  Folder() { std::filesystem::remove_all(path); }
  ~Folder() { std::filesystem::remove_all(path); }
  std::string path = testing::TempDir() + "gearlock-analytics-" + std::to_string(getpid());
};

}  // namespace

TEST(Analytics, RecordsEnrichedEventsForTests) {
  TestGame game;
  Analytics& analytics = game->Get<Analytics>();
  analytics.isRecording = true;
  const Shared<AnalyticsClient> client = Analytics::Open({"key", "http://127.0.0.1:1", "/nowhere"});
  client->AddStep([](Json& event) { event.Find("context")->Set("locale", "en-US"); });
  client->Identify("mia");
  client->Track("Game Completed", Json::Parse(R"({"stars":3})"));
  ASSERT_EQ(analytics.recorded.size(), 2u);
  const Json& event = analytics.recorded[1];
  EXPECT_EQ(event.Find("name")->AsText(), "Game Completed");
  EXPECT_EQ(event.Find("user")->AsText(), "mia");
  EXPECT_EQ(event.Find("properties")->Write(), R"({"stars":3})");
  EXPECT_EQ(event.Find("context")->Write(), R"({"locale":"en-US"})");
}

TEST(Analytics, SendsInBatchesAndKeepsWhatFailed) {
  Folder folder;
  const AnalyticsSettings settings{"secret", "http://analytics", folder.path, 2, 30};
  {
    AnalyticsGame game;
    const Shared<AnalyticsClient> client = Analytics::Open(settings);
    game.Step();
    client->Track("one");
    game.Step(3);
    EXPECT_EQ(game.sent.size(), 0u);
    client->Track("two");
    game.Step();
    ASSERT_EQ(game.sent.size(), 1u);
    EXPECT_EQ(game.sent[0].headers, Names{"Authorization: Bearer secret"});
    EXPECT_EQ(game.Names(0), (Names{"one", "two"}));
    game.Step(2);
    game.answer = {HttpResult::ConnectionError, 0, "", "no network"};
    client->Track("three");
    client->Track("four");
    game.Step(5);
    ASSERT_EQ(game.sent.size(), 2u);  // no second try before its time
  }
  std::ofstream(folder.path + "/queue-0.jsonl", std::ios::app) << "{\"name\":\"ha";  // a full disk
  AnalyticsGame game;
  const Shared<AnalyticsClient> client = Analytics::Open(settings);
  game.Step();
  ASSERT_EQ(game.sent.size(), 1u);
  EXPECT_EQ(game.Names(0), (Names{"three", "four"}));
  game.Step(2);
  EXPECT_EQ(std::filesystem::file_size(folder.path + "/queue-0.jsonl"), 0u);
}

TEST(Analytics, NothingIsKeptOrSentWithoutAKey) {
  Folder folder;
  AnalyticsGame game;
  const Shared<AnalyticsClient> client = Analytics::Open({"", "http://analytics", folder.path, 1, 0});
  client->Track("one");
  client->Flush();
  game.Step(3);
  EXPECT_EQ(game.sent.size(), 0u);
  EXPECT_FALSE(std::filesystem::exists(folder.path));
}
