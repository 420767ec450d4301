#include "engine/online/Analytics.h"
#include "engine/online/Application.h"
#include "game/session/analytics/AnalyticsTracker.h"
#include "tests/support/TestGame.h"

namespace gearlock {
namespace {

std::vector<Json> FinishTheGame(TestGame& game, bool isEnabled) {
  game->Get<Analytics>().isRecording = true;
  game.Load(
      fmt::format(R"([ {{ "name": "First", "components": {{ "AnalyticsTracker": {{ "analyticsEnabled": {} }} }} }},
    {{ "name": "Second", "components": {{ "AnalyticsTracker": {{ "analyticsEnabled": {} }} }} }} ])",
                  isEnabled, !isEnabled));
  game.Step();
  AnalyticsTracker::Instance->Track(AnalyticsTracker::Actions::GameCompleted);
  return game->Get<Analytics>().recorded;
}

TEST(AnalyticsTrackerTest, AnEventCarriesItsTimeAndDescribesAppAndDevice) {
  TestGame game;
  Application::Current().version = "3.1";
  const std::vector<Json> events = FinishTheGame(game, true);
  ASSERT_EQ(events.size(), 1u);
  EXPECT_EQ(events[0].Find("name")->AsText(), "Game Completed");
  EXPECT_TRUE(events[0].Find("properties")->Find("timestamp"));
  const Json& context = *events[0].Find("context");
  EXPECT_EQ(context.Find("app")->Find("version")->AsText(), "3.1");
  for (const char* section : {"locale", "timezone", "device", "os", "screen"})
    EXPECT_TRUE(context.Find(section)) << section;
}

TEST(AnalyticsTrackerTest, SwitchedOffItSendsNothing) {
  TestGame game;
  EXPECT_TRUE(FinishTheGame(game, false).empty());
}

}  // namespace
}  // namespace gearlock
