#include <map>
#include <set>

#include "engine/animation/Animator.h"
#include "engine/input/Input.h"
#include "engine/input/VirtualGamepad.h"
#include "engine/object/Log.h"
#include "engine/quest/QuestIndicator.h"
#include "engine/render/Camera.h"
#include "engine/render/RenderSystem.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/render/VirtualCamera.h"
#include "engine/ui/Button.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/Image.h"
#include "engine/ui/Rectangle.h"
#include "game/battle/status/BattleStateVariable.h"
#include "game/core/events/GameEvent.h"
#include "game/core/events/TypedEvents.h"
#include "game/core/input/HoldProgressView.h"
#include "game/core/observable/Variables.h"
#include "game/core/rules/GameplayEvent.h"
#include "game/core/ui/AtlasPicker.h"
#include "game/core/util/Singleton.h"
#include "game/data/definitions/ButtonChoiceVariable.h"
#include "game/data/definitions/MoneyRegulator.h"
#include "game/data/definitions/NPCData.h"
#include "game/data/definitions/ProjectileDatabase.h"
#include "game/data/definitions/TankData.h"
#include "game/data/definitions/TankVariable.h"
#include "game/data/definitions/WorldEventDatabase.h"
#include "game/data/registry/FactionExtension.h"
#include "game/data/registry/GameObjectVariable.h"
#include "game/data/registry/GlobalConstant.h"
#include "game/data/registry/ItemResDataBankVar.h"
#include "game/data/registry/PauseExtension.h"
#include "game/data/registry/PlayerDataVariable.h"
#include "game/data/registry/QuestJournalVariable.h"
#include "game/data/registry/QueuePopUpExtension.h"
#include "game/data/registry/SaveGameExtension.h"
#include "game/data/registry/TutorialExtension.h"
#include "game/data/registry/VariableGetter.h"
#include "game/data/save/SaveGameFlagVariable.h"
#include "game/data/save/SaveGameStringsVariable.h"
#include "game/data/save/SaveGameTankDiscoveryVariable.h"
#include "game/gameplay/items/ItemResourceData.h"
#include "game/mainmenu/merchant/UIMerchantMainController.h"
#include "game/modifier/ModifierData.h"
#include "game/modifier/ModifierRelay.h"
#include "game/presentation/text/GameTextManager.h"
#include "game/presentation/widgets/UIPauseBlocker.h"
#include "game/replication/WorldMapTankBehaviorRPC.h"
#include "game/rewards/drafting/ModifierDraftingController.h"
#include "game/rewards/result/RunEndRelay.h"
#include "game/rewards/treasure/UITreasureController.h"
#include "game/rewards/treasure/UITreasureView.h"
#include "game/session/matchmaking/NetworkSceneTransition.h"
#include "game/story/cutscene/CutscenePlayer.h"
#include "game/tank/belts/BeltSystemManagerSetting.h"
#include "game/worldmap/buildings/FactionBuildingRelay.h"
#include "game/worldmap/buildings/FactionBuildingView.h"
#include "game/worldmap/events/WorldMapEnemyEventView.h"
#include "game/worldmap/events/WorldMapEventController.h"
#include "game/worldmap/hud/WorldTopPanel.h"
#include "game/worldmap/info/WorldInfoPanel.h"
#include "game/worldmap/info/WorldMapInfoCursorView.h"
#include "game/worldmap/info/WorldMapInfoView.h"
#include "game/worldmap/input/WorldMapInputDirectionView.h"
#include "game/worldmap/model/HexMetrics.h"
#include "game/worldmap/model/MapEventInitiator.h"
#include "game/worldmap/model/WorldMapCellVariable.h"
#include "game/worldmap/model/WorldMapExtension.h"
#include "game/worldmap/options/WorldMapMechanicOptionController.h"
#include "game/worldmap/options/WorldMapModifierOptionController.h"
#include "game/worldmap/view/ModifierOptionElementView.h"
#include "game/worldmap/view/WorldMapCameraView.h"
#include "game/worldmap/view/WorldMapController.h"
#include "game/worldmap/view/WorldMapView.h"
#include "tests/game/worldmap/Journey.h"
#include "tests/support/Keys.h"
#include "tests/support/Seat.h"
#include "tests/support/TestRoom.h"
#include "tests/support/Texts.h"

namespace gearlock {

namespace {

/// The real map and scene changes. Battles are empty, and visits are closed as soon as they open.
void Prepare() {
  AssetStore& store = AssetStore::Current();
  store.AddScene("GameplayScene", R"({ "objects": [] })");
  store.AddScene(
      "MainMenuScene",
      R"({ "objects": [ { "components": { "GameEventRaiser": { "_eventOnEnable": ["Game/EventTrigger/Main Menu/Trigger_MainMenu_Opened"] } } } ] })");
  store.AddScene("WorldMapScene", R"({ "objects": [ { "template": "World/Journey" } ] })");
  SceneManager::Current().LoadText(
      R"([ { "children": [ { "components": { "GameInitiator": { "_orderedFunction": ["Game/Initiator/Initiator_DirectStart"] } } } ] } ])");
  SceneManager::Current().LoadText(R"([ { "template": "Scene/TransitionController" } ])", "Transitions");
  SetMission(R"("Biomes": [{ )" + Section("forest", "Short") +
             R"(, "_hasBossIntro": true, "_bossIntroData": { "_text": "map-waiting" },
      "_cutsceneOnSectionEnd": { "_endMissionActions": [{ "_actionType": "passItem", "_itemName": "Coal" }] } }, { )" +
             Section("desert", "Normal") + R"(, "_bossAIDifficultyAddition": 2, "_bossEventAction": {
      "_preBattleActions": [{ "_actionType": "passItem", "_itemName": "Coal" }],
      "_afterBattleActions": [{ "_actionType": "passItem", "_itemName": "Coal" }] } }],
    "_hasMissionItem": true, "_missionItem": {
      "_setupActions": [{ "_actionType": "spawnPrefab", "_spawnedPrefab": "Building_Forge" }],
      "_endMissionActions": [{ "_actionType": "passItem", "_itemName": "Coal", "_offsetPosition": [0, 0], "_targetPosition": [2, 0], "_timeDuration": 0.5 },
        { "_actionType": "prefabAnimation", "_spawnedPrefab": "Building_Forge", "_oneTimeBuildingAimation": "Rebuild", "_stateBuildingAnimation": "Burning" }] })");
}

bool IsOnMap() { return WorldMapController::Instance && WorldMapController::Instance->IsActiveAndEnabled(); }
bool IsAtFork() { return IsOnMap() && WorldMapController::Instance->IsWaitingForDirection(); }
bool IsInBattle() { return SceneManager::IsLoaded("GameplayScene"); }
bool TellsThatHostChooses() { return SceneManager::FindByName("Host chooses/Hint", true)->IsActiveSelf(); }

/// Every visible sprite of the country, and every event that guests hear of, by place.
std::multiset<std::string> Sights() {
  std::multiset<std::string> sights;
  const auto see = [&](const std::string& what, const Vector3& place) {
    sights.insert(fmt::format("{} {:.2f} {:.2f}", what, place.x + 0.0f, place.z + 0.0f));
  };
  for (const Ref<SpriteRenderer>& shown : SceneManager::FindAll<SpriteRenderer>()) {
    const std::string path = shown->GetSprite() ? shown->GetSprite()->Path() : "";
    if (path.starts_with("Hexes/") || path == "World/Gift" || path == "World/Unknown") see(path, shown->Position());
    if (path.starts_with("Tanks/Bodies"))
      see(path, {std::round(shown->Position().x / 1.375f), 0, std::round(shown->Position().z / 3.75f)});
  }
  if (const Ref<WorldMapView> map = SceneManager::FindFirst<WorldMapView>())
    for (const auto& sign : map->EventsParent()->FindAllBelow<AtlasPicker>())
      if (sign->AssetName() != "Quest") see(sign->AssetName(), sign->Position());
  return sights;
}

/// What the panel says when it is opened.
std::string OpenQuests() {
  const Ref<WorldQuestView> panel = SceneManager::FindFirst<WorldQuestView>();
  panel->Activate();
  const std::string text = panel->FindBelow<QuestJournalDisplay>(true)->Text();
  panel->Deactivate();
  return text;
}

/// Counts what the channels of the current game announce.
struct Log {
  Log() {
    GameEventRelayer::OnRelay() += [counts = counts](std::string name) { ++(*counts)[name]; };
  }
  int operator[](const std::string& name) const { return (*counts)["Trigger_World_" + name]; }
  std::shared_ptr<std::map<std::string, int>> counts = std::make_shared<std::map<std::string, int>>();
};

void WinBattle() {
  RaiseChannel("Gameplay/Trigger_Gameplay_SceneCreated");
  RaiseChannel("Win Lose/Trigger_Result_NextGame");
}

struct JourneyTest : testing::TestWithParam<std::string> {
  JourneyTest() {
    Prepare();
    game.Step(3);
    UnlockTheRoad();
    SaveGameExtension::GetUnlockedEnemies()->Unlock("Thornback", true);
    SaveGameExtension::GetGameFlags()->SetFlag("Red_Milestone_1", true);
    FactionExtension::GetAddModifierTrigger()->RegisterOnRaise([this](std::string id) { power = id; });
    FactionExtension::GetRemoveModifierTrigger()->RegisterOnRaise([this](std::string) { power.clear(); });
  }

  void Choose(int choice) {
    if (SceneManager::FindFirst<WorldMapInfoView>()->IsActive()) {
      ++overviews;
      Use("Return", "a", *SceneManager::FindByName("Controls/Close"), 2);
      game.Step(60);
    }
    const Ref<WorldMapInputDirectionView> arrow = OfferedArrow(choice);
    const int way = static_cast<int>(arrow->Direction()) - 1;
    Use(List<std::string>{"W", "D", "S"}[way], List<std::string>{"dpup", "dpright", "dpdown"}[way], arrow->GetObject(),
        26);
  }

  void Use(const std::string& key, const std::string& button, const SceneObject& control, int frames) {
    if (!pad)
      return game.Play(
          GetParam() == "touch" ? Touch(control) : fmt::format("hold {0}\nwait {1}\nrelease {0}", key, frames), 2);
    pad->SetButton(button, true);
    game.Step(frames);
    pad->SetButton(button, false);
    game.Step(2);
  }

  static std::string Touch(const SceneObject& control) {
    const Rectangle& area = *control.Find<Rectangle>();
    const Vector2 point = area.LocalToScreen(area.LocalRect().Center());
    return fmt::format("touch {} {}\nwait 2\nlift", ToInt(point.x),
                       RenderSystem::Current().ScreenSize().y - ToInt(point.y));
  }

  static void ExpectRoadsBehindArrows() {
    const Vector3Int tank = VariableGetter::GetTankPosition()->Value();
    for (const auto& arrow : SceneManager::FindAll<WorldMapInputDirectionView>(true)) {
      const Vector3Int next = tank + HexMetrics::MoveValue(arrow->Direction());
      const auto cell = VariableGetter::GetWorldMapData()->GetCellData(next.x, next.z, false);
      EXPECT_TRUE(!arrow->IsPathExist || (cell && cell->IsRoad())) << arrow->Name();
    }
  }

  static void ExpectSignsOfDrops() {
    for (const auto& view : SceneManager::FindAll<WorldMapEnemyEventView>()) {
      const auto count = [&](const char* sign) {
        return std::ranges::count_if(view->Drops(), [&](const auto& drop) { return drop->AssetName() == sign; });
      };
      if (view->Drops().IsEmpty()) continue;  // beaten
      EXPECT_EQ(count("worlddrop_projectile"), view->Enemy()->DropProjectileCount);
      EXPECT_EQ(count("worlddrop_MOD"), view->Enemy()->DropModCount);
    }
  }

  void Travel() {
    const Log log;
    RaiseChannel("Main Menu/Trigger_MainMenu_NewGame");
    for (int turn = 0; turn < 300 && log["WorldEnd"] == 0; ++turn) {
      game.StepSeconds(1, 0.05f);
      if (IsInBattle()) {
        const auto enemy = (*WorldMapEventModel::LastWorldMapEventExecuted).As<WorldMapEnemyEventModel>();
        EXPECT_EQ(BattleStateVariable::Get()->DifficultyAddition(), enemy->DifficultyAddition());
        EXPECT_EQ(power, enemy->LevelModifier());
        const Vector3Int place = VariableGetter::GetTankPosition()->Value();
        WinBattle();
        while (!IsOnMap()) game.Step(1, 0.05f);
        EXPECT_LT(Distance(*WorldMapExtension::TankPosition(), HexMetrics::HexCoord2WorldPos(place.x, place.z)), 0.01f);
      } else if (IsAtFork()) {
        game.StepSeconds(1, 0.05f);
        ExpectRoadsBehindArrows();
        ExpectSignsOfDrops();
        Choose(turn);
        ASSERT_FALSE(IsAtFork());
      }
    }
    game.StepSeconds(2, 0.05f);
    EXPECT_EQ(log["WorldEnd"], 1);
    EXPECT_EQ(log["SectionEnd"], 1);
    EXPECT_EQ(log["PassItem"], 4) << "at the section's end, before and after the last boss, and at the mission's end";
    EXPECT_TRUE(UIPauseBlocker::IsPauseCurrentlyBlocked());
    EXPECT_GE(log["Battle_Start"], 5);
    EXPECT_EQ(log["Event_Begin_Execute"], log["Event_Finished"] + log["Battle_Start"]);
    EXPECT_EQ(std::ranges::count_if(SceneManager::FindAll<SceneObject>(),
                                    [](const auto& each) { return each->Name().starts_with("Deco_TankRemain"); }),
              log["Battle_Start"]);
    EXPECT_EQ(VariableGetter::GetCurrentBiomeID()->Value(), "desert");
    EXPECT_EQ(SceneManager::FindFirst<FactionBuildingView>()->GetAnimationName(), "Burning");
  }

  TestGame game{WithContent()};
  std::optional<VirtualGamepad> pad;
  int overviews = 0;
  std::string power;  // of a faction, that holds now
};

TEST_P(JourneyTest, AMissionIsTravelledToItsEndAndTheNextStartsClean) {
  if (GetParam() == "gamepad") {
    pad.emplace();
    game.Step(2);
    VariableGetter::GetPlayerData(1)->Player()->AddController(
        Input::Current().Controllers(ControllerType::Joystick).First());
  }
  Travel();
  EXPECT_EQ(overviews, 2);
  RaiseChannel("Win Lose/Trigger_Faction_Finished");
  game.StepSeconds(2, 0.05f);
  EXPECT_FALSE(WorldMapController::Instance);
  EXPECT_TRUE(Sights().empty());
  if (GetParam() == "keyboard") Travel();
}

INSTANTIATE_TEST_SUITE_P(Devices, JourneyTest, testing::Values("keyboard", "gamepad", "touch"));

struct RoadsideTest : JourneyTest {
  /// Puts an event under the standing tank and runs it.
  void Meet(const std::string& eventName, const std::string& merchant = "Tinker") {
    RaiseChannel("Main Menu/Trigger_MainMenu_NewGame");
    game.StepSeconds(2, 0.05f);
    WorldMapController::Instance->Halt();
    const auto event = WorldEventDatabase::InstantiateEventModel({{eventName}}, {});
    if (eventName == "NPC") event.As<WorldMapNPCEventModel>()->SetNPC(NPCData::Get(merchant));
    Copy(AssetStore::Load<WorldMapEventController>(event->GetPrefabPath()))->Init(event);
    event->Execute();
  }
};

TEST_F(RoadsideTest, EachKindOfEventLetsTheJourneyGoOnOnce) {
  std::vector<std::string> cutscenes;
  VariableGetter::GetPlayCutsceneTrigger()->RegisterOnRaise([&](std::string name) { cutscenes.push_back(name); });
  for (const char* name : {"Coin", "Relic", "Mechanic", "NPC", "SectionStart", "BadModifier", "Query"}) {
    const Log log;
    Meet(name);
    game.StepSeconds(4, 0.05f);
    EXPECT_EQ(log["Event_Finished"], 1) << name;
    RaiseChannel("Win Lose/Trigger_Faction_Finished");
    game.StepSeconds(2, 0.05f);
  }
  EXPECT_EQ(MoneyRegulator().Current(), GlobalConstant::instance()->CoinBonusForAngryTank);
  EXPECT_TRUE(NPCData::Get("Tinker")->IsDiscovered());
  ASSERT_EQ(cutscenes.size(), 2u);
  EXPECT_EQ(cutscenes[0], "Pickpocket");
  EXPECT_TRUE(
      (List<std::string>{"Wreck", "Shrine", "Hitchhiker", "PrintingPress", "BaitBucket"}.Contains(cutscenes[1])))
      << cutscenes[1];
}

TEST_F(RoadsideTest, TheTankWaitsForAFavourAndTheShopThatFollowsIt) {
  game.Load(R"([{ "template": "UI/Merchant/Merchants" }, { "template": "Story/CutscenePlayer" }])");
  KeepAcrossLoadsIfRoot(UIMerchantMainController::Instance->GetObject());
  LoadData<GameplayEvent>("Variable/GameplayEvent/Event_Farthing")->ListRequirements.Clear();
  LoadData<GameplayEvent>("Variable/GameplayEvent/Event_Farthing")->Priority = 1;
  const Log log;
  Meet("Query");
  game.StepSeconds(4, 0.05f);
  EXPECT_TRUE(CutscenePlayer::instance->IsRunning());
  EXPECT_FALSE(UIMerchantMainController::Instance->IsOpen());
  game.Play("press Escape\nwait 20\npress Left\nwait 2\npress Return\nwait 120\npress Return", 60);
  ASSERT_TRUE(UIMerchantMainController::Instance->IsOpen());
  EXPECT_EQ(log["Event_Finished"], 0);
  UIMerchantMainController::Instance->InstantExit();
  game.Step(3);
  EXPECT_EQ(log["Event_Finished"], 1);
}

TEST_F(RoadsideTest, AStallOpensWithItsFirstOfferChosenWhateverWasChosenAtTheLast) {
  game.Load(R"([{ "template": "UI/Merchant/Merchants" }, { "template": "Story/CutscenePlayer" },
    { "template": "UI/Global/Confirmation" }])");
  KeepAcrossLoadsIfRoot(UIMerchantMainController::Instance->GetObject());
  for (const char* merchant : {"Wrench", "Fuse", "Wrench", "Tinker", "Wrench"}) {
    Meet("NPC", merchant);
    for (int press = 0; press < 20 && !UIMerchantMainController::Instance->IsOpen(); ++press)
      game.Play("press Return", 30);  // through the talk
    ASSERT_TRUE(UIMerchantMainController::Instance->IsOpen()) << merchant;
    game.Step(60);
    const Ref<Button> first = game.Get<SceneObject>("Services").FindBelow<Button>();
    EXPECT_EQ(EventSystem::Current()->Selected(), &first->GetObject()) << merchant;
    game.Play("press Up\nwait 5\npress Escape\nwait 30\npress Right\nwait 5\npress Return", 60);
    ASSERT_FALSE(UIMerchantMainController::Instance->IsOpen()) << merchant;
  }
}

TEST_F(RoadsideTest, AFightOnTheWayToTheNextSectionShakesTheMapAndLeavesItAsLargeAsEver) {
  RaiseChannel("Main Menu/Trigger_MainMenu_NewGame");
  game.StepSeconds(4, 0.05f);
  WorldMapController::Instance->Halt();
  const Ref<VirtualCamera> camera = game.Get<SceneObject>("Cameras/Follow").Find<VirtualCamera>();
  const float usual = camera->GetOrthographicSize();
  for (const char* part : {"Enter", "Exit"}) {
    RaiseChannel(std::string("WorldMap Event/Trigger_World_Intersection_") + part);
    game.StepSeconds(1);
  }
  const float before = camera->GetOrthographicSize();
  const auto shake = [&] { return Distance(game.Get<Camera>("Cameras/Main camera").Position(), camera->Position()); };
  WorldMapCameraView::Instance->AnimateBattleCamera();
  game.Step(2);
  EXPECT_NEAR(camera->GetOrthographicSize(), before, 0.1f) << "it doesn't jump";
  EXPECT_GT(shake(), 0.1f);
  game.StepSeconds(1);
  WorldMapCameraView::Instance->SetActive(false);
  WorldMapCameraView::Instance->SetActive(true);
  game.StepSeconds(3);
  EXPECT_FLOAT_EQ(camera->GetOrthographicSize(), usual);
  EXPECT_EQ(shake(), 0);
}

TEST_F(RoadsideTest, TheTriggersForAuthorsReachTankAndAnimator) {
  AssetStore::Current().AddData("Test",
                                R"({ "Flag": { "class": "AnimationMachine", "parameters": { "Start": "trigger" },
    "states": { "still": { "clip": "Animation/World/Idle", "to": { "shown": "Start" } },
                "shown": { "clip": "Animation/World/Rock" } } } })");
  const Log log;
  game.Load(R"([{ "name": "Trial", "children": [{ "name": "Picture" }], "components": {
    "Animator": { "controller": "Test/Flag" }, "WorldFactionEffectView": { "_animator": "." },
    "WorldEnterUnitTest": { "_tank": ".", "_worldCreatedEvent": "Game/EventTrigger/WorldMap Event/Trigger_World_NewGame" },
    "GameEventListener": { "gameEvent": "Game/EventTrigger/WorldMap Event/Trigger_World_Entered", "response": [
      { "to": ".:WorldEnterUnitTest", "call": "Animate" }, { "to": ".:WorldFactionEffectView", "call": "ShowFactionEffect" }] } } }])");
  RaiseChannel("WorldMap Event/Trigger_World_Entered");
  game.Step(10);
  EXPECT_EQ(WorldMapExtension::GetWorldTankVariable()->Value()->Name(), "Trial");
  EXPECT_EQ(log["NewGame"], 1);
  EXPECT_NE(game.Get<SceneObject>("Trial/Picture").LocalRotation(), Quaternion());
}

TEST_F(RoadsideTest, AnEndingPlaysThroughItsOwnCameraAndEndsTheJourney) {
  RaiseChannel("Main Menu/Trigger_MainMenu_NewGame");
  while (!IsAtFork()) game.Step(1, 0.05f);
  const Log log;
  const Ref<Camera> mapCamera = Camera::Main();
  const auto building =
      VariableGetter::GetWorldMapData()->SetDecorationOnRoadEndGrid("Building_Mainspring", {}, {2, 1}, "Idle");
  RaiseChannel("WorldMap Event/Trigger_World_StartEnding");
  game.StepSeconds(4, 0.05f);
  EXPECT_TRUE(Camera::Main()->GetObject().IsBelow(*building));
  EXPECT_EQ(building->Find<FactionBuildingView>()->GetAnimationName(), "Ending2");
  EXPECT_EQ(log["WorldEnd"], 0);
  game.StepSeconds(3, 0.05f);
  WorldMapController::Instance->EndGame();
  EXPECT_EQ(log["Ending"], 1);
  EXPECT_EQ(log["WorldEnd"], 1);
  EXPECT_EQ(Camera::Main(), mapCamera);
}

TEST_F(RoadsideTest, NothingOpensBehindThePauseAndWhoGivesUpDoesSoOnce) {
  const Log log;
  RaiseChannel("Main Menu/Trigger_MainMenu_NewGame");
  while (log["Entered"] == 0) game.Step(1, 0.05f);
  PauseExtension::GetPauseVariable()->SetValue(true);
  for (int frame = 0; frame < 200; ++frame) {
    Time::SetScale(1);  // as in a session
    game.Step(1, 0.05f);
  }
  EXPECT_EQ(log["Event_Begin_Execute"] + log["PathBranch"], 0);
  PauseExtension::GetPauseVariable()->SetValue(false);
  while (!IsAtFork() && !IsInBattle()) game.Step(1, 0.05f);
  ASSERT_TRUE(IsAtFork());

  std::vector<bool> wins;
  VariableGetter::GetMarkMissionFinishedTrigger()->RegisterOnRaise([&](bool isWon) { wins.push_back(isWon); });
  for (int again = 0; again < 2; ++again) RaiseChannel("WorldMap Event/Trigger_World_RequestQuit");
  EXPECT_FALSE(IsAtFork());
  EXPECT_EQ(wins, std::vector<bool>{false});
}

TEST_F(RoadsideTest, AStickThatFollowsARoadChoosesIt) {
  using enum WorldDirection;
  pad.emplace();
  RaiseChannel("Main Menu/Trigger_MainMenu_NewGame");
  game.StepSeconds(2, 0.05f);
  Input::Current().GetPlayer(0)->AddController(Input::Current().Controllers(ControllerType::Joystick).First());
  WorldMapController::Instance->Halt();
  const auto channel = [](const std::string& name) {
    return LoadData<GameEventInt>("EventTrigger/WorldMap Event/Trigger_World_Direction_" + name);
  };
  std::optional<int> chosen;
  channel("Pressed")->RegisterOnRaise([&](int way) { chosen = way; });
  const auto push = [&](Vector2 stick, List<WorldDirection> roads) {
    for (const WorldDirection road : roads) channel("Pop")->Raise(static_cast<int>(road));
    chosen.reset();
    pad->SetAxis("leftx", stick.x);
    pad->SetAxis("lefty", stick.y);
    game.Step(30);
    pad->SetAxis("leftx", 0);
    pad->SetAxis("lefty", 0);
    game.Step(2);
    RaiseChannel("WorldMap Event/Trigger_World_InputDone");
    return static_cast<WorldDirection>(chosen.value_or(0));
  };
  const List<WorldDirection> all{NorthEast, East, SouthEast};
  EXPECT_EQ(push({0.5f, 0.87f}, all), NorthEast);
  EXPECT_EQ(push({0.5f, -0.87f}, all), SouthEast);
  EXPECT_EQ(push({0.87f, 0.5f}, all), East);
  EXPECT_EQ(push({1, 1}, all), East);
  EXPECT_EQ(push({0.5f, 0.87f}, {East, SouthEast}), East);
  EXPECT_EQ(push({0.87f, 0.5f}, {NorthEast, SouthEast}), NorthEast);
}

TEST_F(RoadsideTest, TheShotsUnrollFromTheTopBarUnlessAScreenHidesIt) {
  RaiseChannel("Main Menu/Trigger_MainMenu_NewGame");
  game.StepSeconds(2, 0.05f);
  const SceneObject& panel = game.Get<SceneObject>("Top bar/Shots/Panel");
  const auto press = [this] {
    for (const bool isDown : {true, false}) {
      SetKeyDown(KeyCode::Q, isDown);
      game.Step(2);
    }
  };
  game.Load(
      R"([{ "template": "World/UI/MechanicPanel", "name": "Jobs" }, { "template": "Drafting/ModifierDraft", "name": "Gifts" },
    { "name": "Shop", "components": { "Canvas": { "order": 600 } }, "children": [{ "template": "UI/Merchant/Prefab_Merchant_Main" }] }])");
  for (const char* name : {"Jobs", "Gifts", "Shop/Stall"}) {
    SceneObject& screen = game.Get<SceneObject>(name);
    press();
    EXPECT_TRUE(panel.IsActiveSelf()) << name;
    screen.SetActive(true);
    if (const auto draft = screen.Find<ModifierDraftingController>()) draft->ClientDisplayDraftingOptions({"Rivets"});
    game.StepSeconds(0.5f);
    EXPECT_FALSE(panel.IsActiveSelf()) << name << " opens over it";
    press();
    EXPECT_FALSE(panel.IsActiveSelf()) << name;
    screen.SetActive(false);
  }
  press();
  EXPECT_TRUE(panel.IsActiveSelf());
}

TEST_F(RoadsideTest, EscapeClosesTheOverviewAndThenPauses) {
  RaiseChannel("Main Menu/Trigger_MainMenu_NewGame");
  while (!IsAtFork()) game.Step(1, 0.05f);
  game.StepSeconds(2);
  ASSERT_TRUE(SceneManager::FindFirst<WorldMapInfoView>()->IsActive());
  for (const bool isPaused : {false, true}) {
    game.Play("press Escape\nwait 60");
    EXPECT_FALSE(SceneManager::FindFirst<WorldMapInfoView>()->IsActive());
    EXPECT_EQ(PauseExtension::GetPauseVariable()->Value(), isPaused);
  }
}

TEST_F(RoadsideTest, LandmarksStirWhenTheTankPasses) {
  RaiseChannel("Main Menu/Trigger_MainMenu_NewGame");
  game.StepSeconds(2, 0.05f);
  const auto plant = [](const char* name) {
    return VariableGetter::GetWorldMapData()->SetDecorationOnRoadEndGrid(name, {}, {1, name[0] == 'B' ? 1 : -1});
  };
  const Ref<SceneObject> hives = plant("Beehives"), snowman = plant("Snowman");
  bool hasRocked = false;
  for (int frame = 0; frame < 100; ++frame) {
    game.Step(1, 0.05f);
    hasRocked |= snowman->Find<Animator>()->StateName() == "rocking";
  }
  EXPECT_TRUE(hasRocked);
  EXPECT_NE(snowman->Find<Animator>()->StateName(), "rocking");
  EXPECT_EQ(hives->ChildCount(), 2);
}

TEST_F(RoadsideTest, TheMechanicDoesOneJobAVisit) {
  const auto panel = Copy(AssetStore::Load<WorldMapMechanicOptionController>("World/UI/MechanicPanel"));
  int completions = 0;
  panel->SetOnCompleteInteraction([&] { ++completions; });
  TankData::GetTankMaxHealth(false)->SetValue(50);
  TankData::GetTankHealth(false)->SetValue(40);
  for (const bool repairs : {true, false}) {
    panel->Activate();
    game.StepSeconds(1);
    panel->GetObject().FindBelow<Button>()->onClick();  // "Repair"; a whole tank has no use for it
    EXPECT_FALSE(ButtonChoiceVariable::Get()->Choices.IsEmpty()) << "asks";
    if (repairs) panel->IncreaseHealth();
    panel->UpgradeHealth();
    game.StepSeconds(2.2f);
    EXPECT_EQ(TankData::GetTankHealth(false)->Value(), repairs ? 50 : 55);
    EXPECT_EQ(TankData::GetTankMaxHealth(false)->Value(), repairs ? 50 : 55);
  }
  EXPECT_EQ(completions, 2);
}

TEST_F(RoadsideTest, TheVersusScreenNamesOurBestShotsOnceTheyAreKnown) {
  TankData::GetEnemyTank()->SetTank("Hive");
  const Ref<ItemResourceData> shot = VariableGetter::GetProjectileDatabase()->GetDefaultProjectile();
  VariableGetter::GetCurrentCurrentProjectileBank()->CreateNew({shot});
  const Ref<SceneObject> screen = NewObject("Versus");
  const Ref<SceneObject> row =
      Copy(AssetStore::Load<SceneObject>("World/UI/ShotsCompared"), {.parent = screen})->FindChild("Weak");
  EXPECT_FALSE(row->IsActiveInHierarchy());
  screen->SetActive(false);
  SaveGameTankDiscoveryVariable::Get()->GetTankDiscoveryData("Hive")->discoveredWeakness.Add(shot->GetID());
  screen->SetActive(true);
  EXPECT_TRUE(row->IsActiveInHierarchy());
}

TEST_F(RoadsideTest, AChoiceOfTwoModifiersClosesWithTheOneThatWasTaken) {
  game.Load(R"([ { "template": "Theme/Screen", "name": "Choice", "active": false,
    "components": { "WorldMapModifierOptionController": { "titleText": "Text", "_views": ["A", "B"],
      "_activateModifier": "Game/EventTrigger/Trigger_GameplayEvent_SetModifier" } },
    "children": [{ "template": "Theme/Text" }, { "template": "World/UI/OptionCard", "name": "A" }, { "template": "World/UI/OptionCard", "name": "B" }] } ])");
  const auto panel = SceneManager::FindFirst<WorldMapModifierOptionController>(true);
  std::vector<std::string> taken;
  VariableGetter::GetAddModifierTrigger()->RegisterOnRaise([&](std::string id) { taken.push_back(id); });
  const auto relic = [](const std::string& id) { return LoadData<ModifierData>("Variable/Modifiers/Type/" + id); };
  panel->Activate("Pick", {relic("Grease"), relic("Rivets")},
                  {panel.Get(), &WorldMapModifierOptionController::SelectDraft});
  panel->GetObject().FindChild("B")->Find<ModifierOptionElementView>()->OnConfirmed();
  EXPECT_EQ(taken, std::vector<std::string>{"Rivets"});
  EXPECT_FALSE(panel->IsActiveAndEnabled());
}

TEST(WorldNPCInfoView, ShowsNoEmptyPortrait) {
  TestGame game{WithContent()};
  const auto panel = Copy(AssetStore::Load<WorldNPCInfoView>("World/UI/CharacterInfo"));
  const auto people = AssetStore::LoadFolder<NPCData>("Game/Variable/NPC");
  EXPECT_FALSE(people.IsEmpty());
  for (const auto& character : people) {
    panel->Open(*character, {});
    for (const auto& picture : panel->GetObject().FindAllBelow<Image>())
      EXPECT_TRUE(picture->GetSprite()) << character->ID();
  }
}

TEST(FactionBuildingView, GoesOnWithTheFollowingClipAfterABattle) {
  TestGame game{WithContent()};
  game.Load(R"([{ "template": "World/Decorations/Building_Mainspring" }])");
  const auto building = SceneManager::FindFirst<FactionBuildingView>();
  building->PlayAnimationOneTime("Ending1", "Idle");
  building->SetActive(false);
  building->SetActive(true);
  EXPECT_EQ(building->Find<Animator>()->ClipName(), "Idle");
}

TEST(SharedJourneyTest, AGuestSkipsEntriesThatMakeNoSenseAndTakesListsInAnyOrder) {
  TestRoom room;
  room.AddGames(2, Prepare);
  room.Join();
  room.Step(30);
  room.On(1, [&] {
    room.Game(1).Load(R"([ { "template": "World/Journey" } ])");
    MapEventInitiator& events = **MapEventInitiator::Instance;
    events.SpawnMapEvent();
    const auto receive = [&](int code, const List<MapEventInitiator::EventTankData>& list) {
      events.DeserializeEventData(MapEventInitiator::SerializeEventData(list), code);
    };
    receive(15, {{"1#2#3|1#0#3", "", "worlddrop_MOD"}, {"|", "", "x"}});
    for (int again = 0; again < 2; ++again)
      receive(11, {{"1,5#0#0", "", "Hive#0"},
                   {"2#0#0", "", "../Hive#0"},
                   {"1e30#0#0", "", "Hive#0"},
                   {"1#0#3", "", "Hive#99"},
                   {}});
    std::vector<uint8_t> cutOff = MapEventInitiator::SerializeEventData({{"5#0#0", "", "coin"}, {"6#0#0", "", "coin"}});
    cutOff.resize(cutOff.size() - 6);
    events.DeserializeEventData(cutOff, 12);
    events.DeserializeEventData(std::vector<uint8_t>(64, 0x7f), 13);  // claims more than there is memory
    const SceneObject& parent = *SceneManager::FindFirst<WorldMapView>()->EventsParent();
    ASSERT_EQ(parent.ChildCount(), 1);
    EXPECT_EQ(parent.Child(0)->Position(), Vector3(1, 0, 3));
    const Ref<AtlasPicker> drop = parent.Child(0)->Children().Last()->Find<AtlasPicker>();
    ASSERT_TRUE(drop);
    EXPECT_EQ(drop->AssetName(), "worlddrop_MOD");
  });
}

TEST(SharedJourneyTest, WhatAQuestBringsIsItsHostsAndNoGuestIsShownIt) {
  TestRoom room;
  room.AddGames(2, [] { SceneManager::Current().LoadText(R"([ { "template": "Treasure/Treasure" } ])"); });
  room.Join();
  room.On(0, [&] { room.Runner(0).Spawn(AssetStore::Load<SceneObject>("Network/WorldMapRelay")); });
  room.StepSeconds(0.5f);
  const auto sees = [] { return Shows("Blaze Bomb"); };
  const auto owns = [] { return SaveGameExtension::GetUnlockedProjectiles()->IsUnlocked("BlazeBomb"); };
  room.On(0, [] {
    UITreasureController::Instance->ShowQuestReward({{"BlazeBomb", ETrasureType::Projectile}}, false, {});
  });
  room.StepSeconds(1.5f);
  EXPECT_TRUE(room.On(0, sees) && room.On(0, owns));
  EXPECT_FALSE(room.On(1, sees) || room.On(1, owns));
}

TEST(SharedJourneyTest, AGuestIsShownOnceWhatAMissionBringsToEverybody) {
  TestRoom room;
  room.AddGames(2, [] { SceneManager::Current().LoadText(R"([ { "template": "Treasure/Treasure" } ])"); });
  room.Join();
  for (const bool isNew : {true, false}) {
    bool isSeen = false;
    room.On(1, [] {
      RaiseChannel("Main Menu/Trigger_MainMenu_Enter");
      VariableGetter::GetCurrentMission()->SetMissionData(
          AssetStore::Load<MissionSingle>("Missions/Mission_ColdForge")->Mission);
      UITreasureController::Instance->OnMissionFinished(true);
      UITreasureController::Instance->CheckGameEndReward(2);
    });
    for (int i = 0; i < 30; ++i) {
      room.StepSeconds(0.5f);
      isSeen |= room.On(1, [] { return Shows("Foothills"); });
    }
    EXPECT_EQ(isSeen, isNew);
  }
}

TEST(SharedJourneyTest, AHostPaysItsGuestsOnceARunAndNoMoreThanARunCanBring) {
  TestRoom room;
  room.AddGames(2, [] { SceneManager::Current().LoadText(R"([ { "template": "Treasure/Treasure" } ])"); });
  room.Join();
  room.On(0, [&] { room.Runner(0).Spawn(AssetStore::Load<SceneObject>("Network/WorldMapRelay")); });
  room.StepSeconds(0.5f);
  const auto bankAfter = [&](std::initializer_list<std::pair<int, int>> payments) {
    room.On(1, [] {
      MoneyRegulator().SetStockMoney(100);
      RaiseChannel("Main Menu/Trigger_MainMenu_Enter");
    });
    for (const auto& [money, bonus] : payments)
      room.On(0, [&] { WorldMapTankBehaviorRPC::OnHost<RunEndRelay>()->RPC_SetGameFinishedReward(money, bonus); });
    room.StepSeconds(0.5f);
    return room.On(1, [] { return MoneyRegulator().GetStockedMoney(); });
  };
  EXPECT_EQ(bankAfter({{800, 200}}), 1100);
  EXPECT_EQ(bankAfter({{800, 200}, {800, 200}}), 1100);
  EXPECT_EQ(bankAfter({{-500, 0}}), 100);
  constexpr int kMost = std::numeric_limits<int>::max();
  EXPECT_LT(bankAfter({{kMost, kMost}}), 5000);
}

TEST(SharedJourneyTest, AGuestNeitherEndsTheRunNorPaysOrArmsTheCrew) {
  TestRoom room;
  room.AddGames(2, [] { SceneManager::Current().LoadText(R"([ { "template": "Treasure/Treasure" } ])"); });
  room.Join();
  room.On(0, [&] { room.Runner(0).Spawn(AssetStore::Load<SceneObject>("Network/WorldMapRelay")); });
  room.StepSeconds(0.5f);
  int heard = 0;
  room.On(0, [&] {
    MoneyRegulator().SetMoney(50);
    VariableGetter::GetAddModifierTrigger()->RegisterOnRaise([&](std::string) { ++heard; });
    VariableGetter::GetMarkMissionFinishedTrigger()->RegisterOnRaise([&](bool) { ++heard; });
  });
  room.On(1, [] {
    using Journey = WorldMapTankBehaviorRPC;
    Journey::OnClient<RunEndRelay>()->RPC_EndWorldMapGame();
    Journey::OnClient<RunEndRelay>()->RPC_QuitWorldMap();
    Journey::OnClient<RunEndRelay>()->RPC_SetGameFinishedReward(500, 500);
    Journey::OnClient<ModifierRelay>()->RPC_SendModifier("Grease");
    Journey::OnClient()->RPC_SetWorldMapCoin(9);
  });
  room.StepSeconds(0.5f);
  room.On(0, [&] {
    EXPECT_FALSE(Matchmaker::Instance->IsGameFinished());
    EXPECT_EQ(heard, 0);
    EXPECT_EQ(MoneyRegulator().Current(), 50);
    EXPECT_EQ(MoneyRegulator().GetStockedMoney(), 0);
  });
}

TEST(SharedJourneyTest, AHostsBonusIsNeverTooLargeForAGuestsBank) {
  TestRoom room;
  room.AddGames(2, [] { SceneManager::Current().LoadText(R"([ { "template": "Treasure/Treasure" } ])"); });
  room.Join();
  room.On(0, [&] { room.Runner(0).Spawn(AssetStore::Load<SceneObject>("Network/WorldMapRelay")); });
  room.StepSeconds(0.5f);
  room.On(
      0, [] { WorldMapTankBehaviorRPC::OnHost<RunEndRelay>()->RPC_SetModelWinBonus(std::numeric_limits<int>::max()); });
  room.StepSeconds(0.5f);
  room.On(1, [] {
    MoneyRegulator().SetMoney(100);
    UITreasureController::Instance->Open();
    SceneManager::FindFirst<UITreasureView>()->AnimateProgression({}, false);
    EXPECT_FALSE(Shows("2147483549")) << "what was in the bank before";
  });
}

TEST(SharedJourneyTest, AGuestWhoseHostHasLeftPaysItselfNothing) {
  TestRoom room;
  room.AddGames(2);
  room.Join();
  room.On(1, [] { SceneManager::Load("WorldMapScene"); });
  room.Step(3);
  room.On(0, [] { Matchmaker::Instance->CancelJoining(); });
  room.StepSeconds(0.2f);
  room.On(1, [] {
    EXPECT_FALSE(Matchmaker::IsConnected());
    MoneyRegulator().SetMoney(100);
    VariableGetter::GetMarkMissionFinishedTrigger()->Raise(false);
    EXPECT_EQ(MoneyRegulator().GetStockedMoney(), 0);
  });
}

TEST(SharedJourneyTest, NobodyHasTheHostSearchTheMapWithoutEnd) {
  TestRoom room;
  room.AddGames(2);
  room.Join();
  room.On(0, [] { SceneManager::Current().LoadText(R"([ { "template": "World/Decorations/Building_Booth" } ])"); });
  room.StepSeconds(1);
  const auto bytesOfAsking = [&] {
    const uint64_t before = room.network.bytesSent;
    for (int frame = 0; frame < 120; ++frame, room.Step())
      room.On(1, [&] {
        for (int i = 0; i < 5; ++i)
          WorldMapTankBehaviorRPC::OnClient<FactionBuildingRelay>()->RPC_FactionBuildingAnimation({});
      });
    return room.network.bytesSent - before;
  };
  const uint64_t answered = bytesOfAsking();
  room.On(0, [] { Destroy(&SceneManager::FindFirst<FactionBuildingView>()->GetObject()); });
  const uint64_t unanswered = bytesOfAsking();
  EXPECT_GT(answered, unanswered);
  EXPECT_LT(answered, unanswered + 5'000);
}

TEST(SharedJourneyTest, GuestsOnABadLineSeeTheHostsMapInEverySectionAndALeaverStopsNobody) {
  TestRoom room(kBadLine);
  room.AddGames(4, Prepare);
  room.Join();
  room.Step(30);
  std::vector<Log> logs;
  for (int game = 0; game < 4; ++game) room.On(game, [&] { logs.emplace_back(); });
  room.On(0, [] {
    UnlockTheRoad();
    const Ref<QuestJournal> journal = Copy(AssetStore::Load<QuestJournal>("Save/Journal"));
    SceneManager::KeepAcrossLoads(journal->GetObject());
    journal->AddQuest(AssetStore::Load<Quest>("Quest/SQ-Bounty")->Clone());
    journal->FindQuest("SQ-Bounty")->SetState(QuestState::Active);
    RaiseChannel("Main Menu/Trigger_MainMenu_NewGame");
  });

  int guests = 3;
  std::set<int> sectionsCompared;
  for (int turn = 0; turn < 300 && logs[0]["WorldEnd"] == 0; ++turn) {
    room.Step(20, 0.05f);
    if (room.On(0, IsInBattle)) {
      room.Step(10, 0.05f);
      for (int guest = 1; guest <= guests; ++guest) ASSERT_TRUE(room.On(guest, IsInBattle));
      EXPECT_FALSE(room.On(1, TellsThatHostChooses));
      // The last guest goes while the host is about to wait for it behind the curtain.
      if (sectionsCompared.size() == 2 && guests == 3) room.Kill(guests--);
      room.On(0, [] {
        NetworkSceneTransition::Instance->RPC_OpenVersusTransition();
        WinBattle();
      });
      room.Step(40, 0.05f);
    } else if (room.On(0, IsAtFork)) {
      if (sectionsCompared.insert(room.On(0, [] { return VariableGetter::GetCurrentSectionID()->Value(); })).second) {
        room.Step(120, 0.05f);  // the map takes its time on this line
        const std::multiset<std::string> seen = room.On(0, Sights);
        ASSERT_GT(seen.size(), 700u);
        const auto giftOfLonePlayer = room.On(0, [] {
          return VariableGetter::GetWorldMapData()->GetCellData({2, 0})->CellEvent;
        });
        EXPECT_FALSE(giftOfLonePlayer);
        for (int device = 0; device <= guests; ++device) EXPECT_EQ(room.On(device, TellsThatHostChooses), device > 0);
        const std::string quests = room.On(0, OpenQuests);
        for (int guest = 1; guest <= guests; ++guest) {
          EXPECT_EQ(room.On(guest, OpenQuests), quests);
          std::vector<std::string> differences;
          std::ranges::set_symmetric_difference(seen, room.On(guest, Sights), std::back_inserter(differences));
          EXPECT_EQ(differences, std::vector<std::string>());
        }
      }
      room.On(0, [&] { OfferedArrow(turn)->Pressed(); });
    }
  }
  EXPECT_EQ(sectionsCompared.size(), 2u);
  EXPECT_EQ(guests, 2);
  room.Step(20, 0.05f);
  for (int game = 0; game <= guests; ++game) {
    EXPECT_EQ(logs[game]["WorldEnd"], 1);
    EXPECT_EQ(logs[game]["Boss_Area_Enter"], 2);
    EXPECT_EQ(room.On(game, [] { return VariableGetter::GetCurrentBiomeID()->Value(); }), "desert");
  }
}

}  // namespace

}  // namespace gearlock
