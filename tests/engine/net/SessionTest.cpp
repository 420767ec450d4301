#include <gtest/gtest.h>

#include "engine/animation/Animator.h"
#include "engine/net/BuildNumber.h"
#include "engine/net/Describe.h"
#include "engine/net/Placing.h"
#include "engine/net/SessionCore.h"
#include "tests/support/TestSession.h"

using namespace engine;

namespace {

struct Pose {
  Vector3 position;
  float turn = 0;
  ENGINE_STRUCT(Pose, position, turn)
  bool operator==(const Pose&) const = default;
};

/// Says what happens to it.
class Beacon : public NetworkBehaviour {
  ENGINE_CLASS(Beacon, NetworkBehaviour)

 public:
  Replicated<int> light = 5;
  Replicated<Pose> pose;
  Replicated<NetworkText<8>> label;
  Replicated<Map<PlayerRef, bool>> votes;
  Replicated<Ref<Beacon>> friend_;

  void Ring(int times) {
    REMOTE_CALL(Ring, times);
    Note("ring " + std::to_string(times) + " from " + RemoteSender().ToText() + " light " + std::to_string(light));
  }
  void Ask(std::string question, List<Vector3> points) {
    REMOTE_CALL(Ask, question, points);
    Note("ask " + question + " " + std::to_string(points.Count()) + " from " + RemoteSender().ToText());
  }
  void TellClients() {
    REMOTE_CALL(TellClients);
    Note("told");
  }
  void TellHolder() {
    REMOTE_CALL(TellHolder);
    Note("held");
  }
  void Kindle(int strength) {
    REMOTE_CALL(Kindle, strength);
    light = strength;
  }

  std::string Notes() { return std::exchange(_notes, {}); }

  static inline GameLocal<std::string> spawned;
  int ticks = 0, renders = 0;
  bool isSpent = false;    // puts its light out when it is destroyed
  bool isFragile = false;  // breaks when its light changes, and again when it ends

 private:
  void OnDestroyed() override {
    if (isSpent) light = 0;
  }
  void OnSpawned() override {
    Note("spawned " + std::to_string(light));
    if (!HasStateAuthority()) light = -1;
  }
  void OnDespawned() override {
    spawned.Get() += "gone " + std::to_string(light) + "; ";
    if (isFragile) Destroy(&GetObject());
  }
  void OnNetworkTick() override { ticks++; }
  void OnNetworkRender() override { renders++; }
  void OnLight() {
    Note("light " + std::to_string(light));
    if (!isFragile) return;
    Destroy(GetObject().Child(0));
    DestroyNow(&GetObject());
  }
  void Note(const std::string& text) { _notes += text + "; "; }
  std::string _notes;
};

DESCRIBE(Beacon) {
  REPLICATED_WITH_NOTICE(light, OnLight);
  REPLICATED(pose, label, votes, friend_);
  REMOTE(Ring, Host, Everyone);
  REMOTE(Ask, Clients, Host);
  REMOTE(TellClients, Anyone, Clients);
  REMOTE(TellHolder, Host, Holder);
  REMOTE(Kindle, Host, Everyone);
}

void AddBeacon() {
  AssetStore::Current().AddTemplate("Beacon", R"({ "components": { "NetworkObject": {}, "Beacon": { "light": 7 } } })");
}

TEST(Session, WithoutOneNetworkedComponentsAreOrdinary) {
  TestGame game;
  AddBeacon();
  auto beacon = Copy(AssetStore::Load<Beacon>("Beacon"));
  EXPECT_FALSE(beacon->IsSpawned() || beacon->HasStateAuthority() || beacon->HasInputAuthority());
  beacon->Ask("why", {});
  beacon->TellClients();
  EXPECT_EQ(beacon->Notes(), "ask why 0 from 0; ");
  try {
    beacon->light = 3;
    FAIL();
  } catch (const std::exception& error) {
    EXPECT_NE(std::string(error.what()).find("Beacon.light"), std::string::npos);
  }
}

/// A host and clients who know the beacon.
struct Lit : TestSession {
  explicit Lit(int games = 3) {
    AddGames(games, AddBeacon);
    Join();
  }
  Beacon& Spawn(PlayerRef holder = {}) {
    id = On(0, [&] { return Runner(0).Spawn(AssetStore::Load<Beacon>("Beacon"), {1, 2, 3}, {}, holder)->Id(); });
    return At(0);
  }
  Beacon& At(int game) {
    Ref<NetworkObject> object = Runner(game).Find(id);
    if (!object) throw std::runtime_error("game " + std::to_string(game) + " has no beacon");
    return *object->Find<Beacon>();
  }
  NetworkId id = 0;
};

TEST(Session, SpawnedObjectsAndTheirValuesReachEveryPeer) {
  Lit session;
  Beacon& beacon = session.Spawn({2});
  EXPECT_EQ(beacon.Notes(), "spawned 7; ");
  session.On(0, [&] {
    beacon.label = "much too long";
    beacon.pose = Pose{{1, 0, 2.5f}, 90};
  });
  session.Step(20);
  for (int game : {1, 2}) {
    EXPECT_EQ(session.At(game).Notes(), "spawned 7; ");
    EXPECT_EQ(session.At(game).light, 7) << "the host's value holds over what the hook wrote";
    EXPECT_EQ(session.At(game).Position(), Vector3(1, 2, 3));
    EXPECT_EQ(session.At(game).label->Text(), "much too");
    EXPECT_EQ(session.At(game).pose.Get(), (Pose{{1, 0, 2.5f}, 90}));
    EXPECT_EQ(session.At(game).HasInputAuthority(), game == 1);
  }
  session.On(0, [&] {
    beacon.light = 8;
    beacon.votes.Edit().Set({2}, true);
    beacon.friend_ = &beacon;
  });
  session.Step(20);
  EXPECT_EQ(session.At(2).Notes(), "light 8; ");
  EXPECT_EQ(beacon.Notes(), "light 8; ");
  EXPECT_TRUE(session.At(1).votes->Get({2}));
  EXPECT_EQ(session.At(1).friend_.Get(), &session.At(1));

  session.On(1, [&] { session.At(1).light = 99; });
  session.Step(20);
  EXPECT_EQ(session.At(1).light, 99) << "a client's write holds until the host's next value";
  EXPECT_EQ(beacon.light, 8);

  session.On(0, [&] { session.Runner(0).Despawn(beacon.Network()); });
  session.Step(20);
  for (int game : {0, 1, 2}) {
    EXPECT_FALSE(session.Runner(game).Find(session.id));
    EXPECT_EQ(session.On(game, [] { return *Beacon::spawned; }), game == 1 ? "gone 99; " : "gone 8; ");
  }
}

TEST(Session, CallsRunWhereTheyAreMeantToAfterTheValuesWrittenBefore) {
  Lit session;
  Beacon& beacon = session.Spawn({3});
  session.Step(20);
  for (int game : {0, 1, 2}) session.At(game).Notes();

  session.On(0, [&] {
    beacon.light = 1;
    beacon.Ring(2);
    beacon.light = 2;
    beacon.TellHolder();
    EXPECT_EQ(beacon.Notes(), "ring 2 from 1 light 1; ");
    beacon.Ask("not from the host", {});
  });
  session.Step(20);
  EXPECT_EQ(session.At(1).Notes(), "light 1; ring 2 from 1 light 1; light 2; ");
  EXPECT_EQ(session.At(2).Notes(), "light 1; ring 2 from 1 light 1; light 2; held; ");
  beacon.Notes();

  session.On(1, [&] {
    session.At(1).Ring(1);
    session.At(1).Ask("who", {{1, 2, 3}, {}});
    session.At(1).TellClients();
    EXPECT_EQ(session.At(1).Notes(), "told; ");
    session.At(1).Ask(std::string(600, 'x'), {});
  });
  session.Step(20);
  EXPECT_EQ(beacon.Notes(), "ask who 2 from 2; ");
  EXPECT_EQ(session.At(2).Notes(), "told; ");
}

TEST(Session, WhatEveryPeerWroteInACallGivesWayToWhatTheHostWroteAfterwards) {
  Lit session(2);
  Beacon& beacon = session.Spawn();
  session.Step(20);
  session.On(0, [&] {
    beacon.Kindle(1);
    beacon.light = 7;  // as before
  });
  session.Step(20);
  EXPECT_EQ(session.At(1).light, 7);
}

TEST(Session, AClientsWriteHoldsAlsoWhereAnEarlierValueNamedWhatTheClientLacked) {
  Lit session(2);
  Beacon& missing = session.Spawn();
  session.Step(20);
  session.On(1, [&] { DestroyNow(&session.At(1).GetObject()); });
  Beacon& beacon = session.Spawn();
  for (Beacon* named : {&missing, &beacon}) {
    session.On(0, [&] { beacon.friend_ = named; });
    session.Step(20);
  }
  Beacon& copy = session.At(1);
  session.On(1, [&] { copy.friend_ = nullptr; });
  session.Spawn();
  session.Step(20);
  EXPECT_FALSE(*copy.friend_);
}

TEST(Session, WhoCarriesAndWhoIsCarriedCanChangePlaces) {
  Lit session(2);
  const NetworkId one = session.Spawn().Network()->Id(), other = session.Spawn().Network()->Id();
  const auto object = [&](int game, NetworkId id) { return &session.Runner(game).Find(id)->GetObject(); };
  session.On(0, [&] { object(0, other)->SetParent(object(0, one)); });
  session.Step(20);
  session.On(0, [&] {
    object(0, other)->SetParent({});
    object(0, one)->SetParent(object(0, other));
  });
  session.Step(20);
  EXPECT_EQ(object(1, one)->Parent(), object(1, other));
  EXPECT_FALSE(object(1, other)->Parent());
}

/// Hears data as it arrives, among the notes of a beacon.
struct DataListener : Component, SessionCallbacks {
  ENGINE_CLASS(DataListener, Component)

 public:
  Ref<Beacon> beacon;
  std::string notesBefore;

  void OnReliableData(Ref<NetworkRunner>, PlayerRef, const DataKey&, std::span<const uint8_t>) override {
    notesBefore = beacon->Notes();
  }
};
DESCRIBE(DataListener) {}

TEST(Session, DataFromOneClientToAnotherArrivesAfterTheHostsEarlierValues) {
  Lit session;
  Beacon& beacon = session.Spawn();
  session.Step(20);
  const Ref<DataListener> listener = session.On(2, [&] {
    const Ref<DataListener> made = NewObject("Listener")->Add<DataListener>();
    made->beacon = &session.At(2);
    session.Runner(2).AddCallbacks(made.Get());
    return made;
  });
  session.On(1, [&] {
    session.Runner(1).SendData({3}, {}, {});
    session.At(1).TellClients();
  });
  for (int frame = 1; frame <= 20; ++frame) {
    session.On(0, [&] { beacon.light = 100 + frame; });
    session.Step();
  }
  EXPECT_NE(listener->notesBefore, "");
  EXPECT_TRUE(session.At(2).Notes().starts_with("told; "));
}

TEST(Session, WhoLooksForAnySessionPassesOverASilentHost) {
  TestSession session;
  session.AddGames(3);
  for (int host : {0, 1}) {
    const SessionStart start = session.Start(host, {.isHost = true});
    ASSERT_TRUE(session.StepUntil([&] { return start.IsDone(); }));
    if (host == 0) session.Kill(host);
  }
  const SessionStart start = session.Start(2, {});
  EXPECT_TRUE(session.StepUntil([&] { return start.IsDone(); }, 20));
  EXPECT_TRUE(start.Succeeded());
}

TEST(Session, WhoIsOnTheWayInWhenTheHostLeavesSoonHearsOfIt) {
  TestSession session({.delay = 0.07});
  session.AddGames(2);
  const SessionStart host = session.Start(0, {.isHost = true, .name = "Den"});
  ASSERT_TRUE(session.StepUntil([&] { return host.IsDone(); }));
  const SessionStart start = session.Start(1, {.name = "Den"});
  session.Step(8);
  session.On(0, [&] { session.Runner(0).Shutdown(); });
  EXPECT_TRUE(session.StepUntil([&] { return start.IsDone(); }, 5));
  EXPECT_FALSE(start.Succeeded());
}

TEST(Session, AGoodbyeGetsThroughAGapInTheLine) {
  for (const int leaver : {0, 1}) {
    TestSession session;
    session.AddGames(3);
    session.Join();
    session.network.conditions.loss = 1;
    session.On(leaver, [&] { session.Runner(leaver).Shutdown(); });
    session.StepSeconds(1);
    EXPECT_TRUE(session.HasRunner(2));
    session.network.conditions.loss = 0;
    session.StepSeconds(1);
    if (leaver == 0)
      EXPECT_FALSE(session.HasRunner(1) || session.HasRunner(2));
    else
      EXPECT_EQ(session.Runner(0).ActivePlayers().Count(), 2);
  }
}

TEST(Session, WhoPlayedOnThroughAGapWithWhatHadEndedMeanwhileStaysIn) {
  Lit session(2);
  Beacon& beacon = session.Spawn();
  session.Step(30);
  session.network.conditions.loss = 1;
  session.On(0, [&] { session.Runner(0).Despawn(beacon.Network()); });
  for (int frame = 0; frame < 30 * 60; ++frame) {
    session.On(1, [&] { session.At(1).Ask("anybody", {}); });
    session.Step();
  }
  session.network.conditions.loss = 0;
  session.StepSeconds(3);
  EXPECT_EQ(session.Runner(0).ActivePlayers().Count(), 2);
  EXPECT_FALSE(session.Runner(1).Find(session.id));
}

TEST(Session, WhoeverComesBackAfterALostGoodbyeFindsTheirSeatFreeAndHoldsNothing) {
  TestSession session;
  session.AddGames(2, AddBeacon);
  const auto enter = [&](int game) {
    const SessionStart start = session.Start(game, {.isHost = game == 0, .name = "Den", .places = 2});
    return session.StepUntil([&] { return start.IsDone(); }) && start.Succeeded();
  };
  ASSERT_TRUE(enter(0) && enter(1));
  const auto beacon =
      session.On(0, [&] { return session.Runner(0).Spawn(AssetStore::Load<Beacon>("Beacon"), {}, {}, {2}); });
  session.network.conditions.loss = 1;
  session.On(1, [&] { session.Runner(1).Shutdown(); });
  session.StepSeconds(10);
  session.network.conditions.loss = 0;
  EXPECT_TRUE(enter(1));
  EXPECT_EQ(session.Runner(0).ActivePlayers().Count(), 2);
  EXPECT_FALSE(beacon->InputAuthority());
}

TEST(Session, TheMembersOfEveryRecordCountInTheBuildsNumber) {
  for (const Type* type : {&TypeOf<Pose>(), &TypeOf<Replicated<Pose>>(), &TypeOf<List<Pose>>()})
    EXPECT_NE(LayoutOf(*type).find(" turn:"), std::string::npos) << type->name;
}

TEST(Session, WhoHasOtherScenesAndTemplatesFindsNoSession) {
  TestSession session;
  session.AddGames(1);
  session.AddGames(1, {}, WithContent());
  session.Start(0, {.isHost = true, .name = "Den"});
  const SessionStart start = session.Start(1, {.name = "Den"});
  ASSERT_TRUE(session.StepUntil([&] { return start.IsDone(); }));
  EXPECT_FALSE(start.Succeeded());
}

TEST(Session, TicksComeThirtyTimesASecondAndRenderingStopsWithASilentHost) {
  Lit session(2);
  Beacon& beacon = session.Spawn();
  session.Step(30);
  beacon.ticks = session.At(1).ticks = session.At(1).renders = 0;
  session.Step(60);
  EXPECT_NEAR(beacon.ticks, 30, 1);
  EXPECT_NEAR(session.At(1).ticks, 30, 1);
  EXPECT_EQ(session.At(1).renders, 60);
  EXPECT_EQ(beacon.renders, 0);
  session.Kill(0);
  session.Step(180);
  EXPECT_LT(session.At(1).renders, 125);
}

TEST(Session, WhatStandsInASceneTicksOnAtItsPaceWhenOnlyTheHostLoadsThatAnew) {
  TestSession session;
  session.AddGames(2, [] {
    AssetStore::Current().AddScene(
        "Stage", R"({ "objects": [ { "name": "Mast", "components": { "NetworkObject": {}, "Beacon": {} } } ] })");
  });
  session.Join();
  for (int game : {0, 1}) session.On(game, [] { SceneManager::Load("Stage"); });
  session.Step(30);
  const Ref<Beacon> beacon = session.On(1, [&] { return &session.Game(1).Get<Beacon>("Mast"); });
  session.On(0, [] { SceneManager::Load("Stage"); });
  session.Step(30);
  beacon->ticks = beacon->renders = 0;
  session.Step(60);
  EXPECT_NEAR(beacon->ticks, 30, 1);
  EXPECT_EQ(beacon->renders, 60);
}

TEST(Session, WhoComesToASceneLaterFindsItAsTheHostHasLeftIt) {
  TestSession session;
  session.AddGames(2, [] {
    const std::string beacon = R"("components": { "NetworkObject": {}, "Beacon": {} } })";
    AssetStore::Current().AddScene("Stage", R"({ "objects": [ { "name": "Mast", )" + beacon +
                                                R"(, { "name": "Hull", )" + beacon + R"(, { "name": "Flag", )" +
                                                beacon + "] }");
    AssetStore::Current().AddScene("Harbour", R"({ "objects": [] })");
  });
  session.Join();
  const auto enter = [&](int game, const char* scene) {
    session.On(game, [&] { SceneManager::Load(scene); });
    session.Step(20);
  };
  const auto find = [&](const char* name) { return session.On(1, [&] { return SceneManager::FindByName(name); }); };
  enter(0, "Stage");
  session.On(0, [&] {
    session.Game(0).Get<Beacon>("Mast").isFragile = true;
    Destroy(&session.Game(0).Get<SceneObject>("Mast"));
    session.Game(0).Get<SceneObject>("Flag").SetParent(&session.Game(0).Get<SceneObject>("Hull"));
  });
  session.Step(20);
  enter(1, "Stage");
  EXPECT_FALSE(find("Mast"));
  EXPECT_EQ(find("Flag")->Parent(), find("Hull"));

  enter(0, "Harbour");
  enter(1, "Stage");  // before the host this time
  enter(0, "Stage");
  EXPECT_TRUE(find("Mast"));
}

TEST(Session, ALevelThatIsBuiltAgainIsWholeForWhoeverBuildsItFirst) {
  Lit session(2);
  const auto build = [&](int game, const char* name) {
    session.On(game, [&] {
      if (const Ref<SceneObject> last = SceneManager::FindByName("Level(Clone)")) DestroyNow(last);
      if (const Ref<SceneObject> stray = SceneManager::FindByName("Torch")) DestroyNow(stray);
      const Ref<SceneObject> level = Copy(AssetStore::Load<SceneObject>("Level"), {.active = false});
      PlaceForAllPeers(*level, name);
      level->SetActive(true);
    });
    session.Step(20);
  };
  for (const int game : {0, 1})
    session.On(game, [] {
      AssetStore::Current().AddTemplate("Level", R"({ "name": "Level", "children": [
        { "template": "Beacon", "name": "Lamp" }, { "template": "Beacon", "name": "Torch" } ] })");
      AssetStore::Current().AddScene("Castle", R"({ "objects": [] })");
      SceneManager::Load("Castle");
    });
  session.Step();
  for (const int game : {0, 1}) build(game, "Hall");
  session.On(0, [] {
    DestroyNow(SceneManager::FindByName("Lamp"));
    SceneManager::FindByName("Torch")->SetParent(nullptr);  // it outlasts the hall for a moment
  });
  session.Step(20);
  for (const int game : {0, 1}) build(game, "Yard");
  for (const int game : {1, 0}) build(game, "Hall");
  const List<Ref<Beacon>> beacons = session.On(1, [] { return SceneManager::FindAll<Beacon>(); });
  ASSERT_EQ(beacons.Count(), 2);
  for (const Ref<Beacon>& beacon : beacons) EXPECT_TRUE(beacon->IsSpawned());
}

TEST(Session, WhatTheHostSpawnsInASceneWaitsForClientsWhoAreElsewhere) {
  Lit session(2);
  for (int game : {0, 1})
    session.On(game, [&] {
      for (const char* name : {"Battle", "Map"}) AssetStore::Current().AddScene(name, R"({ "objects": [] })");
      SceneManager::Load(game == 0 ? "Battle" : "Map");
    });
  session.Step(30);
  session.Spawn();
  const auto isHere = [&] { return static_cast<bool>(SceneManager::FindFirst<Beacon>()); };
  for (const char* scene : {"Map", "Battle", "Map"}) {
    session.On(1, [&] { SceneManager::Load(scene); });
    session.Step(30);
    EXPECT_EQ(session.On(1, isHere), scene == std::string("Battle")) << scene;
  }
}

TEST(Session, WhatComesToOutliveItsSceneOrLiesBelowAnotherThingIsSoForClientsWhoAreElsewhere) {
  Lit session(2);
  for (int game : {0, 1})
    session.On(game, [&] {
      for (const char* name : {"Battle", "Map"}) AssetStore::Current().AddScene(name, R"({ "objects": [] })");
      SceneManager::Load(game == 0 ? "Battle" : "Map");
    });
  session.Step(30);
  const auto keep = [&](Beacon& beacon) {
    session.On(0, [&] { SceneManager::KeepAcrossLoads(beacon.GetObject()); });
    return beacon.Network()->Id();
  };
  Beacon& battles = session.Spawn();
  Beacon& carrier = session.Spawn();
  Beacon& cargo = session.Spawn();
  session.Step(30);
  EXPECT_FALSE(session.Runner(1).Find(session.id));
  const NetworkId carriersId = keep(carrier), cargosId = keep(cargo);
  session.On(0, [&] { cargo.GetObject().SetParent(&carrier.GetObject()); });
  session.Step(30);
  const auto onMap = [&](NetworkId id) { return session.Runner(1).Find(id); };
  ASSERT_TRUE(onMap(carriersId) && onMap(cargosId));
  EXPECT_EQ(onMap(cargosId)->GetObject().Parent(), &onMap(carriersId)->GetObject());

  session.On(0, [&] {
    cargo.GetObject().SetParent(&battles.GetObject());
    carrier.GetObject().SetParent(&cargo.GetObject());
  });
  session.Step(30);
  EXPECT_EQ(onMap(carriersId)->GetObject().Parent(), &onMap(cargosId)->GetObject());
}

TEST(Session, ObjectsCanStillGoInTheFrameInWhichTheirRunnerWasDestroyed) {
  Lit session(1);
  const Ref<Beacon> beacon = &session.Spawn();
  session.On(0, [&] {
    Destroy(&session.Runner(0).GetObject());
    Destroy(&beacon->GetObject());
  });
  EXPECT_FALSE(beacon);
}

/// Ends its object as soon as that is spawned, or leaves something behind when it goes, or takes a beacon along.
class Moth : public NetworkBehaviour {
  ENGINE_CLASS(Moth, NetworkBehaviour)

 public:
  static inline GameLocal<std::string> story;

 private:
  void OnSpawned() override {
    *story += "spawned, ";
    if (isBrief) Destroy(&GetObject());
  }
  void OnDespawned() override {
    *story += "despawned, ";
    if (grave && HasStateAuthority()) SceneManager::FindFirst<Beacon>()->GetObject().SetParent(grave);
  }
  void OnDisabled() override {
    const Ref<NetworkRunner> runner = SceneManager::FindFirst<NetworkRunner>(true);
    if (laysEggs && runner && runner->IsHost()) runner->Spawn(AssetStore::Load<SceneObject>("Beacon"));
  }

  bool isBrief = false, laysEggs = false;
  Ref<SceneObject> grave;
};
DESCRIBE(Moth) { FIELDS(isBrief, laysEggs, grave); }

TEST(Session, WhoWasNotToldOfTheSpawnIsNotToldOfTheEnd) {
  Lit session(1);
  session.On(0, [&] {
    AssetStore::Current().AddTemplate(
        "Moth", R"({ "components": { "NetworkObject": {}, "Moth": { "isBrief": true }, "Moth#2": {} } })");
    EXPECT_FALSE(session.Runner(0).Spawn(AssetStore::Load<SceneObject>("Moth")));
    EXPECT_EQ(*Moth::story, "spawned, despawned, ");
  });
}

TEST(Session, ABehaviourDestroyedAloneMayWriteItsMembersAfterTheSessionsEnd) {
  Lit session(1);
  const Ref<Beacon> beacon = &session.Spawn();
  session.On(0, [&] {
    beacon->isSpent = true;
    Destroy(Ref<Component>(beacon));
    session.Runner(0).Shutdown();
  });
  session.Step(2);
  EXPECT_FALSE(beacon);
}

TEST(Session, AChangeNoticeMayDestroyAChildAndThenItsParentAtOnce) {
  Lit session(1);
  const Ref<Beacon> beacon = &session.Spawn();
  const Ref<SceneObject> child = session.On(0, [&] { return NewObject("Glass", &beacon->GetObject()); });
  session.Step(4);
  session.On(0, [&] {
    beacon->isFragile = true;
    beacon->light = 1;
  });
  session.Step(4);
  EXPECT_FALSE(beacon || child);
}

TEST(Session, WhatIsDestroyedBeforeItGoesLiveReachesNobody) {
  Lit session(2);
  session.On(0, [&] {
    EXPECT_FALSE(session.Runner(0).Spawn(AssetStore::Load<SceneObject>("Beacon"), {}, {}, {},
                                         [](const Ref<NetworkObject>& made) { Destroy(&made->GetObject()); }));
  });
  session.Step(30);
  EXPECT_FALSE(session.On(1, [] { return SceneManager::FindFirst<Beacon>(); }));
}

TEST(Session, WhatIsSpawnedWhileItsSceneGoesLeavesNoGhostWithTheClients) {
  Lit session(2);
  session.On(0, [] {
    AssetStore::Current().AddScene(
        "Night", R"({ "objects": [ { "name": "Moth", "components": { "Moth": { "laysEggs": true } } } ] })");
    AssetStore::Current().AddScene("Day", R"({ "objects": [] })");
    SceneManager::Load("Night");
  });
  session.Step(30);
  session.On(0, [] { SceneManager::Load("Day"); });
  session.Step(30);
  for (int game : {0, 1}) EXPECT_FALSE(session.On(game, [] { return SceneManager::FindFirst<Beacon>(); })) << game;
}

TEST(Session, WhatALastHookPutsBelowTheDyingGoesEverywhere) {
  for (const std::string grave : {"/Moth", "/Pit"}) {
    Lit session(2);
    for (int game : {0, 1})
      session.On(game, [&] {
        AssetStore::Current().AddScene("Night", R"({ "objects": [ { "name": "Pit" }, { "name": "Moth",
            "components": { "NetworkObject": {}, "Moth": { "grave": ")" +
                                                    grave + R"(" } } } ] })");
        AssetStore::Current().AddScene("Day", R"({ "objects": [] })");
        SceneManager::Load("Night");
      });
    session.Step(30);
    const Ref<Beacon> beacon = &session.Spawn();
    session.On(0, [&] { SceneManager::KeepAcrossLoads(beacon->GetObject()); });
    session.Step(30);
    EXPECT_TRUE(session.Runner(1).Find(session.id)) << grave;
    session.On(0, [&] {
      if (grave == "/Moth")
        Destroy(&SceneManager::FindFirst<Moth>()->GetObject());
      else
        SceneManager::Load("Day");
    });
    session.Step(30);
    EXPECT_FALSE(beacon) << grave;
    EXPECT_FALSE(session.Runner(1).Find(session.id)) << grave;
  }
}

TEST(Session, AnAnimatorThatWasOffGetsItsParametersAgainAndItsNextLeaderCanSetThemBack) {
  TestSession session;
  session.AddGames(2, [] {
    AssetStore::Current().AddData("", R"({ "Legs": { "class": "AnimationMachine", "parameters": { "walks": false },
                                                     "states": { "idle": {} } } })");
    AssetStore::Current().AddTemplate("Walker", R"({ "components": {
        "NetworkObject": {}, "Animator": { "controller": "Legs" }, "NetworkAnimator": { "animator": "." } } })");
  });
  session.Join();
  const NetworkId id = session.On(0, [&] {
    const Ref<NetworkObject> walker = session.Runner(0).Spawn(AssetStore::Load<SceneObject>("Walker"), {}, {}, {});
    walker->Find<Animator>()->SetBool("walks", true);
    return walker->Id();
  });
  session.Step(30);
  session.On(1, [&] {
    const Ref<NetworkObject> walker = session.Runner(1).Find(id);
    EXPECT_TRUE(walker->Find<Animator>()->GetBool("walks"));
    walker->SetActive(false);
    walker->SetActive(true);
    EXPECT_FALSE(walker->Find<Animator>()->GetBool("walks"));
  });
  session.Step(30);
  session.On(1, [&] { EXPECT_TRUE(session.Runner(1).Find(id)->Find<Animator>()->GetBool("walks")); });
  session.On(0, [&] { session.Runner(0).Find(id)->AssignInputAuthority({2}); });
  session.Step(30);
  session.On(1, [&] { session.Runner(1).Find(id)->Find<Animator>()->SetBool("walks", false); });
  session.Step(30);
  session.On(0, [&] { EXPECT_FALSE(session.Runner(0).Find(id)->Find<Animator>()->GetBool("walks")); });
}

}  // namespace
