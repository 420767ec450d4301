// Missions of the campaign on the real map, with their cutscenes cut short and their battles won at once.
#include <set>

#include "game/data/definitions/MissionSingle.h"
#include "game/data/definitions/MoneyRegulator.h"
#include "game/data/registry/MainMenuEventExtension.h"
#include "game/data/registry/SaveGameExtension.h"
#include "game/data/save/SaveGameStringsVariable.h"
#include "game/mainmenu/merchant/UIMerchantMainController.h"
#include "game/mainmenu/selection/HeroSelectionController.h"
#include "game/session/lobby/PlayerJoinController.h"
#include "game/story/cutscene/CutscenePlayer.h"
#include "game/worldmap/view/WorldMapController.h"
#include "tests/game/session/MenuRoad.h"
#include "tests/support/TestGame.h"

namespace gearlock {
namespace {

// The mission is both the end of an asset name and the name of the test case. The piece is null
// where no map piece is checked.
struct Journey {
  const char *mission, *cutscene, *unlockedPiece;
};

struct CampaignTest : testing::TestWithParam<Journey> {
  // Looks at what the game shows now and does one thing about it. The order of the branches
  // matters: a battle goes before everything else, and a question is answered only while no
  // cutscene has the controls.
  void TakeATurn(int turn) {
    const Ref<CutscenePlayer> cutscenes = CutscenePlayer::instance;
    const Ref<UIMerchantMainController> shop = UIMerchantMainController::Instance;
    if (road::IsInBattle()) {
      game.StepSeconds(1.5f, 0.1f);  // the gates open, or they could not close for the next
      VariableGetter::GetEventTrigger("Win Lose/Trigger_Result_NextGame")->Raise();
      game.StepSeconds(2, 0.1f);
    } else if (Shows("Yes") && !cutscenes->HasControls()) {
      game.Play("press Right\nwait 5\npress Return");
    } else if (shop && shop->IsOpen()) {
      shop->Leave();
    } else if (cutscenes->HasControls()) {
      // Noted before the cutscene is stopped, while the player still tells which one is on.
      seen.insert(cutscenes->CutscenePlayed);
      cutscenes->StopCutsceneFromRPC();
    } else {
      const bool isAtFork = WorldMapController::Instance && WorldMapController::Instance->IsWaitingForDirection();
      // Four turns in a row at a fork try all four keys, so a road that is closed doesn't hold up
      // the journey. The key outlives the temporary list because it points to a string literal.
      const char* key = isAtFork ? List<const char*>{"Return", "W", "D", "S"}[turn % 4] : "Return";
      road::SetKey(key, true);
      game.Step(16, 0.1f);  // roads are chosen by holding
      road::SetKey(key, false);
    }
    game.Step(4, 0.1f);
  }

  TestGame game{WithContent()};
  std::set<std::string> seen;
};

TEST_P(CampaignTest, IsToldOnTheWayAndPaysOutAtHome) {
  // Stands in for the real battle scene: it only raises the event that tells the game the scene is
  // ready, and TakeATurn then raises the result.
  AssetStore::Current().AddScene("GameplayScene", R"({ "objects": [ { "name": "Battle", "children": [
    { "name": "Initiator", "components": {
      "GameInitiator": { "_initiateEndEvent": "Game/EventTrigger/Gameplay/Trigger_Gameplay_SceneCreated" } } } ] } ] })");
  SceneManager::Load("LoadingScene");
  game.Play("await text Play on this device", 40);
  SceneManager::FindFirst<PlayerJoinController>()->ForceAddPlayer(0, false);
  const auto mission = AssetStore::Load<MissionSingle>(std::string("Missions/Mission_") + GetParam().mission)->Mission;
  // The mission has to be chosen before the event starts a new game, as the starting money checked
  // below comes from it.
  HeroSelectionController::SelectMission(mission);
  MainMenuEventExtension::GetNewGameEvent()->Raise();
  game.Play("await scene WorldMapScene");
  EXPECT_EQ(MoneyRegulator().Current(), mission->MoneyStart());
  // The limit of 400 turns keeps a journey that is stuck from running forever; the world map would
  // then still be active and fail the first check below.
  for (int turn = 0; turn < 400 && !SceneManager::IsLoaded("MainMenuScene") && !SceneManager::IsLoaded("CreditScene");
       ++turn)
    TakeATurn(turn);

  EXPECT_FALSE(WorldMapController::Instance && WorldMapController::Instance->IsActiveAndEnabled());
  EXPECT_TRUE(seen.contains(GetParam().cutscene));
  EXPECT_TRUE(SaveGameExtension::GetCompletedMission()->IsUnlocked(mission->MissionID()));
  if (GetParam().unlockedPiece) EXPECT_TRUE(SaveGameExtension::GetUnlockedMapPieces()->Exist(GetParam().unlockedPiece));
}

// GoogleTest needs unique case names of letters and digits, so mission names must keep to that.
INSTANTIATE_TEST_SUITE_P(Missions, CampaignTest,
                         testing::Values(Journey{"ForestPatrol", "Roadblock", "desert_Dunes"},
                                         Journey{"LongSurvey", "Border", "desert_Oasis"},
                                         Journey{"ColdForge", "Relight", "snow_Foothills"},
                                         Journey{"DukesToll", "Toll", "snow_Summit"},
                                         Journey{"Whiteout", "Pawl", nullptr},
                                         Journey{"MainspringRed", "Ending_Red", nullptr}),
                         [](const auto& each) { return each.param.mission; });

}  // namespace
}  // namespace gearlock
