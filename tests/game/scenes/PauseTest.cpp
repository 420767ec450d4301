#include "engine/audio/Audio.h"
#include "engine/input/Input.h"
#include "engine/input/VirtualGamepad.h"
#include "engine/render/RenderSystem.h"
#include "engine/ui/Button.h"
#include "engine/ui/EventSystem.h"
#include "game/core/events/TypedEvents.h"
#include "game/core/observable/Variables.h"
#include "game/core/ui/AtlasPicker.h"
#include "game/data/definitions/MissionSingle.h"
#include "game/data/definitions/ProjectileDatabase.h"
#include "game/data/definitions/TankData.h"
#include "game/data/registry/ItemResDataBankVar.h"
#include "game/data/registry/PauseExtension.h"
#include "game/data/registry/PlayerDataSet.h"
#include "game/data/registry/SaveGameExtension.h"
#include "game/data/registry/TutorialExtension.h"
#include "game/data/registry/zuEventMonitor.h"
#include "game/data/save/SaveGameSettingVariable.h"
#include "game/data/save/SaveGameStringsVariable.h"
#include "game/gameplay/items/ItemResourceData.h"
#include "game/modifier/ModifierData.h"
#include "game/presentation/widgets/UIPauseBlocker.h"
#include "game/replication/WorldMapTankBehaviorRPC.h"
#include "game/scenes/pause/PauseDetailItemView.h"
#include "game/scenes/pause/PauseItemView.h"
#include "game/scenes/pause/PauseListItemController.h"
#include "game/scenes/pause/PauseListRelay.h"
#include "game/scenes/pause/UIPauseView.h"
#include "game/story/cutscene/CutsceneData.h"
#include "game/story/cutscene/CutscenePlayer.h"
#include "tests/game/session/MenuRoad.h"
#include "tests/support/Heard.h"
#include "tests/support/TestGame.h"
#include "tests/support/TestRoom.h"

namespace gearlock {
namespace {

struct Pause : testing::Test {
  Pause() {
    TankData::GetEnemyTank()->SetTank("Empty Enemy");
    SceneManager::Load("GameplayScene");
    game.StepSeconds(1.5f);
  }

  void Press(std::initializer_list<const char*> keys) {
    for (const char* key : keys) game.Play(fmt::format("press {}", key), 25);
  }
  List<std::string> Icons(const std::string& shelf) {
    List<std::string> icons;
    for (const auto& item : game.Get<SceneObject>(shelf + "/List").FindAllBelow<PauseItemView>())
      icons.Add(item->ItemAtlas()->AssetName());
    return icons;
  }

  TestGame game{WithContent()};
};

TEST_F(Pause, ShowsWhatTheRunOwnsAndFollowsChanges) {
  ItemResDataBankVar& bank = *VariableGetter::GetCurrentCurrentProjectileBank();
  const Ref<ItemResourceData> first = bank.Value().First();
  bank.CreateNew({first, first});
  VariableGetter::GetAddModifierTrigger()->Raise("Grease");
  Press({"Escape"});
  EXPECT_EQ(Icons("Projectiles").Count(), 2);
  EXPECT_TRUE(Icons("Relics").Contains("Grease"));

  game.Get<Selectable>("Item Grease").Select();
  game.Step(2);
  EXPECT_TRUE(Shows(ModifierData::LoadModifierByID("Grease")->ModifierDescription()));

  bank.UpgradeProjectile(first);
  game.Step(40);
  EXPECT_EQ(Icons("Projectiles"), (List<std::string>{first->TankSpriteName, first->upgradableInto->TankSpriteName}));
  EXPECT_EQ(SceneManager::FindAll<PauseItemView>().Count(), 2 + Icons("Relics").Count());
}

TEST_F(Pause, HasRoomForAllThatALongRunBrings) {
  ItemResDataBankVar& bank = *VariableGetter::GetCurrentCurrentProjectileBank();
  bank.CreateNew(List<Ref<ItemResourceData>>(60, bank.Value().First()));
  Press({"Escape"});
  const Rect shelf = game.Get<Rectangle>("Projectiles").LocalRect();
  for (const auto& item : game.Get<SceneObject>("Projectiles/List").FindAllBelow<PauseItemView>()) {
    const Rectangle& icon = *item->Find<Rectangle>();
    const Vector2 corner = game.Get<Rectangle>("Projectiles").ScreenToLocal(icon.LocalToScreen(icon.LocalRect().Min()));
    EXPECT_GE(corner.y, shelf.y);
    EXPECT_GT(icon.Size().x, 40);
  }
}

TEST_F(Pause, TheMouseTakesTheCardAwayAndAFingerLeavesIt) {
  Press({"Escape"});
  const Ref<Rectangle> item = SceneManager::FindFirst<PauseItemView>()->Find<Rectangle>();
  const Vector2 middle = item->LocalToScreen(item->LocalRect().Center());
  const int x = RoundToInt(middle.x), y = RoundToInt(RenderSystem::Current().ScreenSize().y - middle.y);
  const auto hasCard = [] { return SceneManager::FindFirst<PauseDetailItemView>() != nullptr; };

  game.Play(fmt::format("move {0} {1}\nwait 2\nmove {0} {2}\nwait 2", x, y, y + 1));
  EXPECT_TRUE(hasCard());
  game.Play("move 640 700\nwait 2");
  EXPECT_FALSE(hasCard());
  EXPECT_TRUE(EventSystem::Current()->Selected());
  game.Play(fmt::format("touch {} {}\nwait 3\nlift\nwait 5", x, y));
  EXPECT_TRUE(hasCard());
}

TEST_F(Pause, TheCornerNamesAButtonOnlyToThoseWhoHaveButtons) {
  const SceneObject& key = game.Get<SceneObject>("Corner/Open/Key");
  EXPECT_TRUE(key.IsActiveInHierarchy());
  game.Play("wait 150\ntouch 900 400\nwait 3\nlift", 5);
  EXPECT_FALSE(key.IsActiveInHierarchy());
}

TEST_F(Pause, BackLeadsOutAlsoFromTheIconOfALaterRelic) {
  Press({"Escape", "Escape"});
  VariableGetter::GetAddModifierTrigger()->Raise("Grease");
  Press({"Escape"});
  game.Get<Selectable>("Item Grease").Select();
  Press({"Backspace"});
  EXPECT_EQ(Time::Scale(), 1);
}

TEST_F(Pause, AFriendWhoWasStillPressingDoesNotEndIt) {
  VirtualGamepad pad;
  game.Step(2);
  const Ref<PlayerDataVariable> friendHere = VariableGetter::GetPlayerData(2);
  friendHere->Player()->AddController(Input::Current().Controllers(ControllerType::Joystick).First());
  VariableGetter::GetActivePlayerDataSet()->Add(friendHere);
  game.Play("press Escape", 5);
  const auto pressesGrab = [&] {
    pad.SetButton("a", true);
    game.Step(2);
    pad.SetButton("a", false);
    game.Step(10);
  };
  for (int press = 0; press < 3; ++press) pressesGrab();
  EXPECT_EQ(Time::Scale(), 0);
  game.StepSeconds(0.5f);
  pressesGrab();
  EXPECT_EQ(Time::Scale(), 1);
}

TEST_F(Pause, ComesBeforeACutsceneThatBeginsUnderIt) {
  if (!CutscenePlayer::instance) game.Load(R"([{ "template": "Story/CutscenePlayer" }])");
  for (const char* key : {"Escape", "Return"}) {
    Press({"Escape"});
    bool isOver = false;
    CutscenePlayer::Play(CutscenePlayer::GetCutsceneData("Toll"), [&] { isOver = true; });
    game.Step(60);
    ASSERT_EQ(Time::Scale(), 0);
    Press({key});
    EXPECT_EQ(Time::Scale(), 1) << key;
    EXPECT_TRUE(CutscenePlayer::instance->HasControls());
    for (int line = 0; line < 30 && !isOver; ++line) Press({"Return"});
    EXPECT_TRUE(isOver);
    game.Step(60);
  }
}

TEST_F(Pause, LeadsToTheSettingsAndBackWhileTimeStands) {
  Press({"Escape", "Down", "Return"});
  EXPECT_FALSE(Shows("Language") || Shows("Change keys"));
  EXPECT_TRUE(zuEventMonitor::IsShowProjectileInfo());
  Press({"Down", "Down", "Right", "Right", "Escape"});
  EXPECT_EQ(SaveGameSettingVariable::Get()->Data().DifficultyType, 2);
  EXPECT_TRUE(Shows("Go on"));
  EXPECT_EQ(Time::Scale(), 0);
  const float muffled = Audio::Current().HeardVolume("Music");

  Press({"Escape"});
  EXPECT_EQ(Time::Scale(), 1);
  EXPECT_FALSE(zuEventMonitor::IsShowProjectileInfo());
  EXPECT_GT(Audio::Current().HeardVolume("Music"), muffled);
}

TEST_F(Pause, ABlockerKeepsItShutButNeverOpen) {
  const Ref<UIPauseBlocker> blocker = NewObject("Merchant")->Add<UIPauseBlocker>();
  Heard heard;
  Press({"Escape"});
  EXPECT_FALSE(Shows("Go on"));
  EXPECT_NE(heard.Take().find("Trigger_UI_Cancel"), std::string::npos);

  blocker->SetEnabled(false);
  for (const bool hasFocus : {false, true, false, true}) PauseExtension::GetIsFocusVariable()->SetValue(hasFocus);
  game.Step(5);
  EXPECT_TRUE(Shows("Go on"));
  EXPECT_EQ(Time::Scale(), 0);
  blocker->SetEnabled(true);
  Press({"Return"});
  EXPECT_EQ(Time::Scale(), 1);
}

TEST_F(Pause, GivingUpLosesTheRunButNotDuringTheFirstLessons) {
  TutorialExtension::GetPlayingTutorialVariable()->SetValue("Tutorial_Opening_1");
  Press({"Escape"});
  EXPECT_FALSE(Shows("Give up"));
  TutorialExtension::GetPlayingTutorialVariable()->SetValue("");
  Heard heard;
  Press({"Escape", "Escape", "Down", "Down", "Return", "Right", "Return"});
  game.Play("await text DEFEAT", 5);
  const std::string told = heard.Take();
  EXPECT_NE(told.find("Trigger_World_MarkMissionFinished_False"), std::string::npos);
  EXPECT_EQ(told.find("Trigger_World_MarkMissionFinished_True"), std::string::npos) << "which would pay a win";
  EXPECT_FALSE(zuEventMonitor::IsLanguageSettingAndRemappingDisable());
}

TEST_F(Pause, GivingUpAsksFirstAndASlipOfTheThumbSaysNo) {
  Heard heard;
  for (const char* answer : {"Return", "Escape", "Backspace"}) {
    Press({"Escape", "Down", "Down", "Return"});
    EXPECT_TRUE(Shows("counts as a defeat"));
    EXPECT_EQ(Time::Scale(), 0);
    Press({"Up", answer});
    EXPECT_FALSE(Shows("counts as a defeat"));
    EXPECT_EQ(Time::Scale(), 0) << answer << " must not throw the crew back into the battle";
    Press({"Return"});
    EXPECT_EQ(Time::Scale(), 1);
  }
  Press({"Escape"});
  EXPECT_FALSE(Shows("counts as a defeat"));
  EXPECT_EQ(heard.Take().find("Surrender"), std::string::npos);
}

TEST_F(Pause, ARepeatedLessonIsLeftAndNotLost) {
  SaveGameExtension::GetCompletedTutorial()->Unlock("Tutorial_Opening_Complete", false);
  TutorialExtension::IsEnableTutorialVariable()->SetValue(true);
  TutorialExtension::GetPlayingTutorialVariable()->SetValue("Tutorial_Opening_1");
  Press({"Escape", "Down", "Down"});
  EXPECT_FALSE(Shows("Give up"));
  Press({"Return"});
  EXPECT_TRUE(Shows("Leave this lesson?"));
  EXPECT_FALSE(Shows("counts as a defeat"));
}

TEST(PauseOnTheMap, ShowsTheRouteAndGivesUpTheRun) {
  TestGame game(WithContent());
  SceneManager::Load("LoadingScene");
  game.Play("await text Play on this device", 60);
  const Ref<PlayerDataVariable> player = VariableGetter::GetPlayerData(1);
  player->Player()->AddController(Input::Current().Keyboard());
  VariableGetter::GetActivePlayerDataSet()->Add(player);
  TankData::GetAllyTank()->SetTank("Roru");
  VariableGetter::GetCurrentMission()->SetMissionData(
      AssetStore::Load<MissionSingle>("Missions/Mission_ScrapRun")->Mission);
  VariableGetter::GetEventTrigger("Main Menu/Trigger_MainMenu_NewGame")->Raise();
  game.Play("await scene WorldMapScene", 60);
  for (int tries = 0; tries < 20 && !Shows("Go on"); ++tries) game.Play("press Escape", 60);  // past the opening view
  EXPECT_TRUE(Shows("Stretch 1 of"));
  EXPECT_EQ(Time::Scale(), 0);

  game.Play("press Down\nwait 5\npress Down\nwait 5\npress Return\nwait 5\npress Right\nwait 5\npress Return", 5);
  game.Play("await text DEFEAT", 5);
  for (int tries = 0; tries < 40 && !road::ShowsTitle(); ++tries) game.Play("press Return", 60);
  EXPECT_EQ(SceneManager::ActiveName(), "MainMenuScene");
}

TEST(PauseOfTheMenu, HasThreeButtonsAndOpensOverNoPage) {
  TestGame game(WithContent());
  SceneManager::Load("LoadingScene");
  game.Play("await text Play on this device", 60);
  const Ref<PlayerDataVariable> player = VariableGetter::GetPlayerData(1);
  player->Player()->AddController(Input::Current().Keyboard());
  VariableGetter::GetActivePlayerDataSet()->Add(player);
  game.Play("press Escape", 25);
  EXPECT_TRUE(Shows("Go on"));
  EXPECT_FALSE(SceneManager::FindFirst<PauseListItemController>(true));
  game.Play("press Down\nwait 5\npress Return\nwait 25\npress Escape", 25);
  EXPECT_TRUE(Shows("Go on")) << "back from the settings";
  game.Play("press Escape", 25);
  EXPECT_TRUE(road::ShowsTitle());
  EXPECT_EQ(Time::Scale(), 1);

  game.Get<Button>("Buttons/Play").Click();
  game.Step(60);
  game.Play("press Escape", 25);
  EXPECT_FALSE(Shows("Go on"));
  EXPECT_TRUE(road::ShowsTitle()) << "one press leads back and doesn't pause";
}

TEST(PauseInASession, StopsTheJourneyAndSaysThatItStopsNoBattle) {
  TestRoom room(kBadLine);
  room.AddGames(2);
  room.Join();
  const auto titleIn = [&](const char* scene) {
    room.On(0, [&] {
      AssetStore::Current().AddScene(scene, R"({ "objects": [] })");
      SceneManager::Load(scene);
    });
    room.Step(2);
    return room.On(0, [] {
      const auto pause = Copy(AssetStore::Load<SceneObject>("UI/Pause/Prefab_Pause_Complete_View"));
      pause->Find<UIPauseView>()->Activate();
      return pause->FindChild("Menu/Title")->Find<Label>()->GetText();
    });
  };
  EXPECT_EQ(titleIn("WorldMapScene"), "Pause");
  EXPECT_EQ(titleIn("GameplayScene"), "The fight goes on");
}

TEST(PauseListInASession, AGuestsCopyFollowsTheHosts) {
  TestRoom room(kBadLine);
  room.AddGames(2, [] {
    AssetStore::Current().AddTemplate(
        "Relay", R"({ "components": { "NetworkObject": {}, "WorldMapTankBehaviorRPC": {}, "PauseListRelay": {} } })");
  });
  room.Join();
  room.On(0, [&] { room.Runner(0).Spawn(AssetStore::Load<SceneObject>("Relay")); });
  const auto shot = [](const char* id) { return VariableGetter::GetProjectileDatabase()->Get(id); };
  room.On(0, [&] {
    VariableGetter::GetCurrentCurrentProjectileBank()->CreateNew({shot("EmberShell"), shot("IceSpike")});
  });
  room.On(1, [&] { VariableGetter::GetCurrentCurrentProjectileBank()->CreateNew({shot("BlazeBomb")}); });
  room.On(1, [] { Copy(AssetStore::Load<SceneObject>("UI/Pause/Shelf")); });
  const auto guestsIcons = [&] {
    room.StepSeconds(1.5f);
    return room.On(1, [] {
      std::string icons;
      for (const auto& item : SceneManager::FindAll<PauseItemView>()) icons += item->ItemAtlas()->AssetName() + " ";
      return icons;
    });
  };
  EXPECT_EQ(guestsIcons(), "");
  room.On(0, [] { Copy(AssetStore::Load<SceneObject>("UI/Pause/Shelf")); });
  EXPECT_EQ(guestsIcons(), "EmberShell IceSpike ");
  room.On(0, [&] { VariableGetter::GetCurrentCurrentProjectileBank()->UpgradeProjectile(shot("EmberShell")); });
  EXPECT_EQ(guestsIcons(), "IceSpike BlazeBomb ");
  room.On(0, [&] {
    VariableGetter::GetCurrentCurrentProjectileBank()->AddNewProjectile(shot("EmberShell"));
    VariableGetter::GetCurrentCurrentProjectileBank()->RemoveProjectile(shot("EmberShell"));
  });
  EXPECT_EQ(guestsIcons(), "IceSpike BlazeBomb ") << "what was gone at once";
  room.On(0, [] { Copy(AssetStore::Load<SceneObject>("UI/Pause/Shelf")); });
  EXPECT_EQ(guestsIcons(), "BlazeBomb IceSpike ") << "in the next scene, which has a list of its own";

  room.On(0, [] {
    for (int i = 0; i < 1000; ++i)
      WorldMapTankBehaviorRPC::OnHost<PauseListRelay>()->RPC_SendListItemObj("IceSpike", "projectile", false);
  });
  room.StepSeconds(3);
  EXPECT_LT(room.On(1, [] { return SceneManager::FindAll<PauseItemView>().Count(); }), 300) << "a host without measure";
}

}  // namespace
}  // namespace gearlock
