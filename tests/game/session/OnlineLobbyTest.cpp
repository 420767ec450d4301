// Several devices with the real content on a slow line, each worked through its keyboard.
#include <set>

#include "engine/online/Application.h"
#include "engine/ui/Rectangle.h"
#include "engine/ui/TextInput.h"
#include "engine/ui/UiSystem.h"
#include "game/data/definitions/MoneyRegulator.h"
#include "game/data/save/GameResultData.h"
#include "game/session/Role.h"
#include "game/session/lobby/PlayerDisconnectController.h"
#include "tests/game/session/MenuRoad.h"
#include "tests/support/TestRoom.h"

namespace gearlock {
namespace {

using namespace road;
using Texts = std::vector<std::string>;

bool IsBoarding() { return Shows("The crew is boarding"); }

struct OnlineLobbyTest : testing::Test {
  void SwitchOn(int devices) {
    room.TestSession::AddGames(devices, launch, WithContent());
    for (int device = 0; device < devices; ++device) ASSERT_TRUE(Await(device, ShowsTitle));
    room.Step(40);
  }
  bool Await(int device, const std::function<bool()>& seen, float seconds = 10) {
    return room.StepUntil([&] { return room.On(device, seen); }, seconds);
  }
  bool AwaitText(int device, const char* text, float seconds = 10) {
    return Await(
        device, [&] { return Shows(text); }, seconds);
  }
  void Press(int device, std::initializer_list<const char*> keys) {
    for (const char* key : keys) room.Press(device, KeyByName(key), 4);
  }
  /// Gives the code as it stands on the screen.
  std::string Host(int device) {
    Press(device, {"Up", "Up", "Down", "Return", "Return"});
    EXPECT_TRUE(Await(device, ShowsLobby));
    room.Step(30);
    return room.On(device, [] { return SceneManager::FindByName("Room/Code")->Find<Label>()->GetText(); });
  }
  void AskToJoin(int device, const std::string& code) {
    Press(device, {"Up", "Up", "Down", "Down", "Return", "Return"});
    room.On(device, [&] {
      const Ref<TextInput> field = UiSystem::Current().edited;
      field->Type(code);
      field->Press(UiSystem::EditKey::Confirm);
    });
  }
  void Join(int device, const std::string& code) {
    AskToJoin(device, code);
    room.Step();
    EXPECT_TRUE(room.On(device, ShowsConnecting));
    ASSERT_TRUE(Await(device, ShowsLobby));
    room.StepSeconds(1);
  }
  void Gather(int devices, int bystanders = 0) {
    SwitchOn(devices + bystanders);
    code = Host(0);
    for (int device = 1; device < devices; ++device) Join(device, code);
  }
  void Toggle(int device, const char* key) {
    Press(device, {key});
    room.StepSeconds(0.6f);
  }
  void SetOff(int devices) {
    for (int device = 0; device < devices; ++device) Toggle(device, "Return");
    for (int device = 0; device < devices; ++device) ASSERT_TRUE(Await(device, IsInBattle)) << device;
  }
  /// Of each taken card its number and hero, with a "!" when ready.
  Texts Cards(int device) {
    return room.On(device, [] {
      Texts cards;
      for (int seat = 0; seat < 4; ++seat) {
        const Ref<SceneObject> card = Card(seat).GetObject().FindChild("Pivot/Taken");
        const auto text = [&](const char* path) { return card->FindChild(path)->Find<Label>()->GetText(); };
        if (card->IsActiveSelf())
          cards.push_back(text("Number/Text") + " " + text("Name") +
                          (card->FindChild("Ready")->IsActiveSelf() ? "!" : ""));
      }
      return cards;
    });
  }
  static std::string HeroOf(const std::string& card) { return card.substr(3); }

  TestRoom room{kBadLine};
  void (*launch)() = Launch;
  std::string code;
};

TEST_F(OnlineLobbyTest, FourJoinByCodeGetReadyAndAllArrive) {
  Gather(4);
  const Texts seats = Cards(0);
  ASSERT_EQ(seats.size(), 4u);
  std::set<std::string> heroes;
  for (int device = 0; device < 4; ++device) {
    heroes.insert(HeroOf(seats[device]));
    EXPECT_EQ(Cards(device), seats);
    room.On(device, [&] {
      EXPECT_EQ(Panel().OwnCard()->ChildIndex, device);
      for (int seat = 0; seat < 4; ++seat)
        EXPECT_EQ(Card(seat).GetObject().FindChild("Pivot/Taken/Colour")->Find<Graphic>()->GetColor(),
                  room.Keeper(0).GetPlayerColor({seat + 1}));
    });
  }
  EXPECT_EQ(heroes.size(), 4u) << "the host deals each hero once";
  Toggle(1, "Right");
  EXPECT_EQ(Cards(1), seats) << "and nobody can reach for another's";

  Toggle(0, "Return");
  Press(2, {"Return"});
  EXPECT_EQ(Cards(2)[2], seats[2]) << "until the host has answered";
  room.StepSeconds(0.6f);
  for (int device = 0; device < 4; ++device) {
    EXPECT_EQ(Cards(device), (Texts{seats[0] + "!", seats[1], seats[2] + "!", seats[3]}));
    EXPECT_EQ(room.On(device, [] { return HeroesOnSpot(1) + 10 * HeroesOnSpot(2); }), 10);
    EXPECT_EQ(room.On(device, Countdown), "");
  }
  EXPECT_TRUE(room.On(2, [] { return Shows("Back"); }));
  Toggle(2, "Escape");
  EXPECT_EQ(Cards(3)[2], seats[2]);

  for (int device : {1, 2, 3}) Toggle(device, "Return");
  for (int device = 0; device < 4; ++device) EXPECT_EQ(room.On(device, Countdown), "3");
  for (int device : {0, 1}) {
    EXPECT_FALSE(room.On(device, [] { return Shows("Back"); })) << device;
    Press(device, {"Escape"});  // too late
  }
  for (int device = 0; device < 4; ++device) {
    ASSERT_TRUE(Await(device, IsInBattle));
    EXPECT_EQ(room.On(device, Crew), Texts{HeroOf(seats[device])});
    EXPECT_TRUE(room.On(device, Role::IsConnected));
  }
}

TEST_F(OnlineLobbyTest, StrangersAreToldWhyTheyCannotComeIn) {
  Gather(3, 4);
  AskToJoin(3, "BAD00000");
  EXPECT_TRUE(AwaitText(3, "No room was found"));
  room.On(4, [] { Application::Current().version = "99.0"; });
  AskToJoin(4, code);
  EXPECT_TRUE(AwaitText(4, "another version of the game"));
  Join(5, code);
  AskToJoin(6, code);
  EXPECT_TRUE(AwaitText(6, "That room is full"));
  EXPECT_EQ(Cards(0).size(), 4u);
  EXPECT_FALSE(room.On(6, ShowsConnecting));
  room.On(6, [] { UiSystem::Current().Type(UiSystem::EditKey::Cancel); });
  room.Step(3);
  Press(6, {"Escape"});
  EXPECT_TRUE(room.On(6, ShowsTitle));
}

TEST_F(OnlineLobbyTest, WhoeverComesAfterTheCountdownHasBegunFindsTheRoomClosed) {
  Gather(2, 1);
  for (int device : {0, 1}) Toggle(device, "Return");
  room.On(1, [] { Matchmaker::Instance->CancelJoining(); });  // which stops nobody either
  AskToJoin(2, code);
  EXPECT_TRUE(AwaitText(2, "That room is closed"));
  EXPECT_TRUE(Await(0, IsInBattle));
}

TEST_F(OnlineLobbyTest, ALeaversSeatClosesAndWhoeverComesNextSitsLastWithTheHeroThatIsFree) {
  Gather(4);
  const Texts seats = Cards(0);
  Toggle(2, "Return");
  const Texts now{seats[0], "P2 " + HeroOf(seats[2]) + "!", "P3 " + HeroOf(seats[3]), "P4 " + HeroOf(seats[1])};
  for (int time = 0; time < 2; ++time) {
    Toggle(1, "Escape");
    EXPECT_TRUE(Await(1, ShowsTitle));
    room.StepSeconds(3);  // behind a cover
    Join(1, code);
    for (int device = 0; device < 4; ++device) EXPECT_EQ(Cards(device), now);
  }

  for (int device : {0, 3}) Toggle(device, "Return");
  Toggle(1, "Escape");  // the only one who was not ready
  for (int device : {0, 2, 3}) EXPECT_TRUE(Await(device, IsInBattle));
}

TEST_F(OnlineLobbyTest, WhenTheHostFallsAsleepTheOthersLandInTheMenuAndHostAnew) {
  Gather(3);
  SetOff(3);
  EXPECT_FALSE(room.On(1, [] { return Shows("Waiting for the host"); }));
  room.Kill(0);
  EXPECT_TRUE(AwaitText(1, "Waiting for the host", 6));
  for (int device : {1, 2}) ASSERT_TRUE(AwaitText(device, "connection to the host was lost", 50));
  room.StepSeconds(3);
  for (int device : {1, 2})
    EXPECT_TRUE(room.On(device, [] {
      return ShowsTitle() && Shows("connection to the host was lost") && !Shows("Waiting for the host");
    }));

  Join(1, Host(2));
  for (int device : {1, 2}) Toggle(device, "Return");
  for (int device : {1, 2}) EXPECT_TRUE(Await(device, IsInBattle));
}

TEST_F(OnlineLobbyTest, AHostWhoClosesTheLobbyCanOpenAnother) {
  Gather(2);
  Press(0, {"Escape"});
  EXPECT_TRUE(AwaitText(1, "The host has left", 1));
  room.StepSeconds(1);
  for (const bool isLooking : {false, true}) {  // a pause under the cover would leave it there for good
    for (int device : {0, 1}) room.On(device, [&] { Application::Current().ReportFocus(isLooking); });
    room.StepSeconds(1);
  }
  room.StepSeconds(1);
  for (int device : {0, 1})
    EXPECT_TRUE(room.On(device, [] { return ShowsTitle() && !SceneManager::FindByName("Lost session cover"); }));
  code = Host(0);
  room.StepSeconds(3);
  EXPECT_TRUE(room.Keeper(0).IsRoomCreated());
  Join(1, code);
  SetOff(2);
}

TEST_F(OnlineLobbyTest, FromTheBattleAClientLeavesAloneAndTheHostGivesUpForAll) {
  const auto play = [&] {
    SetOff(3);
    for (int device = 0; device < 3; ++device) EXPECT_TRUE(room.On(device, IsBoarding));
    EXPECT_TRUE(Await(
        2, [] { return !IsBoarding(); }, 11));
    for (int device = 0; device < 3; ++device)
      EXPECT_TRUE(Await(
          device, [] { return HeroesOnTheFloor() == 3; }, 5));
    room.StepSeconds(2);
  };
  launch = LaunchWithRealBattle;
  Gather(3);
  play();
  Toggle(1, "Escape");
  Press(1, {"Right", "Return"});
  EXPECT_TRUE(Await(1, ShowsTitle));
  EXPECT_TRUE(room.On(0, IsInBattle) && room.On(2, IsInBattle));
  room.On(0, [] {
    MoneyRegulator().SetMoney(100);
    GameResultData::PlaythroughWinTimes()->SetValue(1);
  });
  Press(0, {"Escape", "Down", "Down", "Return", "Right", "Return"});
  for (int device : {0, 2}) EXPECT_TRUE(AwaitText(device, "DEFEAT")) << device;
  for (int device : {0, 2}) EXPECT_TRUE(AwaitText(device, "Gasket's bill", 30)) << device;
  for (int device : {0, 2}) EXPECT_TRUE(Await(device, ShowsTitle, 20)) << device;
  for (int device : {0, 2}) EXPECT_FALSE(room.On(device, [] { return Shows("has left"); })) << device;
  const auto bank = [] { return MoneyRegulator().GetStockedMoney(); };
  EXPECT_GT(room.On(2, bank), room.On(1, bank));
  EXPECT_EQ(room.On(2, bank), room.On(0, bank));
  room.StepSeconds(3);

  code = Host(1);
  Join(0, code);
  Join(2, code);
  play();
}

TEST_F(OnlineLobbyTest, AGuestInABattleCanAskToLeave) {
  launch = LaunchWithRealBattle;
  Gather(3);
  SetOff(3);
  ASSERT_TRUE(Await(
      1, [] { return !IsBoarding() && HeroesOnTheFloor() == 3; }, 14));
  room.StepSeconds(2);
  Toggle(1, "Escape");
  EXPECT_TRUE(room.On(1, [] { return Shows("Leave the crew?"); }));
  room.On(0, [] { Matchmaker::Instance->CancelJoining(); });
  EXPECT_TRUE(AwaitText(1, "The host has left", 1));
  EXPECT_TRUE(Await(1, ShowsTitle, 20));
  room.Step(15);
  EXPECT_FALSE(room.On(1, [] { return Shows("Leave the crew?"); }));
}

TEST_F(OnlineLobbyTest, AClientCanTurnBackWhileTheCrewIsBoarding) {
  launch = LaunchWithRealBattle;
  Gather(3);
  SetOff(3);
  room.StepSeconds(1);
  Toggle(1, "Escape");
  Press(1, {"Right", "Return"});
  EXPECT_TRUE(Await(1, ShowsTitle, 3));
  for (int device : {0, 2})
    EXPECT_TRUE(Await(
        device, [] { return !IsBoarding() && HeroesOnTheFloor() == 2; }, 14));
}

TEST_F(OnlineLobbyTest, AClientWhoseCountdownLagsArrivesWithItsOwnHeroAlone) {
  Gather(2);
  const std::string hero = HeroOf(Cards(1)[1]);
  for (int device : {0, 1}) Toggle(device, "Return");
  room.StepSeconds(2);
  room.On(1, [] { Panel().StartCountDown(); });  // as if the word had come only now
  ASSERT_TRUE(Await(1, IsInBattle));
  EXPECT_EQ(room.On(1, Crew), Texts{hero});
}

TEST_F(OnlineLobbyTest, WhoeverPressesTwiceStillJoinsAndCanTurnBackLater) {
  SwitchOn(1);
  Press(0, {"Down", "Down", "Return"});
  Press(0, {"Right", "Return", "Return"});
  room.StepSeconds(0.6f);
  EXPECT_TRUE(room.On(0, ShowsConnecting));
  Press(0, {"Return"});
  EXPECT_TRUE(AwaitText(0, "Play on this device", 1));
}

TEST_F(OnlineLobbyTest, WhoeverTurnsBackWhileConnectingLeavesNoCard) {
  Gather(2, 1);
  AskToJoin(2, code);
  ASSERT_TRUE(Await(0, [] { return Matchmaker::Instance->Runner()->ActivePlayers().Count() == 3; }));
  room.On(2, &JoinPlayerNetworkController::LeaveSession);
  room.StepSeconds(1);
  EXPECT_EQ(Cards(0).size(), 2u);
}

TEST_F(OnlineLobbyTest, WhoeverComesAsTheHostGoesIsSentHome) {
  SwitchOn(2);
  code = Host(0);
  AskToJoin(1, code);
  ASSERT_TRUE(Await(0, [] { return Matchmaker::Instance->Runner()->ActivePlayers().Count() == 2; }));
  room.On(0, &JoinPlayerNetworkController::LeaveSession);
  room.StepSeconds(3);
  EXPECT_TRUE(room.On(1, ShowsTitle)) << room.On(1, ShownTexts);
  EXPECT_FALSE(room.On(1, ShowsLobby));
}

TEST_F(OnlineLobbyTest, AHostWhoPressesTwiceDoesNotSetOffAlone) {
  SwitchOn(1);
  Press(0, {"Down", "Return", "Return"});
  ASSERT_TRUE(Await(0, ShowsLobby));
  Press(0, {"Return"});
  room.StepSeconds(1);
  EXPECT_EQ(room.On(0, Countdown), "");
  Toggle(0, "Return");
  EXPECT_EQ(room.On(0, Countdown), "3");
}

TEST_F(OnlineLobbyTest, OtherDevicesSeatsLackNoControllerAndEmptyOnesAskForNoPress) {
  Gather(2);
  for (int device : {0, 1}) {
    room.On(device, [] {
      PlayerDisconnectController::Instance->CheckIsAnyPlayerLostController();
      EXPECT_FALSE(Shows(" lost "));
      EXPECT_TRUE(Shows("Waiting for a player") && !Shows("to join"));
    });
  }
}

TEST_F(OnlineLobbyTest, AGuestWithoutAControllerIsNotCalledPlayerOne) {
  Gather(2);
  room.On(1, [] {
    Input::Current().GetPlayer(0)->RemoveAllControllers();
    PlayerDisconnectController::Instance->CheckIsAnyPlayerLostController();
  });
  EXPECT_TRUE(AwaitText(1, "You have lost your controller", 1));
}

TEST_F(OnlineLobbyTest, OnlyTheOwnCardAnnouncesItsConfirmationAndThatMakesNobodyReady) {
  Gather(2);
  const Texts seats = Cards(0);
  const auto redrawsOnHost = [&](int card) {
    const auto name = [&] { return Card(card).GetObject().FindChild("Pivot/Taken/Name")->Find<Label>(); };
    room.On(0, [&] { name()->SetText("stale"); });
    room.On(1, [&] { Card(card).SendSelectedOk(); });
    room.StepSeconds(1);
    return room.On(0, [&] { return name()->GetText() != "stale"; });
  };
  EXPECT_TRUE(redrawsOnHost(1));
  EXPECT_EQ(Cards(0), seats);
  EXPECT_FALSE(redrawsOnHost(0));
}

TEST_F(OnlineLobbyTest, WithoutTheRoomAClientCanTakeTheSeatOfItsIdWithTheControllerItUsedLast) {
  Gather(1, 1);
  room.On(0, [] { RoomNetworkHandler::Instance->CanProcessRoomData(false); });
  Join(1, code);
  room.On(1, [] { Input::Current().GetPlayer(0)->RemoveAllControllers(); });
  Press(1, {"Up"});
  room.On(1, [] {
    JoinPlayerNetworkController::instance->AddPlayerNetwork();
    EXPECT_EQ(Crew().size(), 1u);
    EXPECT_TRUE(Input::Current().GetPlayer(1)->Has(ControllerType::Keyboard));
    for (int seat = 0; seat < 4; ++seat) EXPECT_EQ(Card(seat).TakesInput(), seat == 1) << seat;
  });
}

TEST_F(OnlineLobbyTest, AClientSpeaksForItselfAlone) {
  Gather(3);
  const Texts seats = Cards(0);
  room.On(1, [] {
    RoomNetworkHandler::Instance->RPC_RequestReadyStatus({3}, true);
    RoomNetworkHandler::Instance->RPC_StartCountdown(true);
    RoomNetworkHandler::Instance->RPC_NotifyShutdownFromHost(3);
    Matchmaker::Instance->BroadcastSelectedData(0);
    for (int hero = 0; hero < 2; ++hero) Matchmaker::Instance->BroadcastCharacterChange(2, hero * 2, hero);
    for (int hero : {1001, -1}) Matchmaker::Instance->BroadcastCharacterChange(2, 1, hero);
  });
  room.StepSeconds(1);
  for (int device = 0; device < 3; ++device) {
    EXPECT_EQ(Cards(device), seats);
    EXPECT_EQ(room.On(device, Countdown), "");
  }

  const int other = HeroOf(seats[1]) == "Bolt" ? 1 : 0;
  room.On(1, [&] { JoinPlayerNetworkController::instance->SentDataCharacterChange(2, 1, other); });
  room.StepSeconds(1);
  EXPECT_EQ(Cards(2)[1], other == 0 ? "P2 Bolt" : "P2 Wren");
}

TEST_F(OnlineLobbyTest, NobodyKeepsTheOthersBusyBySayingReadyWithoutEnd) {
  Gather(3);
  const uint64_t before = room.network.bytesSent;
  int changes = 0;
  for (int frame = 0; frame < 600; ++frame) {
    room.On(1, [&] {
      for (int i = 0; i < 10; ++i) RoomNetworkHandler::Instance->RPC_RequestReadyStatus({2}, (i + frame / 3) % 2 == 1);
    });
    const Texts cards = Cards(2);
    room.Step();
    changes += Cards(2) != cards;
  }
  EXPECT_LT(room.network.bytesSent - before, 500'000u);
  EXPECT_GT(changes, 3);
  EXPECT_LT(changes, 15) << "each clicks";
  for (const bool isReady : {true, false}) {
    room.On(1, [&] { RoomNetworkHandler::Instance->RPC_RequestReadyStatus({2}, isReady); });
    room.StepSeconds(3);
    EXPECT_EQ(Cards(2)[1].back() == '!', isReady);
  }
}

TEST_F(OnlineLobbyTest, OnlySoundAndNewerPackagesOfAnOpenRoomCount) {
  Gather(2);
  const PlayerNetworkRoomData host{1, 0, {1}, 0};
  const struct {
    int version;
    PlayerNetworkRoomData own;
    const char* shown;
    bool isClosed = false;
  } packages[] = {
      {13, {2, 1, {2}, 1}, "P2 Wren"}, {12, {2, 1, {2}, 2}, "P2 Wren"},        {13, {2, 1, {2}, 2}, "P2 Wren"},
      {14, {2, 3, {2}, 3}, "P4 Pip"},  {15, {2, 1, {2}, 2}, "P4 Pip", true},   {16, {2, 4, {2}, 2}, "P4 Pip"},
      {17, {2, -1, {2}, 2}, "P4 Pip"}, {18, {2, 0, {2}, 2}, "P4 Pip"},         {19, {2, 1, {2}, -5}, "P4 Pip"},
      {20, {1, 1, {1}, 2}, "P4 Pip"},  {21, {2, 1, {2}, 6, true}, "P2 Moss!"},
  };
  for (const auto& package : packages) {
    room.On(1, [&] {
      JoinPlayerNetworkController::instance->SetClosedRoom(package.isClosed);
      JoinPlayerNetworkController::instance->ClientReceiveRoomData(package.version, {host, {}, package.own, {}});
    });
    EXPECT_EQ(Cards(1), (Texts{"P1 Bolt", package.shown})) << package.version;
  }
}

TEST_F(OnlineLobbyTest, TheRoomSeatsNobodyTwiceOrBeyondFourAndLosesNoHeroToThem) {
  Gather(1);
  room.On(0, [&] {
    RoomNetworkHandler& handler = *RoomNetworkHandler::Instance.Get();
    for (int player : {1, 1, 1, 7, 7, 8, 9, 10})
      handler.ProcessPlayerJoin({player}, handler.GetRandomAvailableCharacter());
    std::set<int> heroes;
    for (const auto& [id, seat] : handler.Room()) heroes.insert(seat.characterID);
    EXPECT_EQ(heroes.size(), 4u);
    EXPECT_FALSE(handler.Room().Contains(10));

    room.Runner(0).Spawn(AssetStore::Load<SceneObject>("Session/RoomHandler"));
    room.Game(0).Step();
    EXPECT_EQ(RoomNetworkHandler::Instance.Get().Get(), &handler) << "a second handler goes, the first one stays";
  });
  EXPECT_EQ(Cards(0).size(), 4u);
}

TEST_F(OnlineLobbyTest, APlayerWithoutACardIsSentAwayWhenTheCountdownEnds) {
  Gather(2, 1);
  room.On(0, [] { RoomNetworkHandler::Instance->CanProcessRoomData(false); });
  Join(2, code);
  room.On(0, [] { RoomNetworkHandler::Instance->CanProcessRoomData(true); });
  EXPECT_EQ(Cards(0).size(), 2u);
  SetOff(2);
  EXPECT_EQ(room.Runner(0).ActivePlayers().Count(), 2);
  EXPECT_TRUE(Await(2, ShowsTitle));
  EXPECT_TRUE(room.On(2, [] { return Shows("That room is closed"); }));
}

}  // namespace
}  // namespace gearlock
