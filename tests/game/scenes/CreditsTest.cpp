#include "engine/audio/Audio.h"
#include "game/data/definitions/MissionSingle.h"
#include "tests/game/session/MenuRoad.h"
#include "tests/support/TestGame.h"

namespace gearlock {
namespace {

TEST(Credits, FollowAFinaleAloneAndWaitForAPress) {
  TestGame game(WithContent());
  SceneManager::Load("LoadingScene");
  const auto win = [&](const std::string& mission) {
    game.Play("await text Play on this device", 60);
    VariableGetter::GetCurrentMission()->SetMissionData(
        AssetStore::Load<MissionSingle>("Missions/Mission_" + mission)->Mission);
    VariableGetter::GetEventTrigger("Win Lose/Trigger_Faction_Finished")->Raise();
    game.StepSeconds(4);
    return SceneManager::ActiveName();
  };
  EXPECT_EQ(win("ScrapRun"), "MainMenuScene");
  ASSERT_EQ(win("MainspringBlue"), "CreditScene");
  EXPECT_EQ(Audio::Current().CurrentMusic()->Id(), "BGM Credits");
  EXPECT_TRUE(SceneManager::FindByName("Hall/Blue(Clone)"));

  game.Play("await text The crew\npress Return\nawait text Thank you\nawait text Continue", 300);
  EXPECT_FALSE(Shows("The crew"));
  EXPECT_EQ(SceneManager::ActiveName(), "CreditScene");
  game.Play("press Return\nawait text Play on this device", 60);
  EXPECT_TRUE(Audio::Current().CurrentMusic()->Id().starts_with("BGM Main Menu"));
}

}  // namespace
}  // namespace gearlock
