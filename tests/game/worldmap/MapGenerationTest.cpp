/*
 * Checks world map generation by building maps from real and made-up mission data and then driving
 * over them. Most tests set the mission and the unlock lists first, since the generators draw from
 * both, then seed the random source and let the generator fill the fixture's shared map. The
 * larger tests next walk over the cells, taking each event out as it is checked or counted, and
 * last follow every fork with the path finder. That order matters, because the path finder halts
 * at events and enemies. The smaller tests call the path finder, the enemy generator or the cell
 * model directly on a few hexes.
 */
#include "engine/render/SpriteRenderer.h"
#include "game/data/definitions/NPCData.h"
#include "game/data/definitions/TankVariable.h"
#include "game/data/registry/PlayerDataSet.h"
#include "game/data/registry/SaveGameExtension.h"
#include "game/data/save/SaveGameFlagVariable.h"
#include "game/data/save/SaveGameStringsVariable.h"
#include "game/worldmap/decoration/WorldMapDecorationManager.h"
#include "game/worldmap/generation/WorldMapEnemyFilter.h"
#include "game/worldmap/generation/WorldMapEnemyGenerator.h"
#include "game/worldmap/generation/WorldMapGenerator.h"
#include "game/worldmap/generation/WorldMapPCGenerator.h"
#include "game/worldmap/model/HexCoordinates.h"
#include "game/worldmap/model/WorldMapCellModel.h"
#include "game/worldmap/model/WorldMapECellType.h"
#include "game/worldmap/model/WorldMapEventModel.h"
#include "game/worldmap/model/WorldMapModel.h"
#include "game/worldmap/model/WorldMapPathFinder.h"
#include "game/worldmap/view/WorldMapView.h"
#include "tests/game/worldmap/Journey.h"
#include "tests/support/TestGame.h"

namespace gearlock {

namespace {

/// GEARLOCK_MAP_SEEDS=1000 tries so many maps of each kind.
int SeedCount(int usual) {
  // getenv gives null for an unset variable, and a string must not be built from null, so an empty
  // text takes its place and the usual count is handed along as the fallback.
  const char* wanted = std::getenv("GEARLOCK_MAP_SEEDS");
  return ReadInt(wanted ? wanted : "", usual);
}

// Members are built in the order of their declaration, so the game exists before the map model,
// and both exist before the constructor's body loads the scene. They go in reverse order, so this
// reference to the map is released while the game still stands.
struct MapGenerationTest : testing::Test {
  MapGenerationTest() {
    UnlockTheRoad();
    // Tests fetch the generators and the view by the object name "Map". The view's two parents are
    // given by name as well, so the names of the children must match those in the component data.
    game.Load(R"([ { "name": "Map", "children": [{ "name": "Cells" }, { "name": "Events" }], "components": {
      "WorldMapGenerator": { "_mapProceduralGenerator": "." }, "WorldMapPCGenerator": {},
      "WorldMapView": { "_gridParent": "Cells", "_eventsParent": "Events" } } } ])");
  }

  void Pave(const List<Vector2Int>& hexes) {
    // The lookup's result is used at once, so this relies on GetCellData giving a cell for a hex
    // that has not been touched before.
    for (const Vector2Int hex : hexes) map->Cells().GetCellData(hex)->SetType(WorldMapECellType::Road);
  }

  /// Drives every way that players can choose. Gives the first fault that it meets.
  std::string DriveEveryRoad(Vector3Int from, WorldDirection way, List<Vector3Int>& forksSeen) {
    // Works on a copy with the wanted way moved to the front. Removing it first keeps it from
    // being listed twice: for East, the order NorthEast, East, SouthEast becomes East, NorthEast,
    // SouthEast.
    List<WorldDirection> priority = eastwards;
    priority.Remove(way);
    priority.Insert(0, way);
    const PathResult path = WorldMapPathFinder().PathMovement(*map, from, priority);
    // Must come before the uses of Last() below, which need at least one cell in the path.
    if (path.Paths.IsEmpty()) return "no way on";
    const HexCoordinates stop = path.Paths.Last()->Coordinate;
    // The path finder starts from three coordinates that add up to zero, while a stop is written
    // with x and z alone. The stop {3, 0} becomes the start (3, -3, 0).
    const Vector3Int place(stop.x, stop.Y(), stop.z);
    // With no branch to choose, the road has ended. That is right only on a cell marked as an
    // edge; elsewhere the player would be stuck.
    if (path.BranchDirection.IsEmpty()) return path.Paths.Last()->IsEdge ? "" : "a dead end at " + stop.ToString();
    // Roads that part can meet again, so a fork may be reached in several ways. Its branches are
    // followed just the first time, which keeps the work from doubling at each fork.
    if (forksSeen.Contains(place)) return "";
    forksSeen.Add(place);
    for (const WorldDirection next : path.BranchDirection)
      if (const std::string fault = DriveEveryRoad(place, next, forksSeen); !fault.empty()) return fault;
    return "";
  }

  const List<WorldDirection> eastwards{WorldDirection::NorthEast, WorldDirection::East, WorldDirection::SouthEast};
  TestGame game{WithContent()};
  Shared<WorldMapModel> map = Make<WorldMapModel>();
};

// The first text of the pair names the shape asset, the second the biome that the section is set
// in.
struct ShippedShapeTest : MapGenerationTest, testing::WithParamInterface<std::pair<std::string, std::string>> {};

TEST_P(ShippedShapeTest, EveryRoadLeadsToTheBossAndEveryEventHasItsContent) {
  const auto [name, biome] = GetParam();
  const auto shape = AssetStore::Load<WorldMapPCGSetting>("World/PCGSetting/Shape_" + name);
  SetMission(R"("Biomes": [{ )" + Section(biome, name) + " }]");
  VariableGetter::GetActivePlayerDataSet()->Add(VariableGetter::GetPlayerData(1));
  SaveGameExtension::GetUnlockedMapPattern()->SetBothViews({});  // trees take most of the time
  SaveGameExtension::GetUnlockedNPCs()->SetBothViews(
      LoadData<StringsVariable>("Variable/Startstate/Variable_Starting_NPCs")->Values);
  for (int seed = 0; seed < SeedCount(40); ++seed) {
    SCOPED_TRACE(seed);
    // Seeding right before generation lets a failing map be built again from the seed in the
    // trace.
    Random::Current().Seed(seed);
    game.Get<WorldMapGenerator>("Map").NewMap();
    // Has to run before the loop below, which takes events off the cells; the first stop could
    // otherwise no longer show its relic trigger.
    const PathResult first = WorldMapPathFinder().PathMovement(*map, map->GetTankCellPosition(), eastwards);
    ASSERT_TRUE(first.Events.As<WorldMapRelicTriggerModel>()) << "for a lone player";
    int enemies = 0, bosses = 0, merchants = 0, mechanics = 0;
    for (const Shared<WorldMapCellModel>& cell : map->Cells().WorldHexes()) {
      if (cell->EventDetail.EventProbalityNames.IsEmpty()) continue;
      ASSERT_TRUE(cell->CellEvent && cell->IsRoad());
      // Takes the event out of the cell while keeping it alive for the checks. Left in place,
      // enemies would halt the drive at the end of the round.
      const Shared<WorldMapEventModel> event = std::exchange(cell->CellEvent, nullptr);
      if (const auto visit = event.As<WorldMapNPCEventModel>(); visit && visit->GetNPC()) {
        ASSERT_TRUE(visit->GetNPC()->Biomes.Contains(biome)) << visit->NPCId();
        // A mechanic is also an NPC event, so the narrower type is asked for, and the rest count
        // as merchants.
        ++(event.As<WorldMapMechanicEventModel>() ? mechanics : merchants);
      }
      if (const auto enemy = event.As<WorldMapEnemyEventModel>()) {
        ASSERT_TRUE(TankVariable::Get(enemy->EnemyId())->ValidBiome().Contains(biome));
        ASSERT_TRUE(SaveGameExtension::GetUnlockedEnemies()->Exist(enemy->EnemyId()));
        ASSERT_EQ(enemy->LevelModifier(), "") << "no faction has any power yet";
        // Extra reward and extra difficulty come together: neither may be above zero without the
        // other.
        ASSERT_EQ(enemy->RewardValueAddition() > 0, enemy->DifficultyAddition() > 0);
        ASSERT_GT(enemy->DropProjectileCount + enemy->DropModCount, 0);
        ++enemies;
        bosses += enemy->IsBoss();
      }
    }
    ASSERT_EQ(bosses, 1);
    // The boss is counted among the enemies too, hence strictly greater: a minimum of 2 asks for
    // at least 3 here, the boss and two others.
    ASSERT_GT(enemies, shape->minimumEnemyEncountered);
    ASSERT_GE(merchants, shape->merchantOnDefaultRouteCount);
    ASSERT_GE(mechanics, shape->mechanicOnDefaultRouteCount);
    List<Vector3Int> forks;
    ASSERT_EQ(DriveEveryRoad(map->GetTankCellPosition(), WorldDirection::East, forks), "");
    // Without a fork the drive above would have tried a single road and proved little about
    // branches.
    ASSERT_FALSE(forks.IsEmpty());
    game.Step();
  }
}

// Three pairs at the usual 40 seeds make 120 maps.
INSTANTIATE_TEST_SUITE_P(Shapes, ShippedShapeTest,
                         testing::Values(std::pair("Short", "snow"), std::pair("Normal", "desert"),
                                         std::pair("Long", "forest")));

/// With no more unlocked than a new player has, and with the view, which adds cells of its own.
TEST_F(MapGenerationTest, EveryMissionLeadsOverEachOfItsBossesAndHasAllItsEnemies) {
  WorldMapGenerator& generator = game.Get<WorldMapGenerator>("Map");
  WorldMapView& view = game.Get<WorldMapView>("Map");
  // Each new section has to be added to the model as it is created, or the loop below would not
  // get to the final section.
  generator.OnSectionCreated += [&] { map->AddGeneratedSection(); };
  SaveGameExtension::GetUnlockedEnemies()->SetBothViews(
      LoadData<StringsVariable>("Variable/Startstate/Variable_Starting_Enemies")->Values);
  SaveGameExtension::GetUnlockedMapPattern()->SetBothViews({});
  const List<Ref<MissionSingle>> missions = AssetStore::LoadFolder<MissionSingle>("Missions");
  // An empty folder would give zero rounds and a test that passes without checking a thing.
  ASSERT_GE(missions.Count(), 10);
  // Goes through the missions in turn. With 10 missions and a seed count of 2 there are 20 rounds,
  // and round 13 takes the mission at index 3.
  for (int round = 0; round < SeedCount(1) * missions.Count(); ++round) {
    const Ref<MissionSingle> mission = missions[round % missions.Count()];
    SCOPED_TRACE(fmt::format("{}, round {}", mission->Name(), round));
    VariableGetter::GetCurrentMission()->SetMissionData(mission->Mission);
    // Map and view are used again in each round, so both are set up afresh before the next mission
    // is generated.
    map->Init();
    view.Init(nullptr);
    // The view is given the map after the first section and again after each further one, the
    // final one included, so that the tile check below finds an object for every cell.
    for (generator.NewMap(), view.Init(map); !map->IsFinalSection(); view.Init(map)) generator.NewSection();

    int bosses = 0;
    for (const Shared<WorldMapCellModel>& cell : map->Cells().WorldHexes()) {
      // Holds in both directions: a cell with event names must be a road with an event, and a cell
      // without names must not be.
      ASSERT_EQ(cell->CellEvent && cell->IsRoad(), !cell->EventDetail.EventProbalityNames.IsEmpty())
          << cell->GetAllProbability();
      ASSERT_TRUE(cell->ObjectTransform && cell->ObjectTransform->FindBelow<SpriteRenderer>())
          << "no tile at " << cell->Coordinate.ToString();
      // The exchange stands on the left of && so that it runs for every cell. The other way round,
      // only edge cells would lose their events, and the rest would halt the drive.
      bosses += std::exchange(cell->CellEvent, nullptr) && cell->IsEdge;
    }
    // One boss on an edge cell for each section of the mission.
    ASSERT_EQ(bosses, mission->GetMissionLenght());
    // The road runs on past the last boss to the section's edge position. DriveEveryRoad accepts
    // an end only on an edge cell, so that one is marked here.
    map->Cells().GetCellData(map->Cells().GetCurrentSectionEdgePosition())->IsEdge = true;
    List<Vector3Int> forks;
    ASSERT_EQ(DriveEveryRoad(map->GetTankCellPosition(), WorldDirection::East, forks), "");
    game.Step();
  }
}

TEST_F(MapGenerationTest, TheRouteHoldsWhatItsShapeAsksForAndABranchOffersBattlesAndRewards) {
  using Type = WorldMapPCGNodeType;
  // Length 2 has weight 1 and length 3 weight 0, so branches should be two nodes long.
  AssetStore::Current().AddData("Test", R"({ "Shape": { "class": "WorldMapPCGSetting", "minimumEnemyEncountered": 2,
    "idealBranchCountFromSafe": 1, "branchLengthChance": [[2, 1], [3, 0]] } })");
  WorldMapPCGenerator& generator = game.Get<WorldMapPCGenerator>("Map");
  generator.SetBiome("forest",
                     WorldMapPCGCustomSetting{.PCGShapeSetting = AssetStore::Load<WorldMapPCGSetting>("Test/Shape")});
  constexpr int kGraphs = 500;
  int inARow = 0;
  for (int i = 0; i < kGraphs; ++i) {
    const Shared<WorldMapPCGData> graph = generator.GenerateMap(8, 3);
    std::string route;
    for (int column = 0; column < 8; ++column)
      route += graph->RouteNode(column).nodeType == Type::enemyWeak ? "x" : "-";
    // The first battle is in column 1 and the second in column 2 or 3, so the two asked for are
    // adjacent or one column apart.
    ASSERT_TRUE(route == "-xx-----" || route == "-x-x----") << route;
    inARow += route[2] == 'x';

    int nodes = 0, battles = 0, rewards = 0;
    for (const WorldMapPCGNode* node : graph->GetAllActiveNodes()) {
      // Nodes of the main route were judged above; what remains belongs to branches.
      if (node->isSaveRoute) continue;
      const bool isBattle = node->nodeType == Type::enemyWeak || node->nodeType == Type::enemyStrong;
      ++nodes;
      ++(isBattle ? battles : rewards);
    }
    if (nodes == 0) continue;  // no way led back in time
    ASSERT_GE(nodes, 2);
    ASSERT_GT(battles, 0);
    ASSERT_GT(rewards, 0);
  }
  // Between 65 and 135 of the 500 graphs may have their two battles in a row. The double keeps
  // this from being a whole-number division.
  EXPECT_NEAR(inARow / double{kGraphs}, 0.2, 0.07);
}

TEST_F(MapGenerationTest, ASectionsEnemiesAreItsOwnAndOneStepEasierWithAFactionsPower) {
  const std::string section =
      "{ " + Section("forest", "Short") +
      R"(, "_overrideUnlockedEnemies": [{ "Value": "Hive" }], "_isUnlockEnemyOverrideExclusive": true,
    "_isOverrideBoss": true, "_overrideBoss": { "Value": "Thornback" }, "_bossAIDifficultyAddition": 2 })";
  // The same section is used twice, so the overrides are also tested in a section made by
  // NewSection.
  SetMission(fmt::format(R"("Biomes": [{0}, {0}])", section));
  SaveGameExtension::GetGameFlags()->SetFlag("Red_Milestone_1", true);
  // Unlocks the boss's own relics, so that it has some to drop for the last check.
  SaveGameExtension::GetUnlockedRelics()->SetBothViews(TankVariable::Get("Thornback")->ModDrops());
  double hard = 0, powers = 0;
  int relicsOfBosses = 0;
  for (int seed = 0; seed < 20; ++seed) {
    Random::Current().Seed(seed);
    game.Get<WorldMapGenerator>("Map").NewMap();
    game.Get<WorldMapGenerator>("Map").NewSection();
    for (const Shared<WorldMapCellModel>& cell : map->Cells().WorldHexes()) {
      const auto enemy = std::exchange(cell->CellEvent, nullptr).As<WorldMapEnemyEventModel>();
      if (!enemy) continue;
      ASSERT_EQ(enemy->EnemyId(), enemy->IsBoss() ? "Thornback" : "Hive");
      const bool hasPower = !enemy->LevelModifier().empty();
      if (enemy->IsBoss()) {
        ASSERT_EQ(enemy->DifficultyAddition(), 2);
        relicsOfBosses += enemy->DropModCount;
      } else {
        // A power takes the place of one step of difficulty. Where the cell asks for 2, an enemy
        // with a power has an addition of 1 and one without has 2.
        ASSERT_EQ(enemy->DifficultyAddition() + hasPower, cell->EventDetail.EventDifficultyAddition);
        // The sum is taken before the comparison, which adds the traded step back. Index 0 with a
        // power counts, as it had a step to give; index 0 without one does not.
        hard += enemy->OverrideAIIndex() + hasPower > 0;  // the easiest have no step to give
        powers += hasPower;
      }
    }
    game.Step();
  }
  EXPECT_NEAR(powers / hard, 0.5, 0.2);
  EXPECT_GT(relicsOfBosses, 0);
}

TEST_F(MapGenerationTest, AMissionMeetsEachTankThatFitsBeforeAnyComesAgain) {
  SetMission(R"("Biomes": [{ )" + Section("forest", "Short") + " }]");
  SaveGameExtension::GetUnlockedEnemies()->SetBothViews(
      LoadData<StringsVariable>("Variable/World/Variable_World_Section_Enemy")->Values);
  const auto fitting =
      WorldMapEnemyFilter::FilterEnemyByBiome("forest", 0, WorldMapEnemyFilter::GetFilteredNormal(0, 0));
  // With a single fitting tank, the check for repeats could not fail.
  ASSERT_GT(fitting.Count(), 1);
  WorldMapEnemyGenerator enemies({"forest"});
  std::set<std::string> met;
  // Draws as many times as there are fitting tanks. A tank that came twice would leave the set
  // smaller than the number of draws.
  for (int i = 0; i < fitting.Count(); ++i) met.insert(enemies.TryGetRandomEnemy(false, false, 0, 0)->GetID());
  EXPECT_EQ(met.size(), fitting.Count());
  // Each has been met by now, and a further draw must still give an enemy.
  EXPECT_TRUE(enemies.TryGetRandomEnemy(false, false, 0, 0));
}

TEST_F(MapGenerationTest, EnemiesDropWhatTheMissionHasHadLeastOfAndHarderOnesMore) {
  AssetStore::Current().AddData("Game/Variable/Tank", R"({
    "Shots": { "class": "StringsVariable", "Values": ["EmberShell", "IceSpike", "ThornBall"] },
    "Relics": { "class": "StringsVariable", "Values": ["Grease", "Rivets", "Plating"] },
    "Machines": { "class": "StringsVariable", "Values": ["Rockets"] },
    "Dummy": { "class": "TankVariable", "_projectileDrops": ["Game/Variable/Tank/Shots"],
      "_modDrops": ["Game/Variable/Tank/Relics"], "_machineDrops": ["Game/Variable/Tank/Machines"] } })");
  SaveGameExtension::GetUnlockedRelics()->SetBothViews({"Grease", "Rivets", "Plating", "Rockets"});
  WorldMapEnemyGenerator enemies;
  const auto drop = [&](bool isLastBoss, int addition, WorldMapEnemyGenerator::AllowedDrops allowed = {}) {
    const EnemyDrop given = enemies.GetDropType(*TankVariable::Get("Dummy"), isLastBoss, addition, allowed);
    // Writes a drop as projectile count, mod count and an M for a machine: "02" is two mods and no
    // projectile, "10M" a single projectile count with the machine mark.
    return fmt::format("{}{}{}", given.projectileCount, given.modCount, given.isMachine ? "M" : "");
  };
  // All calls share one generator, which remembers what it has handed out. The expected values
  // therefore hold only in this order, and a call added in between can shift the later ones.
  EXPECT_EQ(drop(true, 0), "10");
  EXPECT_EQ(drop(false, 1), "11");
  EXPECT_EQ(drop(false, 3), "02");
  EXPECT_EQ(drop(false, 0, {false, false, false}), "10");
  for (const char* next : {"10", "01", "10M", "10"}) EXPECT_EQ(drop(false, 0), next);
}

TEST_F(MapGenerationTest, ADrawnSectionJoinsTheRoadsBeforeAndAfterItInAnyRow) {
  const std::string drawn = R"({ "_type": "By Map", "_selectedMap": "Toll Road" })";
  const std::string generated = "{ " + Section("forest", "Short") + " }";
  // Drawn and generated sections take turns, so each kind has to join on to the other.
  SetMission(fmt::format(R"("Biomes": [{0}, {1}, {0}, {1}])", drawn, generated));
  SaveGameExtension::GetUnlockedMapPattern()->SetBothViews({});
  WorldMapGenerator& generator = game.Get<WorldMapGenerator>("Map");
  for (int seed = 0; seed < SeedCount(12); ++seed) {
    SCOPED_TRACE(seed);
    Random::Current().Seed(seed);
    generator.NewMap();
    // NewMap has already made the first section, so three more complete the four.
    for (int section = 1; section < 4; ++section) generator.NewSection();
    EXPECT_EQ(map->Cells().GetCellData({11, 0})->TileSpriteOverride, "water");
    int hidden = 0, queries = 0;
    for (const Shared<WorldMapCellModel>& cell : map->Cells().WorldHexes()) {
      const Shared<WorldMapEventModel> event = std::exchange(cell->CellEvent, nullptr);
      // Compares the whole text, line break included, so a cell that lists a second name does not
      // count.
      hidden += event && cell->GetAllProbability() == "BadModifier\n";
      queries += event && cell->GetAllProbability() == "Query\n";
    }
    EXPECT_EQ(hidden, 2);
    EXPECT_EQ(queries, 2);
    List<Vector3Int> forks;
    ASSERT_EQ(DriveEveryRoad(map->GetTankCellPosition(), WorldDirection::East, forks), "");
    game.Step();
  }
}

TEST_F(MapGenerationTest, NothingStandsBetweenTheRoadsEndAndWhatAMissionLeadsTo) {
  const Ref<WorldMapDecorationManager> decorations = WorldMapDecorationManager::Instance();
  for (const Ref<MissionSingle>& mission : AssetStore::LoadFolder<MissionSingle>("Missions")) {
    if (!mission->Mission->HasMissionItem()) continue;
    // Placed anew for each mission, since the one before should have been cleared away.
    decorations->Place("Pine", {1, 0});
    mission->Mission->MissionItem().EnterSetupPhase({});
    game.Step(3);
    EXPECT_FALSE(decorations->GetDecoOnPos({1, 0})) << mission->Name();
  }
}

TEST_F(MapGenerationTest, ATankBringsItsGroundAndLeavesTheRoadAlone) {
  // The road must be there before the patch is applied, as the patch can only spare a cell that is
  // already a road.
  Pave({{0, 1}});
  WorldMapPCGenerator::ApplyCellWithGridPatch(map->Cells(), TankVariable::Get("Avalanche")->GridPatchData(), {});
  EXPECT_EQ(map->Cells().GetCellData({0, -1})->TileSpriteOverride, "glacier");
  EXPECT_EQ(map->Cells().GetCellData({0, 1})->TileSpriteOverride, "");
}

TEST_F(MapGenerationTest, TheTankStopsAtRealForksOnEventsAndBeforeEnemies) {
  // A stub of one cell at (1, 0), a fork at (3, 0).
  Pave({{0, 0}, {1, 0}, {1, 1}, {2, 0}, {3, 0}, {4, 0}, {5, 0}, {6, 0}, {3, 1}, {3, 2}, {3, 3}});
  const auto coin = Make<WorldMapCoinEventModel>(0, HexCoordinates{3, 2});
  map->Cells().GetCellData({3, 2})->SetEvent(coin);
  map->Cells().GetCellData({6, 0})->SetEvent(Make<WorldMapEnemyEventModel>(0, HexCoordinates{6, 0}, 0));
  WorldMapPathFinder finder;
  const auto stop = [&](Vector3Int from, const List<WorldDirection>& priority) {
    return finder.PathMovement(*map, from, priority).Paths.Last()->Coordinate;
  };

  // The side cell at (1, 1) does not stop the tank at (1, 0); it drives on to (3, 0), where the
  // road truly parts.
  EXPECT_EQ(stop({0, 0, 0}, eastwards), (HexCoordinates{3, 0}));
  // Reads the result kept from the call just above, so no other path may be asked for in between.
  EXPECT_EQ(finder.LastResult.BranchDirection, (List<WorldDirection>{WorldDirection::NorthEast, WorldDirection::East}));
  // Heading east, the tank halts at (5, 0), one cell short of the enemy at (6, 0).
  EXPECT_EQ(stop({3, -3, 0}, {WorldDirection::East, WorldDirection::NorthEast}), (HexCoordinates{5, 0}));
  // Heading north-east raises the second coordinate: the tank passes (3, 1) and halts on the coin
  // itself at (3, 2).
  EXPECT_EQ(stop({3, -3, 0}, eastwards), (HexCoordinates{3, 2}));
  // Once executed, the coin no longer halts the tank, which then reaches the end of the branch.
  coin->Execute();
  EXPECT_EQ(stop({3, -3, 0}, eastwards), (HexCoordinates{3, 3}));
}

TEST_F(MapGenerationTest, ASectionIsFollowedByItsBandOfRoad) {
  Pave({{20, 0}});
  map->Cells().AddIntersectionCells(nullptr);
  EXPECT_EQ(map->Cells().GetCurrentSectionEdgePosition(), Vector2Int(30, 0));
  // The first two are the south-east and north-east neighbours of the last road cell, the other
  // two lie one step further out.
  for (const Vector2Int hex : {Vector2Int(21, -1), {20, 1}, {22, -2}, {20, 2}})
    EXPECT_TRUE(map->Cells().GetCellData(hex.x, hex.y, false));
  // The one paved cell and a band of ten by eleven cells make 111.
  EXPECT_EQ(map->Cells().WorldHexes().Count(), 1 + 10 * 11);
}

}  // namespace

}  // namespace gearlock
