// The real game from its loading screen on, played with gamepads.
#include "engine/asset/PreferenceStore.h"
#include "game/data/definitions/MoneyRegulator.h"
#include "game/data/definitions/TankClass.h"
#include "game/data/definitions/TankVariable.h"
#include "game/data/save/SaveController.h"
#include "tests/support/Playthrough.h"

namespace gearlock {
namespace {

using Documents = std::map<std::string, std::string>;

/// Every id becomes `id`; keys and the names of kinds stay, so that the document can still be read.
void ReplaceIds(Json& node, const std::string& id) {
  if (node.IsText()) node = id;
  if (node.IsArray())
    for (Json& item : node.Items()) ReplaceIds(item, id);
  if (node.IsObject())
    for (auto& [name, value] : node.Members())
      if (name != "Type") ReplaceIds(value, id);
}

/// Expects that all goes well, and tells the story when it doesn't.
void ExpectToGetThrough(Playthrough::Settings settings) {
  std::string told;
  settings.say = [&](const std::string& line) { told += line + "\n"; };
  EXPECT_EQ(Playthrough(settings).Play(), "") << told;
}

// A defeat is no fault: they try again.
TEST(WholeGame, OnePlayerWinsTheFirstMission) { ExpectToGetThrough({.missions = 1, .runs = 2}); }

TEST(WholeGame, AHostAndAGuestOnABadLineWinTheFirstMission) {
  ExpectToGetThrough({.players = 2, .isOnline = true, .missions = 1, .runs = 2});
}

TEST(WholeGame, TheRoadLeadsToTheCredits) { ExpectToGetThrough({.runs = 7, .cutsBattlesShort = true}); }

TEST(WholeGame, FourOnOneDeviceTravelAMissionAndLeaveItsCoinsAtHome) {
  Playthrough game({.players = 4, .missions = 1, .runs = 1, .cutsBattlesShort = true});
  ASSERT_EQ(game.Play(), "");
  game.Session().StepSeconds(1);
  game.Session().On(0, [] {
    EXPECT_GT(MoneyRegulator().GetStockedMoney(), 0);
    EXPECT_EQ(MoneyRegulator().Current(), 0);
  });
}

TEST(WholeGame, ASaveWhoseIdsAllNameNothingGoesOn) {
  Documents saved;
  {
    Playthrough first({.missions = 1, .cutsBattlesShort = true});
    ASSERT_EQ(first.Play(), "");
    first.Session().On(0, [&] {
      SceneManager::FindFirst<SaveController>()->SaveAll();
      const PreferenceStore& store = Game::Current().Preferences();
      for (const std::string& key : store.Keys()) saved[key] = *store.Get(key);
    });
  }
  ASSERT_GT(saved.size(), 8u);
  for (const std::string id : {"Nobody", ""}) {
    const auto plantSave = [&] {
      for (const auto& [key, text] : saved) {
        Json document = Json::TryParse(text).value_or(Json());
        if (document.IsNull()) continue;
        ReplaceIds(document, id);
        Game::Current().Preferences().Set(key, document.Write());
      }
      for (const char* list : {"Characters", "Heroes", "Enemies", "Projectiles", "Relics", "NPCs", "MapPatterns"})
        Game::Current().Preferences().Set(list, fmt::format(R"(["{}"])", id));
    };
    // The unknown id counts as one won mission.
    EXPECT_EQ(Playthrough({.missions = 2, .runs = 1, .cutsBattlesShort = true, .prepare = plantSave}).Play(), "") << id;
  }
}

}  // namespace
}  // namespace gearlock
