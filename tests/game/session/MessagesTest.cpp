#include "engine/data/Binary.h"
#include "engine/data/EngineForm.h"
#include "game/battle/status/BattleStateVariable.h"
#include "game/core/events/GameEvent.h"
#include "game/data/definitions/MissionSingle.h"
#include "game/data/definitions/TankData.h"
#include "game/data/registry/MainMenuEventExtension.h"
#include "game/session/lobby/JoinPlayerNetworkController.h"
#include "game/session/lobby/PlayerJoinMgr.h"
#include "game/worldmap/model/MapEventInitiator.h"
#include "tests/support/TestRoom.h"

namespace gearlock {
namespace {

Ref<JoinPlayerNetworkController> NewIdleLobby() {
  const Ref<SceneObject> object = NewObject("Lobby");
  object->SetActive(false);
  return object->Add<JoinPlayerNetworkController>();
}

struct MessagesTest : testing::Test {
  MessagesTest() {
    room.AddGames(3, [] {
      AssetStore::Current().AddTemplate("Tanks/TestHull", R"({ "name": "Test hull" })");
      AssetStore::Current().AddData(DataPath("Variable/Tank"),
                                    R"({ "Tester": { "class": "TankVariable", "PrefabName": "TestHull" } })");
      Game::Current().Scenes().LoadText(R"([ { "name": "Garage", "components": { "TankView": {} } },
        { "template": "Session/JoinRoom", "components": { "PlayerJoinMgr": { "tankController": "/Garage" } } } ])");
    });
    room.Join();
  }
  /// As a peer that keeps to no rules would.
  void SendRaw(int from, int to, int key, std::string_view text) {
    room.On(from, [&] {
      room.Runner(from).SendData({to + 1}, {key}, {reinterpret_cast<const uint8_t*>(text.data()), text.size()});
    });
    room.Step(20);
  }
  int Dropped(int game) {
    return room.On(game, [] {
      return static_cast<int>(std::ranges::count_if(
          Log::Current().Entries(), [](const auto& entry) { return entry.text.ends_with("was dropped"); }));
    });
  }
  void Count(const std::string& channel, int (&counts)[3]) {
    for (int game : {0, 1, 2})
      room.On(game, [&] {
        LoadData<GameEvent>("EventTrigger/Multiplayer/" + channel)->RegisterOnRaise([&count = counts[game]] {
          ++count;
        });
      });
  }

  TestRoom room{{.delay = 0.05}};
};

TEST_F(MessagesTest, TheHostsChoicesReachEveryClient) {
  int versus[3] = {};
  Count("Trigger_Multiplayer_World_Battle_Start", versus);
  room.On(0, [] {
    const Shared<MissionData> mission = Make<MissionData>();
    ASSERT_TRUE(EngineForm::Overwrite(*mission, R"({ "_startMoney": 77, "ExtraInfo": "far" })"));
    MainMenuEventExtension::GetSelectedMission()->Mission = mission;
    Matchmaker::Instance->BroadcastMissionData();
    Matchmaker::Instance->BroadcastEnemyTankData("Tester", -1, 2, true, 3, 4, false);
    Matchmaker::Instance->BroadcastStageData("Yard");
    Matchmaker::Instance->BroadcastVersusBackground("Forest_R");
  });
  room.Step(20);
  for (int game : {1, 2})
    room.On(game, [] {
      EXPECT_EQ(Matchmaker::Instance->_MissionData->MoneyStart(), 77);
      EXPECT_EQ(Matchmaker::Instance->ArenaName_, "Yard");
      EXPECT_EQ(Matchmaker::Instance->versus_bg_name(), "Forest_R");
      EXPECT_EQ(TankData::GetEnemyTank()->GetTankID(), "Tester");
      const Ref<BattleStateVariable> battle = BattleStateVariable::Get();
      EXPECT_EQ(std::tuple(battle->DifficultyAddition(), battle->IsFightingBoss(), battle->DropProjectileCount(),
                           battle->DropModCount(), battle->IsDropMachine()),
                std::tuple(2, true, 3, 4, false));
    });
  EXPECT_EQ(std::to_array(versus), (std::array{0, 1, 1}));

  SendRaw(0, 1, 1, R"({ "_startMoney": 5 })");
  EXPECT_EQ(room.Keeper(1)._MissionData->MoneyStart(), 5);
  EXPECT_EQ(room.Keeper(1)._MissionData->ExtraInfo, "far");
}

TEST_F(MessagesTest, AHostsMissionUnlocksWhatTheGuestsOwnCopyDoes) {
  const std::string unlocks =
      R"("_forceUnlockReward": [ { "_type": "Relic", "_name": "All" } ], "_unlockBuyable": [ { "_name": "All" } ] })";
  const auto count = [] {
    const MissionData& mission = MissionData::Current();
    return std::pair(mission.ForceUnlockReward().Count(), mission.UnlockBuyable().Count());
  };
  SendRaw(0, 1, 1, R"({ "_quest": "Quest/MQ-ForestPatrol", )" + unlocks);
  EXPECT_EQ(room.On(1, count), std::pair(3, 3));
  SendRaw(0, 1, 1, R"({ "_quest": null, )" + unlocks);
  EXPECT_EQ(room.On(1, count), std::pair(0, 0));
}

TEST_F(MessagesTest, EachListOfMapEventsReplacesItsOwnOnTheClients) {
  for (int game : {0, 1, 2}) room.On(game, [] { NewObject("Events")->Add<MapEventInitiator>(); });
  const auto send = [&](int code, int claimed, int written) {
    BinaryWriter writer;
    writer.WriteInt32(claimed);
    for (int i = 0; i < written; ++i)
      for (const std::string text : {"1#0#2", "1#1#1", code == 12 ? "Münze" : "event"})
        writer.WriteUtf16CountedText(text);
    room.On(0, [&] { Matchmaker::Instance->BroadcastNetworkMapEventData(writer.Bytes(), code); });
    room.Step(30);
  };
  const auto events = [&](int game, int code) {
    return room.On(game, [&] { return MapEventInitiator::Instance->EventList(code); });
  };
  const std::map<int, int> counts{{11, 1}, {12, 2}, {13, 3}, {14, 4}, {15, 400}};  // the last travels in pieces
  send(11, 7, 7);
  for (const auto& [code, count] : counts) send(code, count, count);
  for (const auto& [code, count] : counts)
    for (int game : {0, 1, 2}) ASSERT_EQ(events(game, code).Count(), game == 0 ? 0 : count) << code;
  const MapEventInitiator::EventTankData coin = events(2, 12)[1];
  EXPECT_EQ(coin.position + " " + coin.scale + " " + coin.name, "1#0#2 1#1#1 Münze");

  SendRaw(1, 2, 13, "");
  EXPECT_EQ(events(2, 13).Count(), 3);
  send(13, INT32_MAX, 1);
  EXPECT_EQ(events(2, 13).Count(), 0);
}

TEST_F(MessagesTest, TheReadySignalAlsoReachesItsSender) {
  int ready[3] = {};
  Count("Trigger_Multiplayer_PlayerData_Received", ready);
  room.On(1, [] { Matchmaker::Instance->BroadcastGameplaySceneReady({2}); });
  room.Step(20);
  EXPECT_EQ(std::to_array(ready), (std::array{1, 1, 1}));
}

TEST_F(MessagesTest, TheLatestTankWaitsForTheLobbyAndIsThenShown) {
  int joined[3] = {};
  Count("Trigger_JoinMultiplayer", joined);
  SendRaw(0, 1, 2, "1#Other");
  SendRaw(0, 1, 2, "4#Tester");
  EXPECT_EQ(room.Keeper(1).TankId, "");
  room.On(1, [] { JoinPlayerNetworkController::instance = NewIdleLobby(); });
  room.StepSeconds(1);
  room.On(1, [&] {
    EXPECT_EQ(PlayerJoinMgr::Instance->tank_index, 4);
    EXPECT_EQ(TankData::GetAllyTank()->GetTankID(), "Tester");
    EXPECT_TRUE(room.Game(1).Get<SceneObject>("Garage").FindChild("Test hull(Clone)"));
    JoinPlayerNetworkController::instance = nullptr;
  });
  EXPECT_EQ(joined[1], 1);
}

TEST_F(MessagesTest, ForgedAndMalformedMessagesAreDropped) {
  const struct {
    int from, key;
    std::string text;
    bool isAccepted = false;
  } cases[] = {
      // Only the host may say these.
      {1, 1, "{}"},
      {1, 2, "0#Tester"},
      {1, 5, "Tester#-1#0#0#0#0#0"},
      {1, 6, "Yard"},
      {1, 9, "1|0|0|0|1"},
      {1, 11, ""},
      {1, 15, ""},
      {1, 16, "Forest_R"},
      // A player speaks for itself alone.
      {1, 3, "2#1#0", true},
      {1, 3, "1#1#0"},
      {1, 7, "1#1##Bolt#0|1#1#1#1|2", true},
      {1, 7, "1#1##Bolt#0|1#1#1#1|1"},
      {1, 8, "2", true},
      {1, 8, "3"},
      // Cards, numbers, names and lengths.
      {1, 3, "2#4#0"},
      {1, 3, "2#-1#0"},
      {1, 3, "2#1#-2"},
      {1, 3, "2#1"},
      {1, 4, "3", true},
      {1, 4, "4"},
      {1, 4, "x"},
      {0, 1, "{ no"},
      {0, 1, R"({ "ExtraInfo": ")" + std::string(70'000, 'a') + "\" }"},
      {0, 2, "Tester"},
      {0, 2, "-1#Tester"},
      {0, 5, "../Tester#-1#0#0#0#0#0"},
      {0, 5, "Tester#-1#0"},
      {0, 6, std::string(2000, 'a')},
      {0, 6, "\xff"},
      {0, 9, "1|0,5|0|0|1"},
      {0, 9, "1|1e99|0|0|1"},
      {0, 10, "\xff\xff"},
      {0, 9, "7|0|0|0|1", true},
      {1, 17, "unknown", true},
  };
  for (const auto& [from, key, text, isAccepted] : cases) {
    const int before = Dropped(2);
    SendRaw(from, 2, key, text);
    EXPECT_EQ(Dropped(2) - before, isAccepted ? 0 : 1) << key << ": " << text;
  }
  const Matchmaker& receiver = room.Keeper(2);
  EXPECT_EQ(receiver.ArenaName_ + receiver.versus_bg_name(), "");
  EXPECT_EQ(receiver.PlayerData_, "1#1##Bolt#0|1#1#1#1|2");
  EXPECT_EQ(receiver.GetPlayerColor({1}), room.Keeper(0).GetPlayerColor({1}));
  EXPECT_EQ(receiver.GetPlayerColor({7}), Color::White());
}

}  // namespace
}  // namespace gearlock
