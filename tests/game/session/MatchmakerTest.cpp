#include <regex>

#include "engine/data/Text.h"
#include "engine/input/InputScript.h"
#include "engine/net/BuildNumber.h"
#include "engine/net/SessionCore.h"
#include "engine/online/Application.h"
#include "engine/online/Http.h"
#include "engine/ui/Button.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/Label.h"
#include "engine/ui/TextInput.h"
#include "game/core/events/GameEvent.h"
#include "game/core/observable/Variables.h"
#include "game/data/registry/PauseExtension.h"
#include "game/presentation/text/GameTextManager.h"
#include "game/rewards/result/GameResultControllerNetwork.h"
#include "game/session/Role.h"
#include "game/session/SessionCrew.h"
#include "game/session/lobby/PlayerJoinMgr.h"
#include "game/session/matchmaking/NetworkConnectionWatcher.h"
#include "game/session/matchmaking/NetworkPingInfo.h"
#include "game/session/matchmaking/VersionChecker.h"
#include "tests/support/TestRoom.h"

namespace gearlock {
namespace {

using Status = Matchmaker::RoomCreationStatus;

/// Hosting and joining without the rest of the menu.
constexpr char kRooms[] = R"({ "objects": [
  { "name": "Main camera", "components": { "Camera": { "background": "night" } } },
  { "template": "Theme/Events" },
  { "template": "Session/Matchmaker" },
  { "template": "Session/RoomSetup", "active": false },
  { "template": "Session/JoinRoom" },
  { "template": "Theme/Screen", "name": "Menu", "components": { "ScreenFocus": { "_preferred": ["Host"] },
      "GameEventListener": { "gameEvent": "Game/EventTrigger/Multiplayer/Trigger_Multiplayer_Menu_Closed", "Persistent": true,
        "response": [ { "to": ".", "call": "SetActive", "args": [true] } ] } }, "children": [
    { "template": "Theme/MainButton", "name": "Host", "components": { "Rectangle": { "position": [0, 70] }, "Button": { "onClick": [
        { "to": "/Room set-up", "call": "SetActive", "args": [true] }, { "to": "/Menu", "call": "SetActive", "args": [false] } ] } },
      "overrides": { "Text": { "components": { "GameTextLektReplacer": { "textId": "multiplayer_ui_createTitle" } } } } },
    { "template": "Theme/Button", "name": "Guest", "components": { "Rectangle": { "position": [0, -70] }, "Button": { "onClick": [
        { "to": "/Join room:PlayerJoinMgr", "call": "OpenUIJoinMultiplayer" }, { "to": "/Menu", "call": "SetActive", "args": [false] } ] } },
      "overrides": { "Text": { "components": { "GameTextLektReplacer": { "textId": "multiplayer_ui_joinTitle" } } } } }
  ] }
] })";

/// Games that stand in the real screens for hosting and joining.
struct MatchmakerTest : testing::Test {
  void AddGames(int count) {
    room.AddGames(count, [this] {
      const int game = room.Count() - 1;
      LoadData<GameEvent>("EventTrigger/Multiplayer/Trigger_Multiplayer_Host_Left")->RegisterOnRaise([this, game] {
        ++sentHome[game];
      });
      AssetStore::Current().AddScene("Rooms", kRooms);
      SceneManager::Load("Rooms");
      room.Game(game).Step(2);
    });
  }

  /// By the names of a root object and of those below it.
  template <class T>
  Ref<T> At(int game, const std::string& path) {
    return room.On(game, [&] {
      Ref<SceneObject> object;
      for (const std::string& name : Split(path, "/"))
        object = object ? object->FindChild(name) : SceneManager::FindByName(name, true);
      return object->Find<T>();
    });
  }
  /// Empty while it is hidden.
  std::string Shown(int game, const std::string& path) {
    const Ref<Label> label = At<Label>(game, path);
    return label->IsActiveAndEnabled() ? label->GetText() : "";
  }
  std::string Text(const std::string& id) {
    std::string text;
    EXPECT_TRUE(room.On(0, [&] { return GameTextManager::GetText("multiplayer_ui_" + id, text); })) << id;
    return text;
  }
  void Click(int game, const std::string& path) {
    room.On(game, [&] { At<Button>(game, path)->Click(); });
    room.Step(3);
  }
  bool JoinByScreen(int game, const std::string& code) {
    Click(game, "Menu/Guest");
    Click(game, "Join room/Dialog/Main/By code");
    room.On(game, [&] { At<TextInput>(game, "Join room/Dialog/Private/Code")->SetText(code); });
    Click(game, "Join room/Dialog/Private/Join");
    return room.Await(game);
  }
  std::string Console(int game) { return Shown(game, "Join room/Dialog/Console"); }
  std::string Notice(int game) { return Shown(game, "Matchmaker/Notice/Corner/Banner/Text"); }
  bool CanTryAgain(int game) { return At<Button>(game, "Join room/Dialog/Private/Join")->IsInteractable(); }
  bool IsConnected(int game) { return room.On(game, Role::IsConnected); }
  void ServeVersion(int game, const std::string& own, HttpAnswer answer) {
    room.On(game, [&] {
      Application::Current().version = own;
      LoadData<LinkData>("Variable/Multiplayer/Link_Latest_Version")->link = "https://example.invalid/version";
      Game::Current().Get<Http>().answers = [answer](const HttpMessage&) { return answer; };
    });
  }

  std::map<int, int> sentHome;
  TestRoom room{kBadLine};
};

TEST_F(MatchmakerTest, FourMeetByTheCodeOnTheHostsScreenAndAFifthIsToldThatItIsFull) {
  AddGames(5);
  Click(0, "Menu/Host");
  Click(0, "Room set-up/Dialog/Choices/Private");
  ASSERT_TRUE(room.Await(0));
  const std::string code = Shown(0, "Room set-up/Room/Code");
  EXPECT_TRUE(std::regex_match(code, std::regex("[0-9A-F]{4}[0-9]{2,4}"))) << code;
  EXPECT_FALSE(At<Button>(0, "Room set-up/Dialog/Back")->IsActiveAndEnabled());

  const auto paused = [&](int game) { return room.On(game, [] { return PauseExtension::GetPauseVariable(); }); };
  for (int game : {0, 1}) room.On(game, [&] { paused(game)->SetValue(true); });
  for (int game : {1, 2, 3}) ASSERT_TRUE(JoinByScreen(game, ToLower(code)));
  room.StepSeconds(2);
  EXPECT_TRUE(paused(0)->Value());
  EXPECT_FALSE(paused(1)->Value());

  for (int game : {0, 1, 2, 3}) {
    List<Color> colors;
    for (PlayerRef player : room.Runner(game).ActivePlayers()) {
      const Color color = room.Keeper(game).GetPlayerColor(player);
      EXPECT_EQ(color, room.Keeper(0).GetPlayerColor(player));
      EXPECT_FALSE(colors.Contains(color) || color == Color::White());
      colors.Add(color);
    }
    EXPECT_EQ(colors.Count(), 4);
    room.On(game, [] {
      EXPECT_TRUE(GameResultControllerNetwork::Instance);
      EXPECT_FALSE(Application::Current().ScreenMaySleep());
    });
  }
  EXPECT_EQ(Shown(0, "Ping(Clone)/Text"), "HOST");
  EXPECT_NEAR(std::stoi(Shown(1, "Ping(Clone)/Text")), 180, 80);

  EXPECT_FALSE(JoinByScreen(4, code));
  EXPECT_EQ(Console(4), Text("roomAlreadyFull"));

  const Color freed = room.Keeper(0).GetPlayerColor({3});
  room.On(2, [] { Matchmaker::Instance->CancelJoining(); });
  room.StepSeconds(1);
  EXPECT_EQ(Notice(2), "");
  EXPECT_EQ(room.Keeper(0).GetAvailableColor(), freed);
  Click(4, "Join room/Dialog/Private/Join");
  EXPECT_TRUE(room.Await(4));
  EXPECT_EQ(sentHome, (std::map<int, int>{{2, 1}}));
}

TEST_F(MatchmakerTest, AStrangerIsToldWhyAndMayTryAgain) {
  AddGames(4);
  ASSERT_TRUE(room.Host(0));
  const std::string code = room.Keeper(0).RoomCode();
  const auto expectRefusal = [&](int game, const std::string& typed, const std::string& words) {
    EXPECT_FALSE(JoinByScreen(game, typed));
    EXPECT_EQ(Console(game), words);
    room.Step(3);
    EXPECT_EQ(room.Keeper(game).CurrentRoomStatus(), Status::None);
    EXPECT_TRUE(CanTryAgain(game));
  };
  expectRefusal(1, "WRONG", Text("noRoomFound"));
  room.On(2, [] { Application::Current().version = "99.0"; });
  expectRefusal(2, code, Text("otherVersion"));
  expectRefusal(2, "WRONG", Text("noRoomFound"));
  room.On(0, [&] { room.Runner(0).SetOpen(false); });
  expectRefusal(3, code, Text("roomNotAvailable"));
  room.network.isReachable = false;
  expectRefusal(1, "WRONG", Text("noServer"));
  EXPECT_TRUE(sentHome.empty());
}

TEST_F(MatchmakerTest, QuickJoinFindsPublicRoomsOfItsOwnVersionOnly) {
  AddGames(4);
  ASSERT_TRUE(room.Host(0));
  Click(2, "Menu/Guest");
  Click(2, "Join room/Dialog/Main/Quick join");
  EXPECT_EQ(Console(2), Text("lookingForRoom"));
  EXPECT_FALSE(room.Await(2));

  EXPECT_EQ(Console(2), Text("noRoomFound"));

  room.On(3, [] { Application::Current().version = "99.0"; });
  ASSERT_TRUE(room.Host(3, true));
  Click(2, "Join room/Dialog/Main/Quick join");
  EXPECT_FALSE(room.Await(2));
  EXPECT_EQ(Console(2), Text("otherVersion"));

  ASSERT_TRUE(room.Host(1, true));
  Click(2, "Join room/Dialog/Main/Quick join");
  ASSERT_TRUE(room.Await(2));
  EXPECT_EQ(room.Runner(1).ActivePlayers().Count(), 2);

  // Whoever presses once more before the lobby has opened stays in the room.
  const auto session = [&] { return room.On(2, [] { return Matchmaker::Instance->Runner(); }); };
  const Ref<NetworkRunner> joined = session();
  Click(2, "Join room/Dialog/Main/Quick join");
  EXPECT_EQ(session(), joined);
}

TEST_F(MatchmakerTest, TheVersionGateComparesMajorNumbers) {
  const auto latest = [](std::string body) { return HttpAnswer{HttpResult::Success, 200, body, ""}; };
  const struct {
    std::string own;
    HttpAnswer answer;
    std::string refusal;
  } cases[] = {
      {"2.0.1", latest(R"({ "latest_version": "2.5.0" })"), ""},
      {"10.0", latest(R"({ "latest_version": "9" })"), ""},
      {"2.9.9", latest(R"({ "latest_version": "3.0.0" })"), "appNotLatest"},
      {"2.0", latest("<html>"), "connectionFailed"},
      {"2.0", latest(R"({ "latest_version": "new" })"), "connectionFailed"},
      {"2.0", {HttpResult::ConnectionError, 0, "", "no network"}, "connectionFailed"},
  };
  for (const auto& [own, answer, refusal] : cases) {
    SCOPED_TRACE(own + answer.body);
    const int game = room.Count();
    AddGames(1);
    ServeVersion(game, own, answer);
    if (!answer.error.empty()) room.Game(game).ExpectError("Failed Access link version: no network");
    Click(game, "Menu/Guest");
    Click(game, "Menu/Host");
    ASSERT_EQ(room.Host(game), refusal.empty());
    if (refusal.empty()) continue;
    EXPECT_EQ(Console(game), Text(refusal));
    EXPECT_EQ(room.Keeper(game).CurrentRoomStatus(), Status::None);
    EXPECT_EQ(sentHome[game], 0);
    room.StepSeconds(1.6f);
    EXPECT_EQ(sentHome[game], 1);
  }
}

TEST_F(MatchmakerTest, AnAttemptThatWasGivenUpDoesNotDisturbTheNext) {
  AddGames(2);
  ASSERT_TRUE(room.Host(0));
  const std::string code = room.Keeper(0).RoomCode();

  // Cancelled while it waits for the version.
  ServeVersion(1, "99", {HttpResult::Success, 200, R"({ "latest_version": "1" })", ""});
  room.On(1, [] {
    Matchmaker::Instance->TryCreateRoom(true);
    Matchmaker::Instance->CancelJoining();
  });
  room.StepSeconds(1);
  EXPECT_FALSE(room.HasRunner(1));
  EXPECT_EQ(room.Keeper(1).CurrentRoomStatus(), Status::None);

  // Refused, then replaced while it searches: both report later.
  ServeVersion(1, "1", {HttpResult::Success, 200, "", ""});
  EXPECT_FALSE(room.Host(1));
  room.On(1, [&] {
    room.Keeper(1).app_version = room.Keeper(0).app_version;
    room.Keeper(1).TryConnectSharedSession(false, true, "WRONG");
    room.Keeper(1).TryConnectSharedSession(false, true, code);
  });
  room.StepSeconds(5);
  EXPECT_TRUE(IsConnected(1));
  EXPECT_TRUE(room.Keeper(1).IsRoomCreated());
  EXPECT_TRUE(sentHome.empty());
}

TEST_F(MatchmakerTest, AnErrorInTheStartIsAFailedStart) {
  AddGames(1);
  room.On(0, [] {
    NetworkServices::Current().makeTransport = []() -> std::unique_ptr<Transport> {
      throw std::runtime_error("no socket");
    };
  });
  room.Game(0).ExpectError("no socket");
  Click(0, "Menu/Host");
  Click(0, "Room set-up/Dialog/Choices/Public");
  EXPECT_EQ(Shown(0, "Room set-up/Dialog/Console"), "Failed to join room : Other");
  EXPECT_TRUE(At<Button>(0, "Room set-up/Dialog/Choices/Public")->IsActiveAndEnabled());
  room.StepSeconds(2.1f);
  EXPECT_EQ(Shown(0, "Room set-up/Dialog/Console"), "");
  EXPECT_EQ(room.Keeper(0).CurrentRoomStatus(), Status::None);
}

struct HostGoneTest : MatchmakerTest, testing::WithParamInterface<bool> {};
INSTANTIATE_TEST_SUITE_P(QuitsOrFallsAsleep, HostGoneTest, testing::Bool());

TEST_P(HostGoneTest, EverybodyIsToldSentHomeAndCanHostAnew) {
  AddGames(3);
  room.network.conditions.loss = 0;
  room.Join();
  room.On(1, [] { SessionCrew::Remember({3}, "Moss"); });
  const bool fallsAsleep = GetParam();
  if (fallsAsleep) {
    room.Step(500, 0.1f);  // longer than the watcher's limit, with a host that is well
    room.Kill(0);
    room.Step(440, 0.1f);
    EXPECT_TRUE(IsConnected(1));
    room.Step(50, 0.1f);
  } else {
    room.On(0, [] { Matchmaker::Instance->CancelJoining(); });
    room.StepSeconds(1);
  }
  for (int game : {1, 2}) {
    EXPECT_FALSE(IsConnected(game));
    EXPECT_EQ(sentHome[game], 1);
    room.On(game, [] {
      EXPECT_FALSE(NetworkPingInfo::instance || NetworkConnectionWatcher::Instance ||
                   GameResultControllerNetwork::Instance);
      SceneManager::Load("Rooms");
    });
    room.Step(3);
    EXPECT_EQ(Notice(game), Text(fallsAsleep ? "connectionLost" : "hostLeft"));
  }

  Click(1, "Menu/Host");
  Click(1, "Room set-up/Dialog/Choices/Private");
  ASSERT_TRUE(room.Await(1));
  EXPECT_TRUE(JoinByScreen(2, Shown(1, "Room set-up/Room/Code")));
  room.StepSeconds(1);
  EXPECT_TRUE(room.On(2, [] { return static_cast<bool>(NetworkConnectionWatcher::Instance); }));
}

TEST_F(MatchmakerTest, ASlowLineIsShownCappedOrEndsTheSessionWhereThatIsAskedFor) {
  room.network.conditions = {.delay = 0.4};
  room.AddGames(2);
  room.AddGames(1, [] {
    AssetStore::Current().AddTemplate("StrictPing", R"({ "template": "Session/PingInfo",
      "components": { "NetworkPingInfo": { "autoDisconnectOnMaxPing": true } } })");
    Game::Current().Scenes().LoadText(R"([ { "template": "Session/Matchmaker",
      "components": { "Matchmaker": { "_networkPingInfoPrefab": "template:StrictPing" } } } ])");
  });
  room.Join();
  room.StepSeconds(8);
  EXPECT_TRUE(IsConnected(2));
  room.StepSeconds(6);
  EXPECT_FALSE(IsConnected(2));
  EXPECT_EQ(Notice(2), Text("connectionLost"));
  EXPECT_EQ(Shown(1, "Ping(Clone)/Text"), "500ms");
}

TEST_F(MatchmakerTest, TheHostsSignFollowsTheLanguage) {
  room.AddGames(1);
  room.Join();
  room.On(0, [] { GameTextManager::LoadLanguage("France"); });
  EXPECT_EQ(Shown(0, "Ping(Clone)/Text"), "HÔTE");
}

TEST_F(MatchmakerTest, AGamepadAloneEntersACodeAndFindsItsWayBack) {
  AddGames(1);
  InputScript script(R"(
    pad 1 plug
    wait 3
    pad 1 press dpdown
    pad 1 press a
    wait 3
    pad 1 press a
    wait 3
    pad 1 press a  # out of the text field, and in again: a direction leaves it too
    wait 3
    pad 1 press a
    pad 1 press dpright
    pad 1 press a
    pad 1 press dpright
    pad 1 press a
    pad 1 press b
    wait 3
    pad 1 press b
    wait 3)");
  while (script.Step()) room.Step();
  EXPECT_EQ(At<TextInput>(0, "Join room/Dialog/Private/Code")->GetText(), "01");
  EXPECT_EQ(EventSystem::Current()->Selected()->Name(), "Host");
}

}  // namespace
}  // namespace gearlock
