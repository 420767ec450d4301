#include <filesystem>
#include <set>

#include "engine/navigation/NavMesh.h"
#include "engine/render/Camera.h"
#include "engine/render/MeshRenderer.h"
#include "game/battle/switches/HitSwitches.h"
#include "game/core/events/TypedEvents.h"
#include "game/core/observable/Variables.h"
#include "game/data/registry/ModifierExtension.h"
#include "game/data/registry/VariableListStringInt.h"
#include "game/data/save/GameResultData.h"
#include "game/enemy/EnemyBehaviour.h"
#include "game/gameplay/grab/GrabableComponent.h"
#include "game/gameplay/props/ThrowWeapon.h"
#include "game/modifier/ModifierController.h"
#include "game/modifier/ModifierData.h"
#include "game/modifier/VariableModifiers.h"
#include "game/stage/GameStage.h"
#include "game/stage/GameStageData.h"
#include "game/stage/GameStageManager.h"
#include "game/stage/choice/GameStageController.h"
#include "game/stage/choice/ProceduralStageGenerator.h"
#include "game/stage/choice/StageCandidateVariable.h"
#include "game/stage/rooms/GameStagePortal.h"
#include "game/stage/weather/CloudyWeatherEffect.h"
#include "game/tank/belts/PipeAssembler.h"
#include "game/tank/portals/Portal.h"
#include "tests/game/stage/StagePlay.h"
#include "tests/support/ScriptedCrew.h"

namespace gearlock {
namespace {

struct StageChoice : testing::Test {
  static std::string Next() {
    StageDataVariable::Get()->NextStage();
    return StageDataVariable::Get()->CurrentGameStageData()->Name();
  }
  static void Activate(const std::string& id) {
    ModifierExtension::GetActiveFactionModifiers()->Add(ModifierExtension::GetModifier(id));
  }

  TestGame game{WithContent()};
};

TEST_F(StageChoice, ARunBeginsInTheWorkshopAndThenVisitsAnotherStageInEachBiome) {
  EXPECT_EQ(Next(), "Workshop");
  GameResultData::PlaythroughWinTimes()->SetValue(1);
  for (const auto& [biome, stage] : {std::pair{"forest", "Trampoline"}, {"desert", "Foundry"}, {"snow", "Icehouse"}}) {
    VariableGetter::GetCurrentBiomeID()->SetValue(biome);
    EXPECT_EQ(Next(), stage);
  }
}

TEST_F(StageChoice, NoStageComesMoreThanTwiceInALongRun) {
  std::map<std::string, int> visits;
  for (int wins = 0; wins < 11; ++wins) {
    GameResultData::PlaythroughWinTimes()->SetValue(wins);
    VariableGetter::GetCurrentBiomeID()->SetValue(wins < 2 ? "forest" : wins < 4 ? "desert" : "snow");
    const std::string next = Next();
    EXPECT_LE(++visits[next], 2) << next << " after " << wins << " wins";
  }
}

TEST_F(StageChoice, LayoutModifiersTakeTurnsByHowOftenTheyWerePlayed) {
  Activate("Modifier_Portal");
  for (int battle = 0; battle < 3; ++battle) EXPECT_EQ(Next(), "Portal");
  EXPECT_EQ(StageDataVariable::Get()->CurrentStageModifier(), List<std::string>{"Modifier_Portal"});

  Activate("Modifier_Hologram");
  for (const char* stage : {"Hologram", "Hologram", "Portal", "Hologram"}) EXPECT_EQ(Next(), stage);
}

TEST_F(StageChoice, OnlyTheHighestPriorityIsDrawnAndAGroupReplacesItsCandidatesOwn) {
  AssetStore::Current().AddData("Game/Variable/Stage Candidate", R"({
    "Low": { "class": "StageCandidateRequirementGroup", "Priority": 1 },
    "Test": { "class": "StageCandidateVariable", "Arena": [
      { "StageName": "Workshop", "Priority": 9, "RequirementGroup": "Game/Variable/Stage Candidate/Low" },
      { "StageName": "Foundry", "Priority": 3 }, { "StageName": "Icehouse", "Priority": 3 } ] },
    "None": "StageCandidateVariable" })");
  StageDataVariable::Get()->NewGame("Test");
  for (int round = 0; round < 3; ++round) {
    EXPECT_EQ((std::set{Next(), Next()}), (std::set<std::string>{"Foundry", "Icehouse"}));
    EXPECT_EQ(Next(), "Workshop");
  }
  for (const char* candidates : {"None", "Unknown"}) {
    StageDataVariable::Get()->NewGame(candidates);
    EXPECT_EQ(Next(), GameStage::kFallBack);
  }
}

TEST_F(StageChoice, AStageThatDoesNotExistIsReportedAndReplaced) {
  game.ExpectError("Stage Not Found : Nowhere");
  StageDataVariable::Get()->ChangeGameStage("Nowhere");
  EXPECT_EQ(StageDataVariable::Get()->CurrentGameStageData()->Name(), GameStage::kFallBack);
}

struct StageRoom : testing::Test {
  void SetUp() override {
    AssetStore::Current().AddData("StageData", R"({ "Room": { "class": "GameStageData", "size": [40, 2],
      "topRightCameraBoundary": [120, 0, 6], "weatherEffect": "template:Stage/Weather/Mist" } })");
    game.Load(R"([ { "position": [0, 30, 0], "rotation": [45, 0, 0], "components": { "Camera": {} } },
      { "name": "Rooms", "components": { "GameStageManager": {},
        "ProceduralStageGenerator": { "stageNamesPool": ["A"], "bossStagesPool": ["Boss"] } } },
      { "name": "Room", "components": { "GameStage": { "data": "StageData/Room" } }, "children": [
        { "name": "Back", "components": { "GameStagePortal": {} } },
        { "name": "On", "active": false, "components": { "GameStagePortal": { "id": 1 } } } ] } ])");
    game.Step();
  }

  TestGame game{WithContent()};
};

TEST_F(StageRoom, KeepsTheCameraInsideAndCentresWhatIsNarrowerThanTheView) {
  const Vector3 corrected = game.Get<GameStage>("Room").GetStageCameraPositionCorrection({-50, 7, 99}, 30, 5);
  EXPECT_NEAR(corrected.x, 5 * Camera::Main()->Aspect(), 0.01f);
  EXPECT_EQ(corrected.y, 7);
  EXPECT_NEAR(corrected.z, 3 - 30, 0.01f);
}

TEST_F(StageRoom, ARowOfRoomsLeadsBackAndOnAndEndsWithItsPool) {
  auto& rooms = game.Get<ProceduralStageGenerator>("Rooms");
  rooms.Generate();
  rooms.ModifyCurrentStagePortals();
  EXPECT_EQ(game.Get<GameStagePortal>("Back").targetStageName, "");
  EXPECT_EQ(game.Get<GameStagePortal>("On").targetStageName, "Boss");
  rooms.ModifyStageIndex(1);
  rooms.ModifyCurrentStagePortals();
  EXPECT_EQ(game.Get<GameStagePortal>("Back").targetStageName, "A");
  rooms.ModifyStageIndex(10);
  EXPECT_EQ(rooms.GetCurrentStageName(), "");
}

TEST_F(StageRoom, CloudsComeBackInsteadOfDriftingOff) {
  const auto clouds = SceneManager::FindAll<CloudIndividu>();
  ASSERT_FALSE(clouds.IsEmpty());
  game.StepSeconds(300, 0.1f);
  for (const auto& cloud : clouds) EXPECT_GT(cloud->Position().x, -10);
}

TEST(StageData, BuildsItsPropsOnceAndItsFiguresByName) {
  TestGame game(WithContent());
  AssetStore::Current().AddTemplate("Prop", R"({ "name": "Prop" })");
  AssetStore::Current().AddTemplate("Guide", R"({ "name": "Guide" })");
  AssetStore::Current().AddData("StageData", R"({ "Room": { "class": "GameStageData", "size": [4, 4],
    "stageObjects": [ {}, { "_template": "template:Prop", "_position": [1, 0, 2], "_scale": [2, 2, 2] } ],
    "stageNPCs": [ { "_template": "template:Guide", "_position": [3, 0, 4], "_YRotation": 90 } ] } })");
  game.Load(R"([ { "components": { "Camera": {}, "GameStageManager": {} } },
    { "name": "Room", "components": { "GameStage": { "data": "StageData/Room" } } } ])");
  game.Step();
  auto& stage = game.Get<GameStage>("Room");
  stage.GenerateObjects();

  const auto props = stage.GetObject().FindChild("PrefabObjects")->Children();
  ASSERT_EQ(props.Count(), 1);
  EXPECT_EQ(props[0]->Position(), Vector3(1, 0, 2));
  EXPECT_EQ(props[0]->LocalScale(), Vector3(2, 2, 2));
  Ref<SceneObject> guide;
  ASSERT_TRUE(stage.TryGetNPC("Guide", guide));
  EXPECT_EQ(guide->Position(), Vector3(3, 0, 4));
  EXPECT_NEAR(guide->Forward().x, 1, 0.001f);
}

struct LockedRoom : StagePlay {};

TEST_P(LockedRoom, OpensWhenItsLastEnemyIsDead) {
  Begin();
  OnHost([] {
    AssetStore::Current().AddData("Cells", R"({ "Cell": { "class": "GameStageData", "size": [12, 7],
      "roomClearMandatory": true } })");
    AssetStore::Current().AddTemplate("Cell",
                                      R"({ "name": "Cell", "components": { "GameStage": { "data": "Cells/Cell" } },
      "children": [ { "template": "Floor/Hull", "components": { "TankHull": { "cells": [12, 7] } } },
        { "name": "Door", "components": { "GameStagePortal": {} } },
        { "position": [30, 0, 3], "components": { "EnemySpawner": {
          "spawnData": [{ "enemy": "template:Enemy/Mite" }, { "enemy": "template:Enemy/Mite" }] } } } ] })");
    GameStageManager::ChangeStageTo(AssetStore::Load<GameStage>("Cell"), false);
  });
  for (int left = 2; left > 0; --left) {
    ASSERT_TRUE(AllCount<EnemyBehaviour>(left));
    room.StepSeconds(1.5f);
    OnHost([] {
      EXPECT_FALSE(SceneManager::FindFirst<GameStagePortal>()->portalActiveFlag);
      SceneManager::FindFirst<EnemyBehaviour>()->Find<IDamageable>()->TryGetDamaged(99);
    });
    room.StepSeconds(2);
  }
  EXPECT_TRUE(OnHost([] { return SceneManager::FindFirst<GameStagePortal>()->portalActiveFlag; }));
}

INSTANTIATE_TEST_SUITE_P(, LockedRoom, testing::Values(Seat::Alone), NameOfSeat);

struct SharedStage : StagePlay {};

TEST_P(SharedStage, EveryPeerGetsTheHostsStageWithItsScatteredBelts) {
  Begin("Icehouse");
  const auto belts = [] {
    std::set<std::pair<int, int>> cells;
    for (const auto& belt : SceneManager::FindAll<PipeAssembler>()) cells.emplace(CellOf(*belt).x, CellOf(*belt).y);
    return cells;
  };
  EXPECT_EQ(OnMine([] { return StageDataVariable::Get()->CurrentGameStageData()->Name(); }), "Icehouse");
  EXPECT_FALSE(OnHost([] { return StageDataVariable::Get()->LockArena; })) << "the next battle chooses anew";
  EXPECT_EQ(OnMine(belts), OnHost(belts));
  EXPECT_EQ(OnMine(belts).size(), 11u);
}

TEST_P(SharedStage, ANameThatIsNoStageLeadsToTheFallBack) {
  room.AddGames(2);
  room.Join();
  OnHost([] { SceneManager::Load("GameplayScene"); });
  room.StepSeconds(0.5f);
  OnHost([] { SceneManager::FindFirst<StageNameNetwork>()->SentArenaName("../Belts/Belt"); });
  room.StepSeconds(0.5f);
  OnMine([] { SceneManager::Load("GameplayScene"); });
  room.StepSeconds(0.5f);
  EXPECT_EQ(OnMine([] { return GameStageManager::currentActiveStage()->Name(); }), GameStage::kFallBack);
}

INSTANTIATE_TEST_SUITE_P(, SharedStage, testing::Values(Seat::Client), NameOfSeat);

struct EveryStage : testing::TestWithParam<std::string> {};

/// Neither tank can fall, and each round brings one debuff more than the enemy deals. STAGE_ROUNDS, STAGE_PLAYERS and
/// STAGE_ENEMY make other trials of it.
TEST_P(EveryStage, ACrewKeepsFiringUnderFireAndLosesNothing) {
  const auto setting = [](const char* name, int usual) {
    return std::getenv(name) ? std::atoi(std::getenv(name)) : usual;
  };
  TestGame game(WithContent());
  ScriptedCrew crew(game, setting("STAGE_PLAYERS", 2));
  int shots = 0, repairs = 0;
  LoadData<GameEvent>("EventTrigger/Gameplay/Trigger_Gameplay_Floor_Repaired")->RegisterOnRaise([&] { ++repairs; });
  VariableGetter::GetEventAllyShoot()->RegisterOnRaise([&](Shared<ItemResourceInstanceData>) { ++shots; });
  VariableGetter::GetDifficultyData()->ForceBattleDifficulty(1);
  TankData::GetEnemyTank()->SetTank(std::getenv("STAGE_ENEMY") ? std::getenv("STAGE_ENEMY") : "Dune Skipper");
  ForceStage(GetParam());
  SceneManager::Load("GameplayScene");
  bool hasBegun = false;
  VariableGetter::GetGameplayStartTrigger()->RegisterOnRaise([&] { hasBegun = true; });
  ASSERT_TRUE(crew.PlayUntil([&] { return hasBegun; }, 30));
  TankData::GetTankMaxHealth(false)->SetValue(1000);  // late in a battle one hit takes a hundred
  const List<BeltHome> belts = BeltHome::OfAllBelts();

  for (int round = 0; round < setting("STAGE_ROUNDS", 1); ++round) {
    shots = 0;
    TankData::GetTankMaxHealth(true)->SetValue(9999);
    TankData::GetTankHealth(true)->SetValue(9999);
    Afflict(std::array{"Freeze", "Burn", "Corrosive", "Ink"}[round % 4]);
    crew.PlayUntil(
        [&] {
          if (TankData::GetTankHealth(false)->Value() < 600) TankData::GetTankHealth(false)->SetValue(750);
          return round == 0 && shots >= 3;  // the first round is a short one
        },
        60);
    EXPECT_GT(shots, 0) << "in round " << round;
    std::printf("%d ", shots);
  }
  std::printf("shots in %s, %d repairs of the floor\n", GetParam().c_str(), repairs);
  EXPECT_FALSE(belts.Any([](const BeltHome& home) { return !home.belt; }));
  EXPECT_TRUE(SceneManager::FindFirst<ThrowWeapon>());
}

// Nobody steps over a belt, so a line that ran from wall to wall would shut heroes and boarders out of a part.
// Those that can be carried begin where chance puts them.
struct EveryStageAndLuck : testing::TestWithParam<std::tuple<std::string, int>> {};

TEST_P(EveryStageAndLuck, EveryFreeCellCanBeWalkedToRoundTheLineAndAllMachines) {
  using Grid = ItemGridPositionManager;
  const auto& [stage, luck] = GetParam();
  TestGame game(WithContent(luck));
  ScriptedPlayer player(game);
  ForceStage(stage);
  SceneManager::Load("GameplayScene");
  TankData::GetAllyTank()->SetTank(TankVariable::DefaultTank());
  Copy(AssetStore::Load<SceneObject>("Modifier/Loader"));
  for (const bool isEnemy : {false, true})
    SceneManager::KeepAcrossLoads(ModifierController::TryGetActiveController(isEnemy)->GetObject());
  for (const char* machine : {"PowerBuff", "Dodge", "EnhancedDefense", "Rockets", "AutoCannon"})
    VariableGetter::GetAddModifierTrigger()->Raise(machine);
  game.StepSeconds(5);
  ASSERT_GE(SceneManager::FindAll<HitSwitchController>().Count(), 3);
  List<Vector3> starts{SceneManager::FindFirst<CharacterView>()->Position()};
  for (const Ref<Portal>& portal : *Portal::activePortals)
    starts.Add(portal->Position() + portal->GetObject().Forward() * Grid::CellSize());
  const auto scrap = AssetStore::Load<GrabableComponent>("ProjectileScrap/BasicScrap");
  for (const Vector2Int& cell : Grid::GetAllEmptyTilePositions({.allowOnGrabable = true})) {
    const Vector3 goal = NavMesh::SamplePosition(Grid::GetWorldPositionByGrid(cell), 3).position;
    EXPECT_TRUE(starts.Any([&](const Vector3& start) {
      return NavMesh::CalculatePath(NavMesh::SamplePosition(start, 3).position, goal).status ==
             NavMeshPathStatus::Complete;
    })) << "Nobody can walk to cell ["
        << cell.x << ", " << cell.y << "]: what fills the floor shuts it in. Move that, or the belts beside it.";
    const bool isSolid = Grid::GetPuttinItemOnPositionInfo(cell, scrap) == GridItemOverlapResult::reflected;
    EXPECT_FALSE(isSolid && GrabableComponent::GetGrabablesOnPosition(Grid::GetWorldPositionByGrid(cell), {}).IsEmpty())
        << "Something fills cell [" << cell.x << ", " << cell.y << "], which the stage's data doesn't list as blocked.";
  }
}

/// All on which tanks fight, so that a new one is tried without being listed.
std::vector<std::string> Floors() {
  std::vector<std::string> floors;
  for (const auto& item : std::filesystem::directory_iterator("content/templates/StageData")) {
    const std::string name = item.path().stem();
    if (!name.starts_with("Hulk_") && name != "OpeningYard" && name != GameStage::kFallBack) floors.push_back(name);
  }
  std::ranges::sort(floors);
  return floors;
}

const auto kStages = testing::ValuesIn(Floors());
INSTANTIATE_TEST_SUITE_P(, EveryStage, kStages, [](const auto& stage) { return stage.param; });
INSTANTIATE_TEST_SUITE_P(, EveryStageAndLuck, testing::Combine(kStages, testing::Values(1, 8001, 12001)),
                         [](const auto& trial) {
                           return std::get<0>(trial.param) + std::to_string(std::get<1>(trial.param));
                         });

}  // namespace
}  // namespace gearlock
