// Every screen in every language, read by the proofreader at three sizes. With GEARLOCK_PICTURES=folder each language
// is drawn at one of the sizes instead, and its pictures are saved there.
#include <filesystem>

#include "engine/online/Application.h"
#include "engine/render/Camera.h"
#include "engine/render/RenderSystem.h"
#include "engine/render/Window.h"
#include "engine/ui/Button.h"
#include "game/battle/status/BattleStateVariable.h"
#include "game/core/events/TypedEvents.h"
#include "game/data/definitions/MoneyRegulator.h"
#include "game/data/definitions/NPCData.h"
#include "game/data/definitions/TankPartCollector.h"
#include "game/data/definitions/TankVariableDatabase.h"
#include "game/data/definitions/TutorialData.h"
#include "game/data/registry/CutsceneExtension.h"
#include "game/data/registry/GlobalConstant.h"
#include "game/data/registry/ProjectileExtension.h"
#include "game/data/registry/TutorialExtension.h"
#include "game/data/save/SaveGameExpedition.h"
#include "game/data/save/SaveGameTankDiscoveryVariable.h"
#include "game/data/save/SaveNoticeView.h"
#include "game/enemy/spawn/MonsterArenaManager.h"
#include "game/gameplay/items/ItemResourceInstanceData.h"
#include "game/mainmenu/merchant/UIMerchantMainController.h"
#include "game/mainmenu/missions/GameQuestGiver.h"
#include "game/mainmenu/missions/QuestPicker.h"
#include "game/mainmenu/title/MainMenuController.h"
#include "game/modifier/icons/UIModIconOnBattleManager.h"
#include "game/modifier/icons/UIModIconOnBattleView.h"
#include "game/presentation/text/GameTextManager.h"
#include "game/rewards/treasure/UITreasureController.h"
#include "game/stage/rooms/PortalManager.h"
#include "game/story/cutscene/CutscenePlayer.h"
#include "game/story/tutorial/GameplayTutorialModel.h"
#include "game/story/tutorial/TutorialController.h"
#include "game/worldmap/events/WorldMapEnemyEventView.h"
#include "game/worldmap/events/WorldMapNPCEventView.h"
#include "game/worldmap/info/WorldInfoPanel.h"
#include "game/worldmap/view/WorldMapController.h"
#include "tests/game/session/MenuRoad.h"
#include "tests/game/stage/StagePlay.h"
#include "tests/game/worldmap/Journey.h"
#include "tests/support/Detours.h"
#include "tests/support/Proofreader.h"
#include "tests/support/ScriptedCrew.h"
#include "tests/support/Seat.h"
#include "tests/support/Thumbs.h"

namespace gearlock {
namespace {

// Wide, nearly square and very wide. The order counts: kLanguages picks from it by index, and the
// last size is the one that stays set after Look has gone through them.
constexpr Vector2Int kSizes[] = {{1280, 720}, {1024, 768}, {2400, 1080}};

// The spoken name is what the system reports, and it also names the tests and the pictures. The
// file is the name that LoadLanguage takes, which differs for German and French.
struct Language {
  const char *spoken, *file;
  Vector2Int pictureSize;
};
// The test names are made from this through PrintToStringParamName, so the spoken name must
// consist of letters, digits and underscores.
void PrintTo(const Language& language, std::ostream* out) { *out << language.spoken; }
constexpr Language kLanguages[] = {
    {"English", "English", kSizes[0]}, {"German", "Germany", kSizes[1]}, {"French", "France", kSizes[2]}};

// False for an object that doesn't exist as well as for one that is switched off, itself or
// through a parent. Callers use it to find out which screen they are on.
bool IsShown(const std::string& name) {
  const Ref<SceneObject> object = SceneManager::FindByName(name);
  return object && object->IsActiveInHierarchy();
}

// A missing object ends the test with its name in the message, instead of a null reference
// somewhere later. What may be absent is asked for with IsShown first.
SceneObject& Shown(const std::string& name) {
  if (!IsShown(name)) throw std::runtime_error(name + " is not on the screen");
  return *SceneManager::FindByName(name);
}

void AddModifiers(std::initializer_list<const char*> ids) {
  for (const char* id : ids) VariableGetter::GetAddModifierTrigger()->Raise(id);
}

// Takes the part of the asset's name after the prefix: "SeedVault" loads
// "Missions/Mission_SeedVault".
void TakeMission(const std::string& id) {
  VariableGetter::GetCurrentMission()->SetMissionData(
      AssetStore::Load<MissionSingle>("Missions/Mission_" + id)->Mission);
}

// A test walks through the game with the helpers below and calls Look, mostly by way of a screen's
// name given to Wait, Press or Click. The reader gathers what it finds wrong on the way, and
// TearDown reports it in one go, so one bad screen doesn't hide those behind it.
class EveryScreen : public testing::TestWithParam<Language> {
 protected:
  EveryScreen() {
    // Without a folder the window stays null, and Look takes that as the sign to go through the
    // sizes instead of saving pictures.
    if (!_folder) return;
    std::filesystem::create_directories(_folder);
    const Vector2Int size = GetParam().pictureSize;
    _window = Window::Open({.width = size.x, .height = size.y, .isHidden = true});
  }
  // Runs even if an ASSERT or an exception has ended the test early, so the faults found until
  // then are still told.
  void TearDown() override {
    if (const std::string faults = _reader.Faults(); !faults.empty()) ADD_FAILURE() << faults;
  }

  /// Makes the current game the one that is looked at.
  void Watch() {
    // The render system belongs to the current game, so this has to be called again for a new
    // game, and inside On for a game of a room. Frames aren't drawn as they pass; a picture is
    // drawn when Look asks for it.
    RenderSystem::Current().SetWindow(_window.get());
    RenderSystem::Current().DrawEachFrame(false);
  }
  void Speak() { Application::Current().systemLanguage = GetParam().spoken; }
  // With a window it reads once and saves a picture. Otherwise it reads at each of the sizes and
  // moves the game on by three frames for each, 0.15 seconds in all, which a test that depends on
  // timing has to reckon with.
  void Look(const std::string& screen) {
    if (_window) {
      _reader.Read(screen);
      // The test's name is "FirstStart/English", of which the first half is kept. Its first
      // picture becomes "English-FirstStart-001-loading.png". The class isn't part of the name, so
      // tests of EveryScreen and EveryRoomScreen should not share one.
      const std::string tour = Split(testing::UnitTest::GetInstance()->current_test_info()->name(), "/")[0];
      SavePng(RenderSystem::Current().TakePicture(),
              fmt::format("{}/{}-{}-{:03}-{}.png", _folder, GetParam().spoken, tour, ++_pictures, screen));
      return;
    }
    for (const Vector2Int size : kSizes) {
      RenderSystem::Current().SetResolution(size.x, size.y, false);
      // What follows the map's camera comes to rest a little later.
      for (int frame = 0; frame < 3; ++frame) Game::Current().Step(1 / 60.0f);
      _reader.Read(screen);
    }
  }

  // The former game is destroyed before the new one is made, so nothing that refers to it may be
  // used afterwards. Language and window are set on the new game before it loads a scene. The
  // reader and the picture count carry on.
  TestGame& NewGame() {
    game.emplace(WithContent());
    Speak();
    Watch();
    return *game;
  }
  /// For a scene that starts without the loading screen.
  TestGame& NewBareGame() {
    // Elsewhere the loading scene brings in the texts, so here they are loaded by hand.
    NewGame();
    GameTextManager::LoadLanguage(GetParam().file);
    return *game;
  }
  // The preset is planted before the loading scene starts, so that scene and the menu after it
  // already find it.
  void OpenMenu(const std::string& preset = "After mission 6") {
    NewGame();
    PlantPreset(preset);
    SceneManager::Load("LoadingScene");
    game->Play("await scene MainMenuScene", 120);
  }

  // Each looks at the screen that it leads to, if that has a name.
  void Wait(float seconds, const std::string& screen = {}) {
    game->StepSeconds(seconds);
    if (!screen.empty()) Look(screen);
  }
  // The keys are separated by spaces and pressed one after the other: "Right Return" moves to the
  // right-hand answer and takes it. The look comes after the last of them.
  void Press(const std::string& keys, const std::string& screen = {}) {
    for (const std::string& key : Split(keys, " ")) game->Play("press " + key, 45);
    Wait(0, screen);
  }
  // Calls the button itself, with no mouse and no regard to what is selected. The 0.8 seconds let
  // the next screen open before it is read.
  void Click(const std::string& button, const std::string& screen = {}) {
    Shown(button).Find<Button>()->Click();
    Wait(0.8f, screen);
  }
  /// Presses on until the cutscene is over.
  void Hear(const std::string& cutscene) {
    // Does nothing if no cutscene is playing. Twelve rounds are the limit, so a scene that doesn't
    // end can't hang the test. Where there are two answers it takes the second.
    for (int line = 0; line < 12 && CutsceneExtension::IsCutscenePlaying(); ++line) {
      Wait(3, cutscene);
      Press(IsShown("Answers/Second") ? "Right Return" : "Return");
    }
  }
  // Starts a new game and returns once the map waits for a direction. The mission has to be set
  // before its quest is taken, and both before the channel that starts the journey is raised.
  void TravelToAFork(const std::string& mission, const std::string& preset = "All unlocked") {
    OpenMenu(preset);
    SitDown();
    TakeMission(mission);
    SceneManager::FindFirst<QuestPicker>(true)->TakeQuest(VariableGetter::GetCurrentMission()->Mission->Quest());
    RaiseChannel("Main Menu/Trigger_MainMenu_NewGame");
    game->Play("await scene WorldMapScene");
    // Waiting for a direction isn't enough, as a cutscene may lie over the fork. While a battle is
    // loaded there may be no map at all.
    const auto isHeldUp = [] {
      const Ref<WorldMapController> map = WorldMapController::Instance;
      return !map || !map->IsWaitingForDirection() || CutsceneExtension::IsCutscenePlaying();
    };
    // One thing is cleared away per second, up to thirty times. The gift is looked for first,
    // since it needs more keys than a plain Return.
    for (int step = 0; step < 30 && isHeldUp(); ++step) {
      Wait(1);
      if (IsShown("Root/Column"))
        Press("Return Right Return");  // a gift by the road
      else if (SceneManager::IsLoaded("GameplayScene"))
        LeaveBattle();  // one before the fork
      else if (CutsceneExtension::IsCutscenePlaying())
        Press("Return");
    }
    Wait(1);
  }
  // Raises the channel that follows a result instead of fighting, then gives the map four seconds
  // to come back.
  void LeaveBattle() {
    RaiseChannel("Win Lose/Trigger_Result_NextGame");
    Wait(4);
  }
  /// In the overview of the map, with the mouse, if one is in view.
  template <class Sight>
  void PointAt(const std::string& screen) {
    for (const Ref<Sight>& sight : SceneManager::FindAll<Sight>()) {
      const Vector3 place = Camera::Main()->WorldToViewportPoint(sight->Position());
      // Sights near the edges are passed over: the middle from 0.1 to 0.9 across and from 0.15 to
      // 0.85 upwards remains.
      if (!Rect(0.1f, 0.15f, 0.8f, 0.7f).Contains(place.XY())) continue;
      const Vector2 size = RenderSystem::Current().ScreenSize();
      // The viewport counts upwards and the mouse downwards, hence 1 - y. At 2400x1080 the point
      // (0.25, 0.75) is clicked at 600, 270. The size is asked for here because Look changes it.
      game->Play(fmt::format("click {:.0f} {:.0f}", place.x * size.x, (1 - place.y) * size.y));
      return Wait(1.5f, screen);
    }
  }

 private:
  // Set before the constructor's body runs, which relies on it. Null if the variable isn't set.
  const char* _folder = std::getenv("GEARLOCK_PICTURES");
  std::unique_ptr<Window> _window;  // outlives the game
  Proofreader _reader;
  // Counts through the whole test, even across several games, so screens of the same name get
  // different files.
  int _pictures = 0;

 protected:
  // Empty until NewGame. It stays empty in the tests with a room, whose games live in the room
  // instead.
  std::optional<TestGame> game;
};

TEST_P(EveryScreen, FirstStart) {
  NewGame();
  // Has to be set before the loading scene. The way then leads to OpeningScene, where OpenMenu
  // arrives in MainMenuScene.
  TutorialExtension::IsEnableTutorialVariable()->SetValue(true);
  SceneManager::Load("LoadingScene");
  // Short enough to catch the loading screen while it is still there.
  Wait(0.4f, "loading");
  game->Play("await scene OpeningScene", 120);
  Press("Escape", "skip");
  Press("Left Return");
  Hear("opening");
  Wait(2, "lobby");
  Press("Return", "ready");
  game->Play("await scene GameplayScene");
  Wait(2);
  Press("Escape Down", "first-pause");
  Press("Escape");
  for (int page = 0; page < 4; ++page) Wait(3, "lesson");
  Press("Z", "skip-lessons");
  Press("Left Return");
  game->Play("await scene MainMenuScene", 120);
  Hear("home");
  Wait(1, "menu");
}

TEST_P(EveryScreen, Lessons) {
  for (const char* lesson : {"Tutorial_Opening_2", "Tutorial_Opening_3", "Modifier_Portal"}) {
    // The crew plays in the game it is given, so it lives for one round and is gone before the
    // next NewBareGame replaces that game.
    ScriptedCrew crew(NewBareGame(), 1);
    TutorialExtension::IsEnableTutorialVariable()->SetValue(true);
    // The first letter tells lessons from the rest: "Tutorial_Opening_2" is looked up, while
    // "Modifier_Portal" gives null and gets its lesson from a forced stage.
    if (const Ref<TutorialData> data = *lesson == 'T' ? TutorialExtension::GetTutorial(lesson) : nullptr) {
      TutorialExtension::GetPlayingTutorialVariable()->SetValue(lesson);
      data->ApplyEnemy();
    } else {
      ForceStage("Portal");
    }
    SceneManager::Load("GameplayScene");
    for (int page = 0; page < 3; ++page) {
      // The condition is never met, so the crew plays for the whole time given.
      crew.PlayUntil([] { return false; }, 4);
      Look(lesson);
    }
  }
}

TEST_P(EveryScreen, Missions) {
  OpenMenu("All unlocked");
  Look("menu");
  Click("Buttons/Play", "missions");
  for (int page = 0; page < 3; ++page) Press("Right", "missions");
  Press("Return", "tanks");
  Press("Down Down", "other-tank");
  Press("Return", "chosen");
  for (const std::string row : {"Projectile", "Machine"}) {
    // Selects the row directly, so the test doesn't depend on how many presses lead there.
    Shown("Loadout/" + row).FindBelow<Selectable>()->Select();
    Wait(0.5f, row);
  }
  Click("Buttons/Relics", "relics");
  Press("Return Right", "basket");
  Press("Escape");
  Click("Buttons/Go", "question");
  Press("Right Return");
  // Optional, so that the controller can be pulled out later by resetting it. The first second
  // passes with the button up, which lets the game notice the pad before the press.
  std::optional<VirtualGamepad> pad(std::in_place);
  for (const bool isDown : {false, true, false}) {
    pad->SetButton("a", isDown);
    Wait(1);
  }
  Look("lobby");
  pad.reset();
  Wait(1, "controller-lost");
}

TEST_P(EveryScreen, Research) {
  OpenMenu();
  // Money and the met tank are put in before the research screen opens, so that it has something
  // to sell and to show.
  MoneyRegulator().SetStockMoney(800);
  SaveGameTankDiscoveryVariable::Get()->NoteTankEncountered("Dune Skipper");
  Click("Buttons/Research", "front");
  for (const std::string shelf : {"Relics", "Machines", "Shots"}) {
    Click("Front/" + shelf, shelf);
    // The last shelf stays open, because the purchase below is made on it.
    if (shelf != "Shots") Press("Escape");
  }
  Press("Return", "question");
  Press("Right Return");
  Wait(0.5f, "bought");
  Wait(4, "after");
  Press("Escape");
  Click("Front/Expedition");
  Press("Up Up Up Up", "expedition");
  Click("Way on/Send", "away");
  Press("Escape");
  // The wins are noted directly instead of being fought, which is enough to bring the expedition
  // home.
  for (int battle = 0; battle < 3; ++battle) SaveGameExpedition::Get()->OnWin();
  Click("Front/Expedition", "back");
  Click("Board/Claim");
  Wait(2, "found");
  Press("Return");
  Wait(2, "part");
}

TEST_P(EveryScreen, Settings) {
  OpenMenu();
  Click("Buttons/Settings", "settings");
  Click("Rows/Keys", "keys");
  Press("Right", "keys");
  Press("Right", "keys");
  Press("Return", "press-a-key");
  Press("K", "key-lost");
  Press("Escape", "question");
  // A fresh game is simpler than backing out of the question that is still open.
  OpenMenu();
  Click("Buttons/Settings");
  Click("Rows/Adjust", "adjust");
  Press("Escape Escape");
  // Shows the notice directly, with no need for saving to fail.
  SaveNoticeView::Tell("save-notice-failed");
  Wait(1, "save-notice");
}

/// The guest's screen, or the host's: only one game can draw.
class EveryRoomScreen : public EveryScreen {
 protected:
  // These are the places of the two games in the room, as On, Press and Join count them.
  static constexpr int kHost = 0, kGuest = 1;

  void Begin(int watched) {
    _watched = watched;
    // The qualified name makes sure that TestSession's own AddGames is called. Both games get the
    // language and start loading, but just the watched one gets the window, within On because
    // Watch works on the current game.
    room.TestSession::AddGames(
        2, [this] { Speak(), SceneManager::Load("LoadingScene"); }, WithContent());
    room.On(watched, [&] { Watch(); });
    room.StepSeconds(5);
  }
  // This and the two below hide the helpers of the same names in EveryScreen, which would step the
  // empty game. Time passes for both players, but the look runs on the watched side alone.
  void Wait(float seconds, const std::string& screen) {
    room.StepSeconds(seconds);
    room.On(_watched, [&] { Look(screen); });
  }
  void Press(int device, const std::string& keys) {
    for (const std::string& key : Split(keys, " ")) room.Press(device, KeyByName(key), 45);
  }
  void Click(int device, const std::string& button) {
    room.On(device, [&] { Shown(button).Find<Button>()->Click(); });
    room.Step(45);
  }
  // Leaves the host at the choice between a public and a private room, which the caller makes.
  void AskForARoom() {
    Click(kHost, "Buttons/Host");
    Press(kHost, "Return Return Right Return");  // the mission, the tank, "Yes"
  }
  /// From the guest's choice of rooms to the first fork.
  void TravelTogether() {
    // The room must be public and two seconds old before the guest searches, or there might be
    // nothing to join. Both confirm in the lobby, then the host alone goes past the briefing.
    AskForARoom();
    Click(kHost, "Choices/Public");
    room.StepSeconds(2);
    Click(kGuest, "Main/Quick join");
    Wait(5, "lobby");
    for (const int device : {kHost, kGuest}) Press(device, "Return");
    Wait(8, "briefing");
    Press(kHost, "Escape Left Return");
    Wait(4, "curtain");
    room.StepSeconds(12);
    // Opens the guest's shots and quests, so that the picture of the fork has them too.
    Press(kGuest, "Q E");
    Wait(0, "fork");
  }

  // Being a member of the derived class, it is destroyed before the window in the base class, to
  // which one of its games may draw.
  TestRoom room;

 private:
  int _watched = 0;
};

TEST_P(EveryRoomScreen, Host) {
  Begin(kHost);
  AskForARoom();
  Wait(0, "kind-of-room");
  Click(kHost, "Choices/Private");
  Wait(2, "private-lobby");
  Press(kHost, "Q");
  Wait(1, "our-tank");
  Press(kHost, "Escape");
  // Without a guest the rest would show the wrong screens, so the test stops here if joining
  // fails.
  ASSERT_TRUE(room.Join(kGuest, room.Keeper(kHost).RoomCode()));
  room.StepSeconds(1);
  Press(kHost, "Return");
  // Comes last, since nothing after it could reach the server.
  room.network.isReachable = false;
  Wait(1, "no-server");
}

TEST_P(EveryRoomScreen, Guest) {
  Begin(kGuest);
  Click(kGuest, "Buttons/Join");
  Wait(0, "join");
  // No host has opened a room yet, so the search runs out and shows what a player sees then.
  Click(kGuest, "Main/Quick join");
  Wait(0, "looking");
  Wait(12, "no-room");
  Click(kGuest, "Main/By code");
  Wait(0, "code");
  Click(kGuest, "Dialog/Back");

  TravelTogether();
  // The host vanishes without a farewell. The guest first sees that it is silent, and later,
  // within a minute at the most, that it is lost.
  room.Kill(kHost);
  Wait(8, "host-silent");
  // Runs inside the guest's game, so the text is fetched in the language that is on its screen.
  const auto isTold = [] { return Shows(GameTextManager::GetText("multiplayer_ui_connectionLost")); };
  ASSERT_TRUE(room.StepUntil([&] { return room.On(kGuest, isTold); }, 60));
  Wait(0.6f, "host-lost");
}

TEST_P(EveryRoomScreen, GuestWhoLeavesAtAFork) {
  Begin(kGuest);
  Click(kGuest, "Buttons/Join");
  TravelTogether();
  Press(kHost, "Escape Escape");  // the overview goes first
  Wait(0, "host-pauses");
  // The host's pause has to open on the guest's screen as well, and to close there with it.
  EXPECT_TRUE(room.On(kGuest, [] { return IsShown("Belongings/Relics"); }));
  Press(kHost, "Escape");
  EXPECT_FALSE(room.On(kGuest, [] { return IsShown("Belongings/Relics"); }));
  Press(kGuest, "Escape");
  Wait(0, "leave");
  Press(kGuest, "Right Return");
  Wait(4, "left");
  EXPECT_TRUE(room.On(kGuest, [] { return IsShown("Buttons/Play"); }));
  // The guest is back in the menu, while the host's journey goes on without them.
  EXPECT_EQ(room.On(kHost, SceneManager::ActiveName), "WorldMapScene");
}

TEST_P(EveryRoomScreen, GuestAtAMerchantAndOnASlowLine) {
  Begin(kGuest);
  Click(kGuest, "Buttons/Join");
  TravelTogether();
  Press(kHost, "Return");
  // Set up in the host's game alone; that the greeting also appears at the guest's is part of what
  // is tested. The merchant is set before the cutscene that leads to the stall.
  room.On(kHost, [] {
    VariableGetter::GetCurrentNPCVariable()->value = NPCData::Get("Tinker");
    CutscenePlayer::Play(CutscenePlayer::GetCutsceneData("Tinker-merchant"));
  });
  Wait(4, "greeting");
  Press(kHost, "Return");
  // The host has already read on, yet the guest still has the greeting to press through.
  EXPECT_TRUE(room.On(kGuest, [] { return CutscenePlayer::instance->HasControls(); }))
      << "each reads at their own pace";
  Press(kGuest, "Return");
  Wait(1, "stall");
  EXPECT_FALSE(room.On(kGuest, [] { return CutscenePlayer::instance->HasControls(); })) << "the greeting hides it";
  for (const std::string service : {"Buy", "Upgrade", "Discard"}) {
    Click(kHost, "Services/" + service);
    Wait(1, service);
    Press(kHost, "Escape");
  }
  Press(kHost, "Escape Right Return");
  Wait(2, "left");
  EXPECT_FALSE(room.On(kGuest, CutsceneExtension::IsCutscenePlaying));
  // Messages are held back from here on, and the wait gives the guest's game time to notice it.
  room.network.conditions.delay = 0.4;
  Wait(7, "slow-line");
}

TEST_P(EveryScreen, Merchants) {
  OpenMenu("All unlocked");
  // The stalls are opened over the main menu, so its own buttons have to make way. The copy below
  // brings the controller that Open is called on.
  SceneManager::FindFirst<MainMenuController>()->HideFrontMenu();
  Copy(AssetStore::Load<SceneObject>("UI/Merchant/Merchants"));
  // Modifiers and money come before the first stall opens, so that there is something to work on
  // and to pay with.
  AddModifiers({"Tinder", "LeakyPurse"});
  MoneyRegulator().SetMoney(500);
  for (const std::string merchant : {"Tinker", "Farthing", "Wrench", "Fuse"}) {
    UIMerchantMainController::Instance->Open(merchant, {});
    Wait(1, merchant);
    for (const std::string service : {"Buy", "Relic", "Upgrade", "Discard", "RemoveCurse"}) {
      // Merchants differ in what they offer, and Click would throw for a missing service.
      if (!IsShown("Services/" + service)) continue;
      Click("Services/" + service, service);
      // Enough steps to the right to reach the end of a shelf, where a description is most likely
      // to run out of room.
      Press("Right Right Right Right Right Right Right", service + "-last");
      Press("Escape");
    }
    Press("Escape Right Return");
  }
}

TEST_P(EveryScreen, Cutscenes) {
  OpenMenu();
  SceneManager::FindFirst<MainMenuController>()->HideFrontMenu();
  SitDown();
  for (const std::string name : {"SeedVault_Briefing", "Toll", "Ending_Red", "Ending_Blue", "Ending_Green", "Shrine",
                                 "Wreck", "Cutscene_Mechanic"}) {
    CutscenePlayer::Play(CutscenePlayer::GetCutsceneData(name));
    Hear(name);
  }
}

TEST_P(EveryScreen, Map) {
  for (const char* mission : {"ForestPatrol", "ColdForge", "SeedVault"}) {
    TravelToAFork(mission, "After mission 2");
    Look(mission);
    // Parts are collected before the overview opens, so that it is read with them.
    for (const auto& tank : TankVariableDatabase::instance()->AllUnlockableTanks())
      TankPartCollector().CollectPart(tank);
    Press("Z", "overview");
    PointAt<WorldMapEnemyEventView>("tank");
    PointAt<WorldMapNPCEventView>("stall");
    Press("Return");
    Wait(1, "fork");
  }
  // The name is put into the sentence, and both come from the language under test, so the notice
  // is as long as a player would see it.
  const std::string achievement = GameTextManager::GetText("achievement-HereAndThere");
  LoadData<GameEventString>("EventTrigger/PopUpQueue/PopUp_Text_Request")
      ->Raise(FormatPattern(GameTextManager::GetText("achievement"), achievement));
  Press("Q E", "shots-and-quests");
  LoadData<GameEventItemRes>("EventTrigger/PopUpQueue/PopUp_Upgrade_Request")
      ->Raise(ProjectileExtension::GetProjectile("BlazeBomb"));
  Wait(1.2f, "notice");
  // Q and E close again what they opened above, and Escape then pauses.
  Press("Q E Escape", "pause");
  Click("Menu/Quit", "give-up");
}

TEST_P(EveryScreen, QuestsAndRewards) {
  TravelToAFork("ColdForge", "After mission 2");
  for (const char* npc : {"Tinker", "Farthing", "Fuse"}) {
    const Ref<GameQuestGiver> giver = NewObject(npc)->Add<GameQuestGiver>();
    giver->SetUp(npc);
    giver->StartDialogueWithPlayer({});
    Wait(0.5f);
    Hear(npc);
    Wait(1);
  }
  Press("E", "quests");
  Press("E");
  // One find alone first, then four of different kinds together, because they are laid out
  // differently. The wait between them lets the first showing end.
  UITreasureController::Instance->ShowQuestReward({{"Stump", ETrasureType::MapPattern}}, false, {});
  Wait(1.5f, "landmark");
  Wait(4);
  UITreasureController::Instance->ShowQuestReward({{"Stump", ETrasureType::MapPattern},
                                                   {"Diesel_Piston", ETrasureType::EnginePiece},
                                                   {"Hoarder", ETrasureType::Relic},
                                                   {"BlazeBomb", ETrasureType::Projectile}},
                                                  false, {});
  Wait(6, "finds");
}

TEST_P(EveryScreen, Battles) {
  int players = 1;
  std::optional<ScriptedCrew> crew;
  for (const char* stage : {"Workshop", "Greenhouse", "Foundry", "Icehouse", "Portal", "WeightLimit", "Hologram",
                            "Trampoline", "Recycler"}) {
    // The old crew goes before NewBareGame destroys the game that it plays in.
    crew.reset();
    // Switched before it is used, so Workshop gets four players, Greenhouse one, and so on. With
    // nine stages the last one has four again, and the code after the loop relies on that when it
    // asks for player 3. Keep the number of stages odd.
    players = players == 1 ? 4 : 1;
    crew.emplace(NewBareGame(), players);
    ForceStage(stage);
    SceneManager::Load("GameplayScene");
    crew->PlayUntil([] { return false; }, 1);
    AddModifiers({"LoneWolf"});
    crew->PlayUntil([] { return false; }, 5);
    Look(stage);
  }
  crew->Player(0).Pad().SetAxis("righttrigger", 1);
  crew->PlayUntil([] { return false; }, 7);
  Look("shot-info");
  crew->Player(0).Pad().SetAxis("righttrigger", 0);
  Input::Current().GetPlayer(3)->AddController(Input::Current().Keyboard());  // beside gamepads: the longest texts
  Press("W");
  BeltHome::OfAllBelts().First().belt->TossToRandomPositon(10);
  Wait(6, "gap");
  // So many at once that the strip of icons has to make room for them.
  AddModifiers({"Grease", "Plating", "Metronome", "Grudge", "Kindling", "Venom", "Rivets", "Magnet", "Compost",
                "Tinder", "Scrapyard", "Flywheel", "Convoy", "Bounty", "Opener", "Jam"});
  const Ref<UIModIconOnBattleManager> strip = Shown("Dashboard/Ally").FindBelow<UIModIconOnBattleManager>();
  // Switching it off and on makes the strip start over with the modifiers just added.
  strip->SetEnabled(false);
  strip->SetEnabled(true);
  strip->Show();
  for (const char* buff : {"Burn", "Freeze", "Corrosive"}) Afflict(buff);
  TankData::GetTankHealth(false)->SetValue(9);
  // The maximum is raised first, so that a health of 40 is within it when it is set.
  TankData::GetTankMaxHealth(true)->SetValue(40);
  TankData::GetTankHealth(true)->SetValue(40);
  TankData::GetTankArmor(true)->SetValue(38);
  Wait(1.5f, "crowded");
  TankData::GetTankHealth(true)->SetValue(9);
  Wait(1.5f, "nearly-beaten");
  const List<Ref<UIModIconOnBattleView>> icons = Shown("Dashboard/Ally").FindAllBelow<UIModIconOnBattleView>();
  // The loop below would pass without checking anything if there were no icons.
  ASSERT_GT(icons.Count(), 8);
  for (int i = 1; i < icons.Count(); ++i) {
    const auto place = [&](int icon) { return icons[icon]->Find<Rectangle>()->AnchoredPosition(); };
    const Vector2 step = place(i) - place(i - 1);
    // The larger of the two distances counts, so neighbours may stand side by side or one above
    // the other: a step of (0, -32) passes, one of (20, 20) doesn't.
    EXPECT_GE(std::max(std::abs(step.x), std::abs(step.y)), 30) << "icons hide each other";
  }
  // Holds the button for 0.3 seconds and looks 0.3 seconds after letting go, so that the next
  // press of the same button counts as a new one.
  const auto press = [&](const char* button) {
    for (const bool isDown : {true, false}) {
      crew->Player(0).Pad().SetButton(button, isDown);
      Wait(0.3f);
    }
    Look(button);
  };
  // The crew must stop playing before its first pad is pressed by hand. The single step lets that
  // take effect.
  crew->SetIdle(true);
  crew->Step();
  for (const char* button : {"start", "dpleft", "dpright", "dpright"}) press(button);
}

TEST_P(EveryScreen, Raid) {
  ScriptedCrew crew(NewBareGame(), 4);
  // This and the lines down to the encounter must come before GameplayScene is loaded, which
  // starts from them.
  GlobalConstant::instance()->stageCountBeforeBoss = 3;
  TankData::GetEnemyTank()->SetTank("Hulk");
  TakeMission("SeedVault");
  VariableGetter::GetCurrentSectionID()->SetValue(2);
  BattleStateVariable::Get()->SetEncounterEnemy(0, true, 0, 0, false);
  SceneManager::Load("GameplayScene");
  Wait(8, "Gate");
  for (const std::string room : {"Hold", "Shaft", "Vault", "Koth", "Tris"}) {
    // Jumps to the room by name, "Hulk_Hold" first, with no need to fight through those before it.
    PortalManager::Current()->Teleport("Hulk_" + room, 0, 0);
    Wait(2);
    crew.Player(0).Pad().SetButton("dpright", true);
    Wait(1.5f);
    crew.Player(0).Pad().SetButton("dpright", false);
    Wait(1.5f, room);
  }
}

TEST_P(EveryScreen, Results) {
  for (const bool isWon : {true, false}) {
    TravelToAFork("ColdForge", "After mission 2");
    TankData::GetEnemyTank()->SetTank("Dune Skipper");
    BattleStateVariable::Get()->SetEncounterEnemy(0, false, 1, 1, false);
    MoneyRegulator().SetMoney(120);
    // The result is set before the end of the battle is raised, because the result scene is chosen
    // and filled from there on.
    LoadData<BoolVariable>("Variable/Gamestate/Variable_State_GameResult")->SetValue(isWon);
    RaiseChannel("Gameplay/Trigger_Gameplay_BattleEnd");
    game->Play("await scene GameResultScene");
    Wait(2.5f);
    // Looks and presses until the scene is left, fourteen times at the most. How many pages there
    // are depends on what was won.
    for (int step = 0; step < 14 && SceneManager::IsLoaded("GameResultScene"); ++step) {
      Look(isWon ? "won" : "lost");
      Press(IsShown("Answers/Second") ? "Right Return" : "Return");
      Wait(2);
    }
  }
}

TEST_P(EveryScreen, WonTank) {
  TravelToAFork("ColdForge", "After mission 2");
  TankData::GetEnemyTank()->SetTank("Dune Skipper");
  // Collected before the battle counts as won, so that the results find the tank's parts together
  // and go on to show it.
  for (int part = 0; part < 4; ++part) TankPartCollector().CollectPart(TankData::GetEnemyTank()->TankVariable());
  BattleStateVariable::Get()->SetEncounterEnemy(0, false, 1, 1, false);
  LoadData<BoolVariable>("Variable/Gamestate/Variable_State_GameResult")->SetValue(true);
  RaiseChannel("Gameplay/Trigger_Gameplay_BattleEnd");
  game->Play("await scene GameResultScene");
  Wait(2.5f);
  Press("Return");
  Wait(3);
  Press("Return");
  // Three looks 1.4 seconds apart, to catch the tank's presentation at different moments.
  for (int step = 0; step < 3; ++step) Wait(1.4f, "tank");
}

TEST_P(EveryScreen, TouchPad) {
  NewBareGame();
  SitDown();
  SceneManager::Load("GameplayScene");
  Wait(7);
  for (const char* step : {"touch", "lift"}) {
    Thumbs::Send(step, {500, 400}, 2);
    Wait(0.5f);
  }
  // The finger has already been lifted, so this is the pad as it stays after a touch.
  Wait(1, "pad");
}

TEST_P(EveryScreen, Versus) {
  TravelToAFork("ForestPatrol", "After mission 2");
  Press("Return");
  // The opponent is set before the introduction is asked for, which shows it.
  TankData::GetEnemyTank()->SetTank("Iron Duke");
  RaiseChannel("Tank Intro/Trigger_TankIntro_RequestStart");
  Wait(1.5f, "boss");
  Wait(4);
  RaiseChannel("WorldMap Event/Trigger_World_Battle_Start");
  Wait(1.5f, "versus");
}

TEST_P(EveryScreen, RunEnd) {
  TravelToAFork("ColdForge", "After mission 2");
  VariableGetter::GetMarkMissionFinishedTrigger()->Raise(true);
  VariableGetter::GetWorldEndTrigger()->Raise();
  // Presses on until the menu is back, with a limit of twenty rounds in case it doesn't come.
  for (int step = 0; step < 20 && !SceneManager::IsLoaded("MainMenuScene"); ++step) {
    Wait(2.2f, "end");
    Press("Return");
  }
}

TEST_P(EveryScreen, Credits) {
  OpenMenu();
  TakeMission("MainspringBlue");
  TankData::GetAllyTank()->SetTank("Thornback");
  RaiseChannel("Win Lose/Trigger_Faction_Finished");
  game->Play("await scene CreditScene");
  // Fifty seconds of the credits, read every five.
  for (int page = 0; page < 10; ++page) Wait(5, "credits");
}

TEST(Proofreader, NamesEachKindOfFault) {
  // The fault is a part of the message that is expected, and an empty one means that there must be
  // none. The last case puts the text where the page's title is.
  const struct {
    const char *label, *place, *fault;
  } cases[] = {{R"("text": "Fine")", "[0, 0]", ""},
               {R"("text": "Far too many words for so small a box")", "[0, 0]", "overflows"},
               {R"("text": "Extraordinarily")", "[0, 0]", "cuts a word"},
               {R"("text": "Fine", "fontSize": 18)", "[0, 0]", "is too small"},
               {R"("text": "Take {0}")", "[0, 0]", "is unfinished"},
               {R"("text": "title-play")", "[0, 0]", "is unfinished"},
               {R"("text": "Fine")", "[950, 0]", "leaves the screen"},
               {R"("text": "Fine")", "[0, 300]", "lies on"}};
  TestGame game(WithContent());
  for (const auto& [label, place, fault] : cases) {
    // Doubled braces are plain ones to fmt. The place and the label go in as arguments, so the {0}
    // in "Take {0}" reaches the game untouched.
    game.Load(fmt::format(R"([{{ "template": "Theme/Screen", "name": "Page", "children": [
      {{ "template": "Theme/Text", "components": {{ "Rectangle": {{ "position": [0, 300] }}, "Label": {{ "text": "Title" }} }} }},
      {{ "template": "Theme/Text", "components": {{ "Rectangle": {{ "position": {}, "size": [180, 90] }}, "Label": {{ {} }} }} }} ] }}])",
                          place, label));
    game.Step();
    // A new reader for each case, as a reader keeps the faults it has found.
    Proofreader reader;
    reader.Read("page");
    EXPECT_EQ(reader.Faults().empty(), *fault == 0) << label << reader.Faults();
    // An empty text is found in everything, so for the cases without a fault it is the line above
    // that decides.
    EXPECT_NE(reader.Faults().find(fault), std::string::npos) << label << reader.Faults();
    // The page is removed before the next is loaded into the same game, so that the next reading
    // isn't mixed with this one.
    Destroy(SceneManager::FindByName("Page"));
    game.Step();
  }
}

// With the empty prefix the tests are called like "EveryScreen.Map/German", which is handy for
// running one language alone.
INSTANTIATE_TEST_SUITE_P(, EveryScreen, testing::ValuesIn(kLanguages), testing::PrintToStringParamName());
// A derived class doesn't inherit the parameters of its base, so it needs a line of its own.
INSTANTIATE_TEST_SUITE_P(, EveryRoomScreen, testing::ValuesIn(kLanguages), testing::PrintToStringParamName());

}  // namespace
}  // namespace gearlock
