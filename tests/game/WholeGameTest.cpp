// The real game from its loading screen on, played with gamepads.
#include "engine/asset/PreferenceStore.h"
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

TEST(WholeGame, FourOnOneDeviceTravelAMission) {
  EXPECT_EQ(Playthrough({.players = 4, .missions = 1, .runs = 1, .cutsBattlesShort = true}).Play(), "");
}

TEST(WholeGame, AHostAndAGuestOnABadLineTravelAMission) {
  EXPECT_EQ(Playthrough({.players = 2, .isOnline = true, .missions = 1, .runs = 1, .cutsBattlesShort = true}).Play(),
            "");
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
