/*
 * Checks how a host hands its world map to two clients, from the batched tile data through the
 * clients' rebuild and their reports to the opening of the curtain. The fixture runs three games
 * in one room, with game 0 as host and games 1 and 2 as clients. Tests act inside one game through
 * room.On and then step the room, because messages between games take time to arrive. For the
 * rebuild the order matters: the host's data has to reach a client before that client is allowed
 * to build. The later tests cover what follows the opening: the tank's entry, music, battles,
 * scene changes and the end of the session.
 */
#include "engine/audio/Audio.h"
#include "engine/render/Camera.h"
#include "game/battle/view/TankController.h"
#include "game/core/AssetPath.h"
#include "game/core/events/GameEvent.h"
#include "game/data/registry/VariableGetter.h"
#include "game/replication/WorldMapTankBehaviorRPC.h"
#include "game/session/matchmaking/NetworkSceneTransition.h"
#include "game/session/spawn/BatchedPrefabNetworkInstantiator.h"
#include "game/session/spawn/BatchedPrefabNetworkInstantiatorManager.h"
#include "game/session/spawn/PrefabDatabase.h"
#include "game/session/spawn/PrefabNetworkInstantiator.h"
#include "game/worldmap/model/WorldMapCellVariable.h"
#include "game/worldmap/view/WorldMapController.h"
#include "tests/game/worldmap/Journey.h"
#include "tests/support/TestRoom.h"

namespace gearlock {
namespace {

using Manager = BatchedPrefabNetworkInstantiatorManager;

/// A host and two clients with one database of map tiles.
struct WorldMapHandOverTest : testing::Test {
  // The templates are in place before the games join, and only game 0 loads the spawner. The
  // clients therefore get their manager and handler from the host, and the closing steps give
  // these objects time to arrive.
  WorldMapHandOverTest() {
    room.AddGames(3, [] {
      AssetStore& store = AssetStore::Current();
      store.AddTemplate("Tile", R"({ "name": "Tile" })");
      store.AddTemplate("Tree", R"({ "name": "Tree" })");
      // The place in prefabList is the index that travels in a batch: Tile is 0 and Tree is 1.
      // HostTree below carries _index 1, so the clients build a Tree for it. Reordering the list
      // changes what they build.
      store.AddData("",
                    R"({ "Tiles": { "class": "PrefabDatabase", "prefabList": ["template:Tile", "template:Tree"] } })");
      store.AddTemplate("HostTree", R"({ "name": "Tree", "components": {
        "BatchedPrefabNetworkInstantiator": { "_databaseUsed": "Tiles", "_index": 1 } } })");
      store.AddTemplate("Parent",
                        R"({ "name": "Parent", "components": { "NetworkObject": {}, "ParentNetworkedObject": {} } })");
      store.AddTemplate("Manager", R"({ "name": "Manager", "components": { "NetworkObject": {},
        "BatchedPrefabNetworkInstantiatorManager": { "_databaseUsed": "Tiles", "_parentTemplate": "template:Parent" } } })");
      store.AddTemplate("Handler", R"({ "template": "Session/SceneTransitionHandler",
        "components": { "NetworkSceneTransition": { "_mapPrefabDatabases": ["Tiles"] } } })");
      store.AddTemplate("Relay",
                        R"({ "name": "Relay", "components": { "NetworkObject": {}, "WorldMapTankBehaviorRPC": {} } })");
    });
    room.Join();
    room.On(0, [&] {
      room.Game(0).Load(R"([ { "name": "Spawner", "components": { "PrefabNetworkInstantiator": {
        "_spawnOnEnabled": true, "prefabsToInstantiate": ["template:Manager", "template:Handler"] } } } ])");
    });
    room.Step(20);
  }

  // Copies the tree on the host and sends nothing itself. A caller has to step the room before a
  // client can hold the data.
  Ref<SceneObject> Plant(const Vector3& position) {
    return room.On(0, [&] { return Copy(AssetStore::Load<SceneObject>("HostTree"), {.position = position}); });
  }
  // Lets one game build from the batch it holds. The first objects, and for a short or unreadable
  // batch the callback too, come within this call, so tests may check them without a step.
  void Allow(int game, Callback<void()> onFinished = {}) {
    room.On(game, [&] { Manager::Serving("Tiles")->SetAllowClientInstantiation(true, onFinished); });
  }
  Ref<SceneObject> Forest(int game) {
    return room.On(game, [] { return Manager::Serving("Tiles")->GetParentTransform(); });
  }
  // The claimed player may differ from the game that sends the report, which lets a test speak for
  // somebody else. Players count from one and games from zero, so an honest report from game 1
  // names player 2.
  void ReportBuilt(int game, PlayerRef claimed, bool isBuilt = true) {
    room.On(game,
            [&] { NetworkSceneTransition::Instance->RPC_ClientNotifyWorldInstantiated(claimed, isBuilt, "Tiles"); });
    room.Step(30);
  }
  // The callback adds to a counter instead of setting a flag, so a curtain that opened twice for
  // one wait would show.
  void AwaitCurtain() {
    room.On(0, [&] { NetworkSceneTransition::Instance->StartOpenWorldMapCurtain([this] { ++opened; }); });
  }

  void AddWorldMaps() {
    for (int game : {0, 1, 2})
      room.On(game, [&] {
        // The mission is set in the same game before its journey loads, so the map starts with a
        // forest section in all three games.
        SetMission(R"("Biomes": [{ )" + Section("forest", "Short") + " }]");
        room.Game(game).Load(R"([ { "template": "World/Journey" } ])");
      });
  }

  // Declared before the room and therefore destroyed after it, so a curtain callback that runs
  // while the room shuts down still finds its counter.
  int opened = 0;
  TestRoom room{{.delay = 0.05}};
};

// The templates name their database but no index. Loading Tree must still yield 1, its place in
// the list.
TEST(PrefabDatabase, TellsItsTemplatesTheirPlaces) {
  TestGame game;
  AssetStore& store = AssetStore::Current();
  for (const char* name : {"Tile", "Tree"})
    store.AddTemplate(name,
                      R"({ "components": { "BatchedPrefabNetworkInstantiator": { "_databaseUsed": "Tiles" } } })");
  store.AddData("", R"({ "Tiles": { "class": "PrefabDatabase", "prefabList": ["template:Tile", "template:Tree"] } })");
  EXPECT_EQ(AssetStore::Load<BatchedPrefabNetworkInstantiator>("Tree")->DatabaseEntryIndex(), 1);
}

// The callback has to come within Allow itself, since no step follows. Otherwise a client with a
// bad batch would hold up whoever waits for its map.
TEST_F(WorldMapHandOverTest, ABatchThatCantBeReadKeepsNobodyWaiting) {
  room.On(1, [] { Manager::Serving("Tiles")->SetClientsBatchedData({0xff}); });
  int finished = 0;
  Allow(1, [&] { ++finished; });
  EXPECT_EQ(finished, 1);
}

TEST_F(WorldMapHandOverTest, ClientsRebuildTheHostsObjectsTenAFrameOnceAllowed) {
  const Ref<SceneObject> first = Plant({10.3f, 5, -2.06f});
  Plant({0.3125f, 0, -0.4375f});
  for (int i = 0; i < 23; ++i) Plant({});
  room.Step(20);
  // The data has had time to arrive by now, but a client builds nothing before it is allowed to.
  EXPECT_EQ(Forest(1)->ChildCount(), 0);

  int finished = 0;
  // Of 25 objects ten appear within the call. The following frames bring 20 and then 25, and the
  // callback comes once, after the last of them.
  Allow(1, [&] { ++finished; });
  EXPECT_EQ(Forest(1)->ChildCount(), 10);
  EXPECT_EQ(finished, 0);
  room.Step(3);
  ASSERT_EQ(Forest(1)->ChildCount(), 25);
  EXPECT_EQ(finished, 1);
  EXPECT_EQ(Forest(1)->Child(0)->Name(), "Tree(Clone)");
  // Positions come back rounded to the nearest quarter, and the height is dropped: 10.3 is 41.2
  // quarters and becomes 41, or 10.25, while -0.4375 is -1.75 quarters and becomes -2, or -0.5.
  // The children keep the order in which they were planted.
  EXPECT_EQ(Forest(1)->Child(0)->Position(), Vector3(10.25f, 0, -2));
  EXPECT_EQ(Forest(1)->Child(1)->Position(), Vector3(0.25f, 0, -0.5f));

  // Removing one tree makes the host send a new batch. The next rebuild replaces the old objects;
  // if it added to them, 49 children would be here instead of 24.
  room.On(0, [&] { Destroy(first); });
  room.Step(20);
  Allow(1);
  room.Step(3);
  EXPECT_EQ(Forest(1)->ChildCount(), 24);
}

TEST_F(WorldMapHandOverTest, UnknownTemplatesAreSkippedAndBrokenBatchesBuildNothing) {
  // Index 200 lies beyond the two entries of the database and the second item is empty, so only
  // the last one, a Tile, can be built. The good items after a bad one must not be lost.
  const std::vector<uint8_t> bytes =
      BatchedSyncFormat{{BatchedSyncFormatItem{8, 8, 200}, std::nullopt, BatchedSyncFormatItem{8, 8, 0}}}.ToBinary();
  const auto send = [&](std::span<const uint8_t> batch) {
    room.On(0, [&] { Matchmaker::Instance->BroadcastNetworkPrefabBatchSpawnData(batch, "Tiles"); });
    room.Step(20);
    Allow(1);
  };
  // The same batch, one byte short. It must build nothing at all, not even the items that are
  // still whole.
  send(std::span(bytes).first(bytes.size() - 1));
  send(std::vector<uint8_t>{0xff, 0xff, 0xff, 0x7f});
  BatchedSyncFormat jungle;
  // Each of these entries would be valid alone, so only their number can be the reason for
  // refusing the batch. It goes straight to the client's manager and not through the host's
  // broadcast.
  for (int i = 0; i < 100'000; ++i) jungle.entries.Add(BatchedSyncFormatItem{8, 8, 1});
  room.On(1, [&] { Manager::Serving("Tiles")->SetClientsBatchedData(jungle.ToBinary()); });
  Allow(1);
  room.Step(20);
  EXPECT_EQ(Forest(1)->ChildCount(), 0);
  send(bytes);
  EXPECT_EQ(Forest(1)->ChildCount(), 1);
}

TEST_F(WorldMapHandOverTest, ABatchThatComesDuringALongRebuildReplacesItAfterwards) {
  const auto sendAndAllow = [&](int count, Callback<void()> onFinished) {
    BatchedSyncFormat batch;
    for (int i = 0; i < count; ++i) batch.entries.Add(BatchedSyncFormatItem{});
    room.On(0, [&] { Matchmaker::Instance->BroadcastNetworkPrefabBatchSpawnData(batch.ToBinary(), "Tiles"); });
    room.Step(10, 0.1f);
    Allow(1, onFinished);
  };
  std::vector<int> built;
  const auto note = [&] { built.push_back(Manager::Serving("Tiles")->GetParentTransform()->ChildCount()); };
  // At ten objects a frame, 700 take 70 frames. The second batch arrives and is allowed after
  // about ten of them, yet the first rebuild has to reach 700 and report before the second leaves
  // just its own 3.
  sendAndAllow(700, note);  // 7 s, with a keep-alive on the way
  sendAndAllow(3, note);
  room.Step(70, 0.1f);
  EXPECT_EQ(built, (std::vector{700, 3}));
}

TEST_F(WorldMapHandOverTest, TheCurtainOpensEverywhereAtTheHostsWordAlone) {
  AddWorldMaps();
  // The client calls first, while the curtain is still closed and the flag unset. After the host's
  // call nobody could tell whether the client's had an effect.
  for (int caller : {1, 0}) {
    room.On(caller, [] {
      NetworkSceneTransition::Instance->RPC_SetMapHasGenerated(true);
      NetworkSceneTransition::Instance->RPC_OpenWorldMapCurtain();
    });
    room.Step(20);
    for (int game : {0, 1, 2})
      room.On(game, [&] {
        EXPECT_EQ(!SceneManager::FindByName("Curtain"), caller == 0);
        EXPECT_EQ(static_cast<bool>(NetworkSceneTransition::Instance->MapHasGenerated), caller == 0);
      });
  }
}

TEST_F(WorldMapHandOverTest, AClientThatComesLateFindsTheMapOpenButWaitsForTheNextOne) {
  const auto isCurtained = [&] { return room.On(1, [] { return bool(SceneManager::FindByName("Curtain")); }); };
  room.On(0, [&] {
    room.Runner(0).Spawn(AssetStore::Load<SceneObject>("Relay"));
    NetworkSceneTransition::Instance->RPC_OpenWorldMapCurtain();
    // The move is sent before any game has a world map. A map that loads later must place the tank
    // at the end of the path, x = 6, and not at its start.
    WorldMapTankBehaviorRPC::OnHost()->SendMove({{3, 0, 0}, {6, 0, 0}}, {});
  });
  room.Step(20);
  AddWorldMaps();
  room.Step(5);
  EXPECT_FALSE(isCurtained());
  EXPECT_EQ(room.On(1, [] { return SceneManager::FindFirst<TankController>()->Position(); }), Vector3(6, 0, 0));

  // Imitates a battle: the client's map is switched off while the host announces the return, and
  // then comes back. The earlier opening must not count for this map, so the curtain is down
  // again.
  room.On(1, [] { WorldMapController::Instance->SetActive(false); });
  room.On(0, [] { NetworkSceneTransition::Instance->RPC_BattleToWorldMap(); });
  room.Step(20);
  room.On(1, [] { WorldMapController::Instance->SetActive(true); });
  room.Step(5);
  EXPECT_TRUE(isCurtained());
}

TEST_F(WorldMapHandOverTest, WhoComesAfterTheFirstBattleStillGetsTheTankAndWhatItBrings) {
  int equipped = 0;
  // Listens before the maps load, so no raise is missed. The count must be 1 after the first
  // opening and still 1 after the second.
  room.On(1, [&] { VariableGetter::GetAllyTankInitializedTrigger()->RegisterOnRaise([&] { ++equipped; }); });
  AddWorldMaps();
  room.Step(5);
  room.On(0, [] { NetworkSceneTransition::Instance->RPC_SetMapHasGenerated(true); });
  for (int battle : {1, 2}) {
    room.On(0, [] { NetworkSceneTransition::Instance->RPC_OpenWorldMapCurtain(); });
    room.Step(20);
    EXPECT_EQ(equipped, 1) << battle;
  }
}

TEST_F(WorldMapHandOverTest, ABattleThatCallsAGuestAwayFromTheTanksEntryLeavesNoTraceOnTheMap) {
  AddWorldMaps();
  // Puts the camera's name and the tank's parent into one string, so a single comparison shows
  // whether the entry has changed either of them.
  const auto look = [&] {
    return room.On(1, [] {
      return fmt::format("{} sees the tank below {}", Camera::Main()->Name(),
                         SceneManager::FindFirst<TankController>()->GetObject().Parent()->Name());
    });
  };
  const std::string usual = look();
  room.On(0, [] { NetworkSceneTransition::Instance->RPC_OpenWorldMapCurtain(); });
  // One second is long enough for the entry to have taken over and short enough for it to be still
  // running. The next check proves that, and then the map is switched off in the middle of it.
  room.StepSeconds(1);
  EXPECT_NE(look(), usual);
  room.On(1, [] { WorldMapController::Instance->SetActive(false); });
  room.On(0, [] { NetworkSceneTransition::Instance->RPC_BattleToWorldMap(); });
  room.Step(20);
  room.On(1, [] { WorldMapController::Instance->SetActive(true); });
  room.Step(5);
  EXPECT_EQ(look(), usual);
}

TEST_F(WorldMapHandOverTest, TheMusicFollowsASectionThatClientsHearOfAfterTheMapHasOpened) {
  room.On(0, [&] { room.Runner(0).Spawn(AssetStore::Load<SceneObject>("Relay")); });
  AddWorldMaps();
  const auto musicAfter = [&](const std::string& biome) {
    room.On(0, [&] { WorldMapTankBehaviorRPC::OnHost()->RPC_SetSection(2, biome, biome); });
    room.Step(20);
    return room.On(1, [] {
      const Shared<PlayingSound> music = Audio::Current().CurrentMusic();
      return music ? music->Id() : "";
    });
  };
  EXPECT_EQ(musicAfter("forest"), "");  // behind the curtain
  room.On(0, [] { NetworkSceneTransition::Instance->RPC_OpenWorldMapCurtain(); });
  // The opening and this section reach the client within the same steps, and the music has to stay
  // silent through them. Only the next forest section, 20 steps later, is heard.
  EXPECT_EQ(musicAfter("snow"), "");  // or a note of the last land's would be heard first
  room.Step(20);
  EXPECT_EQ(musicAfter("forest"), "BGM World forest");
  EXPECT_EQ(musicAfter("desert"), "BGM World desert");
}

TEST_F(WorldMapHandOverTest, TheVersusScreenEndsTheHostsChoiceOfArena) {
  room.On(0, [&] {
    room.Runner(0).Spawn(AssetStore::Load<SceneObject>("Relay"));
    WorldMapTankBehaviorRPC::Instance->ArenaInitiated = true;
  });
  for (int caller : {1, 0}) {
    room.On(caller, [] { NetworkSceneTransition::Instance->RPC_OpenVersusTransition(); });
    room.Step(20);
    // Game 2 is asked because it is neither of the callers, so the answer has travelled over the
    // network. The client's call leaves the flag set, and the host's clears it.
    EXPECT_EQ(room.On(2, []() -> bool { return WorldMapTankBehaviorRPC::Instance->ArenaInitiated; }), caller != 0);
  }
}

TEST_F(WorldMapHandOverTest, TheMapGoesWithTheSession) {
  AddWorldMaps();
  const auto cell = [&](bool makesIt) {
    // With makesIt the lookup creates a missing cell. The last check has to pass false, or it
    // would make the very cell whose absence it wants to prove.
    return room.On(1, [&] { return VariableGetter::GetWorldMapData()->GetCellData(2, 3, makesIt); });
  };
  ASSERT_TRUE(cell(true));
  room.On(0, [] { Matchmaker::Instance->CancelJoining(); });
  room.Step(30);
  EXPECT_FALSE(cell(false));
}

TEST_F(WorldMapHandOverTest, TheCurtainWaitsForEachClientsOwnReport) {
  // Client 2 reports and then takes it back, so it counts as unfinished. Client 1's word for
  // player 3 must not stand in for it either, and the curtain opens only at client 2's own new
  // report.
  ReportBuilt(2, {3});
  ReportBuilt(2, {3}, false);
  AwaitCurtain();
  ReportBuilt(1, {2});
  ReportBuilt(1, {3});
  EXPECT_EQ(opened, 0);
  ReportBuilt(2, {3});
  EXPECT_EQ(opened, 1);
}

// One client reports and the other leaves without a word. The wait must then end with the one
// report that can still come.
TEST_F(WorldMapHandOverTest, AClientThatLeavesHoldsNobodyBack) {
  AwaitCurtain();
  ReportBuilt(1, {2});
  room.On(2, [] { Matchmaker::Instance->CancelJoining(); });
  room.Step(30);
  EXPECT_EQ(opened, 1);
}

TEST_F(WorldMapHandOverTest, TheDataIsAcknowledgedAndASilentClientHasItsTimeButNoMore) {
  room.On(0, [] { NetworkSceneTransition::Instance->StartToWorldMap(); });
  AwaitCurtain();
  room.Step(100, 0.1f);
  Plant({});
  // The data wait ends now, at 10 s, and the clients' 45 s for building begin.
  room.Step(440, 0.1f);
  EXPECT_EQ(opened, 0);
  room.Step(30, 0.1f);
  EXPECT_EQ(opened, 1);
  // Whoever is silent every time is waited for less and less.
  for (const auto& [least, most] : {std::pair{30, 45}, {0, 10}, {0, 5}}) {
    const int before = opened;
    AwaitCurtain();
    room.Step(least * 10, 0.1f);
    EXPECT_EQ(opened, before);
    room.Step((most - least) * 10, 0.1f);
    EXPECT_EQ(opened, before + 1);
  }
}

TEST_F(WorldMapHandOverTest, ClientsFollowOnceTheyHoldTheMapAndReturnToTheMenuWhenTheHostLeaves) {
  const auto scene = [&](int game) { return room.On(game, [] { return std::string(SceneManager::ActiveName()); }); };
  for (int game : {0, 1, 2})
    room.On(game, [] {
      for (const char* name : {"WorldMapScene", "MainMenuScene"})
        AssetStore::Current().AddScene(name, R"({ "objects": [] })");
      Copy(AssetStore::Load<SceneObject>("Scene/TransitionController"));
    });
  room.Step(2);
  room.On(0, [] { LoadData<GameEvent>("EventTrigger/Main Menu/Trigger_MainMenu_NewGame")->Raise(); });
  // The host changes scene at once, but the clients hold no map data yet and have to stay behind.
  // Planting one tree gives them a batch, and then they follow.
  room.StepSeconds(4);
  EXPECT_EQ(scene(0), "WorldMapScene");
  EXPECT_NE(scene(1), "WorldMapScene");
  Plant({});
  room.StepSeconds(4);
  for (int game : {1, 2}) EXPECT_EQ(scene(game), "WorldMapScene");

  room.On(0, [] { Matchmaker::Instance->CancelJoining(); });
  room.StepSeconds(4);
  for (int game : {0, 1, 2}) EXPECT_EQ(scene(game), "MainMenuScene");
  EXPECT_TRUE(room.Host(1));
}

TEST_F(WorldMapHandOverTest, CommandsComeFromTheHostAlone) {
  std::string heard;
  for (int game : {0, 1, 2})
    room.On(game, [&] {
      for (const char* channel : {"Next_Game", "Launch_Tank"})
        LoadData<GameEvent>(std::string("EventTrigger/Multiplayer/Trigger_Multiplayer_") + channel)
            ->RegisterOnRaise([&heard, game, channel] { heard += fmt::format("{}{} ", channel[0], game); });
    });
  for (int game : {1, 0}) {
    room.On(game, [] {
      NetworkSceneTransition::Instance->RPC_BattleToWorldMap();
      NetworkSceneTransition::Instance->RPC_MainMenuLaunchTank();
    });
    room.Step(20);
  }
  // A letter is the channel's initial and a digit the game that heard it. Client 1's calls leave
  // nothing here. The host's launch is heard in all three games, its return from battle by the
  // clients alone, hence no N0.
  EXPECT_EQ(heard, "L0 N1 L1 N2 L2 ");
}

}  // namespace
}  // namespace gearlock
