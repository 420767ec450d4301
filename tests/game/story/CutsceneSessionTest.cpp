#include "game/session/matchmaking/Matchmaker.h"
#include "game/story/cutscene/CutsceneData.h"
#include "game/story/cutscene/CutscenePlayer.h"
#include "tests/support/TestRoom.h"

namespace gearlock {
namespace {

CutscenePlayer& Player() { return *CutscenePlayer::instance.Get(); }

TEST(CutsceneInASession, GuestsWatchAndComeOutWithTheHost) {
  TestRoom room(kBadLine);
  room.AddGames(3, [] {
    AssetStore::Current().AddTemplate("Relay",
                                      R"({ "components": { "NetworkObject": {}, "WorldMapTankBehaviorRPC": {} } })");
    AssetStore::Current().AddData("Cutscenes", R"({
      "Brief": { "class": "CutsceneData", "_commands": [{ "say": "", "text": "cutscene-skip", "seconds": 2 }] },
      "Shop": { "class": "CutsceneData", "_commands": [
        { "merchantInteraction": true }, { "say": "", "text": "cutscene-skip", "seconds": 4 }] } })");
    SceneManager::Current().LoadText(R"([{ "template": "Story/CutscenePlayer" }])");
  });
  room.Join();
  room.On(0, [&] { room.Runner(0).Spawn(AssetStore::Load<SceneObject>("Relay")); });
  room.StepSeconds(0.5f);
  const auto playing = [&] {
    std::string names;
    for (int game = 0; game < 3; ++game) names += room.On(game, [] { return Player().CutscenePlayed; }) + ",";
    return names;
  };

  // The stop that ends the first must not end the second, at whose first command the guests wait for the host.
  int completions = 0;
  room.On(0, [&] {
    Player().PlayCutscene(CutscenePlayer::GetCutsceneData("Brief"), [&] {
      Player().PlayCutscene(CutscenePlayer::GetCutsceneData("Shop"), [&] { ++completions; });
    });
  });
  room.StepSeconds(1);
  EXPECT_EQ(playing(), "Brief,Brief,Brief,");
  room.StepSeconds(3);
  EXPECT_EQ(playing(), "Shop,Shop,Shop,");
  room.StepSeconds(4);
  EXPECT_EQ(playing(), ",,,");
  EXPECT_EQ(completions, 1);
  EXPECT_FALSE(room.On(1, [] { return Player().rootTransform->IsActiveSelf(); }));
}

}  // namespace
}  // namespace gearlock
