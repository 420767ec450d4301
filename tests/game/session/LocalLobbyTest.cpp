// The menu and lobby of the real content on one device, worked through its real input.
#include "engine/audio/Audio.h"
#include "engine/input/VirtualGamepad.h"
#include "engine/render/RenderSystem.h"
#include "engine/ui/Rectangle.h"
#include "game/battle/hud/UIPlayerOnboardingView.h"
#include "game/character/rebinding/InputMappingModel.h"
#include "game/core/events/TypedEvents.h"
#include "game/core/ui/TextImageByPlatform.h"
#include "game/data/definitions/ButtonChoiceVariable.h"
#include "game/data/registry/GameCharacterVariable.h"
#include "game/data/registry/GameplayExtension.h"
#include "game/gameplay/grab/GrabableComponent.h"
#include "game/gameplay/grab/ItemGrabber.h"
#include "game/presentation/widgets/MenuInput.h"
#include "game/session/lobby/PlalerJoinCharacterSpawner.h"
#include "game/session/lobby/PlayerDisconnectController.h"
#include "game/session/lobby/PlayerJoinFirstTimeView.h"
#include "tests/game/session/MenuRoad.h"
#include "tests/support/TestGame.h"

namespace gearlock {
namespace {

using namespace road;
using Heroes = std::vector<std::string>;

struct LocalLobbyTest : testing::Test {
  explicit LocalLobbyTest(void (*launch)() = Launch) {
    launch();
    Play("await scene MainMenuScene\nwait 40");
  }

  void Play(const std::string& steps) { game.Play(steps, 3); }
  void Key(const std::string& name) { Play("press " + name); }
  void PlugIn(int pad) {
    constexpr const char* models[] = {"One Model", "Another", "A Third", "A Fourth"};
    pads[pad].emplace(models[areAlike ? 0 : pad]);
    game.Step(3);
  }
  void PullOut(int pad) {
    pads[pad].reset();
    game.Step(45);  // nobody answers the notice before they have seen it
  }
  void Pad(int pad, const char* button, int frames = 2) {
    pads[pad]->SetButton(button, true);
    game.Step(frames);
    pads[pad]->SetButton(button, false);
    game.Step(15);
  }
  /// The question who they are, once they have seen it.
  void Answer(int pad) {
    game.Step(45);
    Pad(pad, "a");
  }
  void Cancel(bool byGamepad) {
    if (byGamepad)
      Pad(0, "b");
    else
      Key("Escape");
  }
  static std::string Place(const Ref<SceneObject>& object, float toTheRight = 0) {
    const Rectangle& rectangle = *object->Find<Rectangle>();
    const Rect area = rectangle.LocalRect();
    const Vector2 point = rectangle.LocalToScreen({area.x + area.width / 2, area.y + area.height / 2});
    return fmt::format("{} {}", point.x + toTheRight, RenderSystem::Current().ScreenSize().y - point.y);
  }
  void Click(const Ref<SceneObject>& object) { Play("click " + Place(object) + "\nwait 30"); }
  static Ref<SceneObject> OnCard(int seat, const std::string& path) {
    return Card(seat).GetObject().FindChild("Pivot/Taken/" + path);
  }
  void Focus(int seat, int pad, const std::string& hero) {
    for (int step = 0; step < 4 && Card(seat).FocusedCharacter() != hero; ++step) Pad(pad, "dpright");
    ASSERT_EQ(Card(seat).FocusedCharacter(), hero);
  }
  /// Each with the gamepad of their number.
  void Seat(int players) {
    for (int pad = 0; pad < players; ++pad) PlugIn(pad);
    for (int pad = 0; pad < players; ++pad) Pad(pad, "a");
  }
  /// Into a battle.
  void SetOff(int players) {
    const char* const heroes[] = {"Moss", "Pip", "Bolt", "Wren"};
    Seat(players);
    for (int seat = 0; seat < players; ++seat) Focus(seat, seat, heroes[seat]);
    for (int pad = 0; pad < players; ++pad) Pad(pad, "a");
    Play("await scene GameplayScene\nwait 90");
  }
  bool Steers(int pad, int player) {
    pads[pad]->SetAxis("leftx", 1);
    game.Step(3);
    const bool isFelt = Input::Current().GetPlayer(player)->GetAxis("UIHorizontal") > 0;
    pads[pad]->SetAxis("leftx", 0);
    game.Step(3);
    return isFelt;
  }
  static bool Holds(int player, ControllerType type) { return Input::Current().GetPlayer(player)->Has(type); }

  TestGame game{WithContent()};
  std::optional<VirtualGamepad> pads[4];
  bool areAlike = false;  // and can't be told apart
};

TEST_F(LocalLobbyTest, FourFriendsSettleWhoIsWhoAndSetOff) {
  Seat(4);
  ASSERT_EQ(Crew(), Heroes(4, ""));
  Focus(0, 0, "Moss");
  Focus(1, 1, "Moss");
  Pad(0, "a");
  EXPECT_TRUE(OnCard(1, "Choosing/Used")->IsActiveInHierarchy());
  Pad(1, "a");
  EXPECT_EQ(Crew(), (Heroes{"Moss", "", "", ""}));

  const char* const others[] = {"", "Pip", "Bolt", "Wren"};
  for (int seat = 1; seat < 4; ++seat) {
    EXPECT_EQ(Countdown(), "");
    Focus(seat, seat, others[seat]);
    Pad(seat, "a");
  }
  EXPECT_EQ(Countdown(), "3");
  game.StepSeconds(1);
  EXPECT_EQ(Countdown(), "2");

  Pad(2, "b");
  game.StepSeconds(5);
  ASSERT_TRUE(ShowsLobby());
  EXPECT_EQ(Countdown(), "");
  EXPECT_EQ(HeroesOnSpot(1), 1);
  EXPECT_EQ(HeroesOnSpot(2), 0);
  Pad(2, "a");
  EXPECT_EQ(Countdown(), "3");

  Play("await scene GameplayScene");
  EXPECT_EQ(Crew(), (Heroes{"Moss", "Pip", "Bolt", "Wren"}));
  for (int player = 0; player < 4; ++player)
    EXPECT_EQ(Input::Current().GetPlayer(player)->Controllers(ControllerType::Joystick).Count(), 1);
}

struct WholeRoadTest : LocalLobbyTest {
  WholeRoadTest() : LocalLobbyTest(LaunchWithRealBattle) {}
};

TEST_F(WholeRoadTest, OnePlaysByKeyboardComesBackAndPlaysAgain) {
  for (int round = 0; round < 2; ++round) {
    ASSERT_TRUE(ShowsTitle());
    ASSERT_TRUE(Audio::Current().CurrentMusic());
    EXPECT_TRUE(Audio::Current().CurrentMusic()->Id().starts_with("BGM Main Menu"));
    Key("Return");
    EXPECT_EQ(Crew(), Heroes{""}) << "the press that opens the lobby chooses no hero";
    const std::string hero = Card(0).FocusedCharacter();
    Play("press Return\nawait scene GameplayScene\nwait 180");
    EXPECT_EQ(HeroesOnTheFloor(), 1);
    EXPECT_EQ(Crew(), Heroes{hero});
    EXPECT_TRUE(Holds(0, ControllerType::Keyboard));
    Audio::Current().StopMusic();
    for (const char* key : {"Escape", "Down", "Down", "Return", "Right", "Return"}) Key(key);
    Play("await text DEFEAT");
    for (int screen = 0; screen < 30 && !SceneManager::IsLoaded("MainMenuScene"); ++screen)
      Play("press Return\nwait 60");
    game.Step(60);
  }
}

TEST_F(WholeRoadTest, AHeroWhoseFriendHasLeftShowsNoButtonsAndKeepsNothingThatTheOthersMayNeed) {
  Seat(2);
  Pad(0, "a");
  Pad(1, "a");
  Play("await scene GameplayScene\nwait 180");
  const auto showsStill = [] {
    return SceneManager::FindAll<UIPlayerOnboardingView>().Any([](const Ref<UIPlayerOnboardingView>& prompts) {
      return prompts->Model()->playerId() == 2 && prompts->GetObject().FindChild("Punch")->IsActiveInHierarchy();
    });
  };
  const auto shows = [&] {
    GameplayExtension::GetPlayerIdleTrigger(2)->Raise(true);
    game.Step(2);
    return showsStill();
  };
  ASSERT_EQ(HeroesOnTheFloor(), 2);
  ASSERT_TRUE(shows());
  const Ref<CharacterView> hero = VariableGetter::GetPlayer(2)->Value;
  const auto take = [&] {
    hero->itemGrabber()->GrabItem(Copy(AssetStore::Load<GrabableComponent>("ProjectileScrap/BasicScrap")));
  };
  PullOut(1);
  EXPECT_FALSE(showsStill());
  PlugIn(1);
  Pad(1, "a");
  take();
  PullOut(1);
  EXPECT_TRUE(hero->IsHoldingItem()) << "they may come back";
  Pad(0, "b");
  EXPECT_FALSE(shows());
  EXPECT_FALSE(hero->IsHoldingItem());
  take();
  game.Step(2);
  EXPECT_FALSE(hero->IsHoldingItem()) << "what they have caught since";
  PlugIn(1);
  EXPECT_TRUE(shows());

  pads[1]->SetAxis("lefttrigger", 1);
  game.Step(10);
  ASSERT_TRUE(hero->IsInState("Pointing"));
  PullOut(1);
  game.StepSeconds(1);
  Pad(0, "b");
  EXPECT_TRUE(hero->IsInState("Idle")) << "nobody means what they point at";
}

TEST_F(LocalLobbyTest, APointerLeadsAllTheWay) {
  Click(SceneManager::FindByName("Buttons/Play"));
  Click(Panel().GetObject().FindChild("Back"));
  ASSERT_TRUE(ShowsTitle());
  Click(SceneManager::FindByName("Buttons/Play"));

  const std::string first = Card(0).FocusedCharacter();
  Click(OnCard(0, "Choosing/Right"));
  const std::string second = Card(0).FocusedCharacter();
  EXPECT_NE(second, first);
  const Ref<SceneObject> portrait = OnCard(0, "Colour");
  Play(fmt::format("touch {}\nwait 2\ndrag {}\nwait 2\nlift", Place(portrait), Place(portrait, 5)));
  EXPECT_EQ(Card(0).FocusedCharacter(), second) << "a tap is no swipe";
  Play(fmt::format("touch {}\nwait 2\ndrag {}\nwait 2\ndrag {}\nwait 2\nlift\nwait 20", Place(portrait),
                   Place(portrait, -60), Place(portrait, -90)));
  EXPECT_EQ(Card(0).FocusedCharacter(), first);

  Click(OnCard(0, "Choosing/Confirm"));
  Play("await scene GameplayScene");
  EXPECT_EQ(Crew(), Heroes{first});
}

TEST_F(LocalLobbyTest, CancelLeadsBackFromEveryPageAndQuitEndsTheGame) {
  const struct {
    const char *steps, *page;
  } pages[] = {{"press Return", "Gather your crew"},
               {"press Down\nwait 3\npress Return", "Private room"},
               {"press Down\nwait 3\npress Down\nwait 3\npress Return", "Quick join"}};
  PlugIn(0);
  for (const auto& [steps, page] : pages) {
    for (const bool byGamepad : {false, true}) {
      Play("press Up\nwait 3\npress Up\nwait 3");
      Play(steps);
      ASSERT_TRUE(Shows(page) && !ShowsTitle()) << page;
      Cancel(byGamepad);
      ASSERT_TRUE(ShowsTitle() && !Shows(page)) << page;
    }
  }
  Click(SceneManager::FindByName("Buttons/Quit"));
  EXPECT_TRUE(game->Quits());
}

TEST_F(LocalLobbyTest, OneCancelLeadsOutOfTheCodeFieldAndAWrongCodeCanBeMendedAtOnce) {
  PlugIn(0);
  for (const char* key : {"Down", "Down", "Return"}) Key(key);
  for (const bool byGamepad : {false, true}) {
    Key("Return");
    ASSERT_TRUE(Shows("Erase"));
    Cancel(byGamepad);
    ASSERT_TRUE(Shows("Quick join") && !Shows("Erase"));
  }
  Key("Return");
  Play("type ab\ntype -\ntype 12\npress Return\nawait text No room was found\npress Backspace\ntype f");
  EXPECT_TRUE(Shows("AB1F"));
  Click(SceneManager::FindByName("Private/Join"));
  Play("await text No room was found\npress Backspace\ntype e");
  EXPECT_TRUE(Shows("AB1E"));

  Key("Escape");
  Key("Return");
  Play("type 12345678\nwait 2");
  EXPECT_TRUE(Shows("12345678")) << "the next code finds the field empty";
}

TEST_F(LocalLobbyTest, EnterIsOfferedOnlyWhileTheKeyboardIsFree) {
  Seat(2);
  EXPECT_TRUE(Shows("Press Enter or A"));
  Key("Return");
  EXPECT_TRUE(Shows("Press A on") && !Shows("Enter"));
  PullOut(1);
  EXPECT_TRUE(Shows("Reconnect it") && !Shows("Enter"));
  PlugIn(1);
  Pad(1, "a");
  Key("Escape");
  EXPECT_TRUE(Shows("Press Enter or A"));
  PullOut(1);
  EXPECT_TRUE(Shows("press Enter to use the keyboard"));
  Key("Return");
  EXPECT_TRUE(Shows("Press A on") && !Shows("Enter")) << "it stands in for the lost gamepad";
}

TEST_F(LocalLobbyTest, AFreedCardLosesItsHeroAndTheCountdownStops) {
  Seat(1);
  Pad(0, "a");
  ASSERT_EQ(HeroesOnSpot(0), 1);
  JoinPlayerNetworkController::instance->UnselectPlayer(0);
  game.StepSeconds(5);
  ASSERT_FALSE(IsInBattle());
  EXPECT_EQ(Crew(), Heroes{""});
  EXPECT_EQ(HeroesOnSpot(0), 0);
  EXPECT_TRUE(OnCard(0, "Choosing")->IsActiveInHierarchy());
}

TEST_F(LocalLobbyTest, TheWayBackToTheMenuLeavesTheTanksAndThenTheMissions) {
  AssetStore::Current().AddTemplate("Way back",
                                    R"({ "name": "Way back", "components": { "JoinPlayerNetworkController": {
    "_Trigger_Multiplayer_Tank_Selection_Back": "Game/EventTrigger/Main Menu/Trigger_MainMenu_SelectPlayer_Start",
    "_Trigger_Multiplayer_Mission_Selection_Back": "Game/EventTrigger/UI/Player Join/Trigger_PlayerJoin_SelectPlayerCancel" } } })");
  const auto controller = Copy(AssetStore::Load<JoinPlayerNetworkController>("Way back"));
  controller->StartRoutine(controller->GoToMainMenu());
  for (const bool showsLobby : {false, true, false}) {  // its two channels open and close the lobby
    game.StepSeconds(0.2f);
    EXPECT_EQ(ShowsLobby(), showsLobby);
  }
}

TEST_F(LocalLobbyTest, AHeldStickStepsThroughTheHeroesFiveTimesASecond) {
  Seat(1);
  Focus(0, 0, "Bolt");
  Pad(0, "dpleft", 10);
  EXPECT_EQ(Card(0).FocusedCharacter(), "Pip");
  Pad(0, "dpright", 20);
  EXPECT_EQ(Card(0).FocusedCharacter(), "Wren");
  pads[0]->SetAxis("leftx", 0.1f);
  game.Step(10);
  EXPECT_EQ(Card(0).FocusedCharacter(), "Wren") << "a stick is never quite at rest";
  pads[0]->SetAxis("leftx", 0.3f);
  game.Step(10);
  EXPECT_EQ(Card(0).FocusedCharacter(), "Moss");
}

TEST_F(LocalLobbyTest, TheCountdownWaitsForANewcomerUntilTheyLeave) {
  Seat(1);
  Pad(0, "a");
  EXPECT_EQ(Countdown(), "3");
  Key("Return");
  EXPECT_TRUE(Holds(1, ControllerType::Keyboard) && Holds(1, ControllerType::Mouse));
  EXPECT_EQ(Countdown(), "");
  Key("Escape");
  EXPECT_FALSE(Holds(1, ControllerType::Keyboard));
  EXPECT_EQ(Crew().size(), 1u);
  EXPECT_EQ(Countdown(), "3");
}

TEST_F(LocalLobbyTest, AGamepadPluggedInBesideAKeyboardPlayerIsForAFriend) {
  Key("Return");
  PlugIn(0);
  Pad(0, "a");
  EXPECT_EQ(Crew(), Heroes(2, ""));
  EXPECT_TRUE(Holds(1, ControllerType::Joystick));
}

TEST_F(LocalLobbyTest, PlayersWhoseBatteriesDieAreAskedForInTurnAndComeBack) {
  Seat(3);
  PullOut(2);
  PullOut(1);
  EXPECT_TRUE(Shows("Player 3 has lost"));
  EXPECT_EQ(Time::Scale(), 0);
  Pad(0, "a");
  EXPECT_EQ(Crew(), Heroes(3, "")) << "the others wait";

  PlugIn(2);
  Pad(2, "a");
  EXPECT_TRUE(Holds(2, ControllerType::Joystick));
  EXPECT_TRUE(Shows("Player 2 has lost"));
  Key("Return");
  EXPECT_TRUE(Holds(1, ControllerType::Keyboard));
  EXPECT_FALSE(Holds(1, ControllerType::Mouse));
  EXPECT_FALSE(Shows("has lost"));
  EXPECT_EQ(Time::Scale(), 1);
  EXPECT_EQ(Crew(), Heroes(3, "")) << "coming back chooses nothing and seats nobody";

  Pad(2, "a");
  EXPECT_TRUE(Card(2).IsReady());
}

TEST_F(LocalLobbyTest, AReadyPlayerWhoGoesOnWithTheKeyboardHoldsNobodyUp) {
  Seat(2);
  Pad(0, "a");
  Pad(1, "a");
  PullOut(0);
  Pad(1, "b");  // so as not to wait
  Key("Return");
  EXPECT_TRUE(Card(0).IsReady());
  EXPECT_EQ(Countdown(), "3");
}

TEST_F(LocalLobbyTest, NobodyWaitsForAFriendWhoGoesWithoutAController) {
  Seat(3);
  Pad(0, "a");
  PullOut(1);
  PullOut(2);
  Pad(0, "b");
  Pad(0, "b");
  EXPECT_EQ(Crew().size(), 1u);
  EXPECT_EQ(Countdown(), "3");

  PullOut(0);
  PlugIn(1);
  Pad(1, "b");
  Pad(1, "a");
  EXPECT_TRUE(Holds(0, ControllerType::Joystick));
  EXPECT_EQ(Crew().size(), 1u) << "the first player needs it more than a newcomer";
}

TEST_F(LocalLobbyTest, WhenTheFirstPlayerGoesWithoutAControllerAFriendTakesTheirSeat) {
  Seat(3);
  PullOut(0);
  Pad(1, "b");
  EXPECT_EQ(Crew(), Heroes(2, ""));
  EXPECT_TRUE(Steers(1, 0) && Steers(2, 2));
  PlugIn(0);
  Pad(0, "a");
  EXPECT_EQ(Crew(), Heroes(3, "")) << "who comes back joins as a friend";
  EXPECT_TRUE(Steers(0, 1) && Steers(1, 0));
}

TEST_F(LocalLobbyTest, WhoHasLostTheFirstSeatSteersNoFriendsHeroWhenTheyComeBackInBattle) {
  Seat(3);
  PullOut(0);
  Pad(1, "b");
  Focus(0, 1, "Moss");
  Focus(2, 2, "Pip");
  Pad(1, "a");
  Pad(2, "a");
  Play("await scene GameplayScene\nwait 90");
  PlugIn(0);
  EXPECT_TRUE(Steers(1, 0) && !Steers(0, 0));
}

TEST_F(LocalLobbyTest, AControllerLostInBattleStopsItUntilItIsBackOrGivenUp) {
  SetOff(2);
  pads[1].reset();
  game.Step(3);
  Pad(0, "b");  // meant for a throw
  EXPECT_TRUE(Shows("Player 2 has lost"));
  PlugIn(1);
  EXPECT_EQ(Time::Scale(), 0);
  Answer(1);
  EXPECT_TRUE(Holds(1, ControllerType::Joystick));
  EXPECT_EQ(Time::Scale(), 1);

  PullOut(1);
  Pad(0, "b");
  EXPECT_FALSE(Shows("has lost"));
  EXPECT_EQ(Time::Scale(), 1);

  PlugIn(1);
  EXPECT_TRUE(Holds(1, ControllerType::Joystick)) << "also when it comes late";

  PullOut(1);
  PlugIn(1);
  Pad(0, "b");
  EXPECT_TRUE(Holds(1, ControllerType::Joystick)) << "also when it comes before they are given up";
}

TEST_F(LocalLobbyTest, AGamepadThatLiesAroundTakesNobodysPlace) {
  Seat(3);
  Pad(2, "b");
  PullOut(0);
  PlugIn(0);
  Pad(1, "b");
  EXPECT_TRUE(Steers(0, 0) && !Steers(2, 0));
  Key("Return");  // the keyboard sits down in its place
  Focus(0, 0, "Moss");
  Focus(1, 1, "Pip");
  Pad(0, "a");
  Pad(1, "a");
  for (int tries = 0; tries < 4 && !Card(2).IsReady(); ++tries) Play("press Right\nwait 20\npress Return\nwait 20");
  Play("await scene GameplayScene\nwait 90");
  EXPECT_FALSE(Steers(2, 2));
  PullOut(1);
  Pad(0, "b");
  EXPECT_FALSE(Steers(2, 1));
  Pad(2, "x");
  EXPECT_TRUE(Shows("Player 2 has lost")) << "somebody has picked it up";
  Answer(2);
  EXPECT_TRUE(Steers(2, 1));
  PlugIn(1);
  EXPECT_TRUE(Steers(1, 1));
}

TEST_F(LocalLobbyTest, WhatHasHelpedOneFriendOutHelpsTheNextToo) {
  SetOff(2);
  PlugIn(2);
  PullOut(1);
  Pad(2, "a");
  PullOut(2);
  Key("Return");
  PlugIn(1);
  PlugIn(2);
  ASSERT_TRUE(Steers(2, 1) && Steers(1, 1) && Holds(1, ControllerType::Keyboard)) << "all that they have had";

  PullOut(0);
  EXPECT_TRUE(Shows("press Enter"));
  Pad(2, "a");
  EXPECT_TRUE(Steers(2, 0) && Steers(1, 1));
  EXPECT_TRUE(Holds(1, ControllerType::Keyboard)) << "what nobody needed goes back";

  PullOut(2);
  Key("Return");
  EXPECT_TRUE(Holds(0, ControllerType::Keyboard) && Steers(1, 1));

  PlugIn(2);
  PullOut(1);
  Pad(2, "b");
  Pad(2, "x");
  Key("Return");
  EXPECT_FALSE(Shows("has lost")) << "whoever has both may change, also when a friend has gone home";
}

TEST_F(LocalLobbyTest, TheSpareGamepadIsForTheNextWhileWhoeverHadItPlaysOnWithTheirOwn) {
  SetOff(2);
  PlugIn(2);
  PullOut(0);
  Pad(2, "a");
  PlugIn(0);
  Pad(0, "x");
  PullOut(2);
  PullOut(1);
  Key("Return");
  PlugIn(2);
  for (int press = 0; press < 20 && !Shows("Player 2 has lost"); ++press) Pad(press % 2 == 0 ? 2 : 0, "x");
  Answer(2);
  EXPECT_FALSE(Shows("has lost"));
  EXPECT_TRUE(Steers(2, 1) && Steers(0, 0));
}

TEST_F(LocalLobbyTest, GamepadsThatAreAlikeBringBackWhoeverIsNamed) {
  areAlike = true;
  SetOff(3);
  PullOut(0);
  Pad(2, "b");  // the first has gone home
  PullOut(1);
  PlugIn(1);
  Pad(1, "a");
  EXPECT_TRUE(Steers(1, 1) && !Steers(1, 0));

  PullOut(1);
  Pad(2, "b");
  PlugIn(1);
  game.StepSeconds(3, 0.1f);
  Pad(1, "x");
  EXPECT_TRUE(Shows("Player 1 has lost"));
  game.Step(45);
  Pad(1, "b");  // that isn't them
  Pad(1, "a");
  EXPECT_TRUE(Steers(1, 1) && !Steers(1, 0));
  EXPECT_FALSE(Shows("has lost"));
}

TEST_F(WholeRoadTest, WhoeverHasNothingIsAskedForWhenSomebodyTriesToPlayWithWhatIsFree) {
  SetOff(3);
  game.Step(90);
  PullOut(1);
  Pad(0, "b");
  for (const char* touched : {"Down", "Tab", "Escape"}) Key(touched);
  Pad(0, "start");
  Key("Return");  // "Go on"
  EXPECT_FALSE(Shows("has lost"));
  InputMappingModel keys;
  keys.RestartModel();
  keys.ChangeMapping("mapping-grab", KeyCode::F);
  keys.SaveMapping();
  Key("F");
  EXPECT_TRUE(Shows("Player 2 has lost") && Shows("press Enter"));
  game.Step(45);
  Key("Return");
  EXPECT_TRUE(Holds(1, ControllerType::Keyboard));

  PlugIn(3);
  game.StepSeconds(3, 0.1f);
  Pad(3, "x");
  EXPECT_TRUE(Shows("Player 2 has lost")) << "they have made do with the keyboard";
  Answer(3);
  EXPECT_TRUE(Steers(3, 1));
  Pad(2, "x");
  PullOut(2);
  EXPECT_TRUE(Shows("press Enter"));
}

TEST_F(LocalLobbyTest, WhoPutsACableInKeepsTheirHeroThoughAFriendHasGoneHome) {
  SetOff(2);
  PullOut(1);
  Pad(0, "b");
  PlugIn(3);
  for (const char* button : {"x", "a"}) Pad(3, button);  // they play on before the wireless one ends
  EXPECT_FALSE(Shows("has lost"));
  PullOut(0);
  EXPECT_TRUE(Shows("Player 1 has lost"));
  Pad(3, "a");
  EXPECT_FALSE(Shows("has lost"));
  EXPECT_TRUE(Steers(3, 0) && !Steers(3, 1));
}

TEST_F(LocalLobbyTest, WhoeverPlaysAloneChangesToANewGamepadWithoutANotice) {
  SetOff(1);
  PlugIn(1);
  for (const int pad : {0, 1}) Pad(pad, "x");
  PullOut(0);
  EXPECT_FALSE(Shows("has lost"));
  PullOut(1);
  EXPECT_TRUE(Shows("has lost"));
}

TEST_F(LocalLobbyTest, WhoeverIsLeftGoesOnWithTheKeyboardAndComesBackToAnyGamepad) {
  SetOff(2);
  PullOut(1);
  PullOut(0);
  Key("Escape");
  EXPECT_TRUE(Shows("Player 1 has lost") && Shows("press Enter"));
  Key("Escape");
  EXPECT_FALSE(Shows("has lost"));
  EXPECT_TRUE(Holds(0, ControllerType::Keyboard));
  PlugIn(3);
  game.StepSeconds(3, 0.1f);
  Pad(3, "x");
  EXPECT_TRUE(Shows("Player 2 has lost"));
  game.Step(45);
  Pad(3, "b");
  EXPECT_TRUE(Shows("Player 1 has lost"));
  Pad(3, "a");
  EXPECT_TRUE(Steers(3, 0) && !Steers(3, 1));
}

TEST_F(LocalLobbyTest, WhoTakesAnotherGamepadIsAskedAlsoWhereATouchScreenStoodInForThem) {
  Play("touch 1 1\nwait 2\nlift");
  SetOff(2);
  PullOut(0);
  PlugIn(3);
  game.StepSeconds(3, 0.1f);
  EXPECT_FALSE(Shows("has lost"));
  Pad(3, "x");
  EXPECT_TRUE(Shows("Player 1 has lost"));
  Answer(3);
  EXPECT_FALSE(Shows("has lost"));
  EXPECT_TRUE(Steers(3, 0));
}

TEST_F(LocalLobbyTest, AFriendTakesTheSeatOfTheOnlyPlayerWhoHasGone) {
  Seat(1);
  PlugIn(1);
  PullOut(0);
  Key("Escape");
  Pad(1, "a");
  EXPECT_TRUE(Crew().size() == 1 && Holds(0, ControllerType::Joystick));
  PlugIn(0);
  Pad(0, "a");
  EXPECT_EQ(Crew().size(), 2u);
}

TEST_F(LocalLobbyTest, WhoeverWakesFirstInALobbyThatAllHaveLeftSharesTheirSeatWithNobody) {
  Seat(3);
  for (const int pad : {0, 2, 1}) PullOut(pad);
  for (int each = 0; each < 3; ++each) Key("Escape");
  for (const int pad : {2, 0}) {
    PlugIn(pad);
    Pad(pad, "a");
  }
  EXPECT_TRUE(Steers(2, 0) && Steers(0, 1) && !Steers(0, 0));
}

TEST_F(WholeRoadTest, AKeyboardThatAFriendHasPutAsideIsForWhoeverTriesIt) {
  SetOff(3);
  game.Step(90);
  PullOut(1);
  Key("Return");
  PullOut(2);
  Pad(0, "b");
  PlugIn(1);
  Pad(1, "x");
  Key("K");
  EXPECT_TRUE(Shows("Player 3 has lost") && Shows("press Enter"));
  game.Step(45);
  Key("Return");
  EXPECT_TRUE(Holds(2, ControllerType::Keyboard) && Steers(1, 1));
}

TEST_F(LocalLobbyTest, FriendsHelpInTheMenuAfterTheLobbyWasLeftAndMayGo) {
  Seat(2);
  Pad(0, "b");
  ASSERT_TRUE(ShowsTitle());
  pads[1]->SetAxis("leftx", 1);
  game.Step(2);
  EXPECT_EQ(MenuInput::Direction(InputButtons::UIHorizontal), 1);
  PullOut(1);
  EXPECT_FALSE(Shows("has lost"));
}

TEST_F(LocalLobbyTest, AGamepadThatLiesBesideTheCrewAnswersNoneOfTheirQuestions) {
  SetOff(2);
  game.Load(R"([ { "template": "Input/Events" } ])");
  PlugIn(2);
  const auto ask = [this](const char* question) {
    ButtonChoiceVariable::Get()->Ask({.Text = question});
    game.Step(40);
  };
  ask("Buy it?");
  for (const char* button : {"a", "b"}) Pad(2, button);
  EXPECT_TRUE(Shows("Buy it?"));
  pads[2]->SetAxis("leftx", 1);
  game.Step(3);
  EXPECT_EQ(MenuInput::Direction(InputButtons::UIHorizontal), 0);
  Pad(1, "a");
  EXPECT_FALSE(Shows("Buy it?")) << "nor does it keep them from answering";

  ask("Leave it?");
  Key("Return");
  game.Step(15);
  EXPECT_FALSE(Shows("Leave it?")) << "the keyboard is at hand for all, whatever lies on that stick";
}

TEST_F(LocalLobbyTest, AfterABreakEachGamepadWakesItsOwnPlayer) {
  Seat(4);
  for (int pad = 0; pad < 4; ++pad) PullOut(pad);
  for (const int pad : {3, 1, 0, 2}) {
    PlugIn(pad);
    Pad(pad, "a");
  }
  EXPECT_FALSE(Shows("has lost"));
  for (int pad = 0; pad < 4; ++pad) EXPECT_TRUE(Steers(pad, pad)) << pad;
}

TEST_F(LocalLobbyTest, GamepadsThatAreAlikeAndWakeTogetherAfterABreakKeepTheirPlayers) {
  areAlike = true;
  Seat(4);
  for (int pad = 0; pad < 4; ++pad) PullOut(pad);
  for (int pad = 0; pad < 4; ++pad) PlugIn(pad);
  for (int press = 0; press < 4; ++press)
    for (const bool isDown : {true, false}) {
      for (auto& pad : pads) pad->SetButton("a", isDown);
      game.Step(10);
    }
  EXPECT_FALSE(Shows("has lost"));
  for (int pad = 0; pad < 4; ++pad) EXPECT_TRUE(Steers(pad, pad)) << pad;
}

TEST_F(LocalLobbyTest, AFriendsOwnGamepadBringsThemBackWhileAnotherIsAskedFor) {
  SetOff(2);
  PullOut(1);
  Pad(0, "b");  // the crew goes on
  PullOut(0);
  PlugIn(1);
  Pad(1, "a");
  EXPECT_TRUE(Shows("Player 1 has lost"));
  EXPECT_TRUE(Steers(1, 1) && !Steers(1, 0));
  PlugIn(0);
  Pad(0, "a");
  EXPECT_FALSE(Shows("has lost"));

  PullOut(1);
  Key("Return");  // they play on with the keyboard
  PullOut(0);
  PlugIn(1);
  Pad(1, "a");
  EXPECT_TRUE(Shows("Player 1 has lost") && Shows("press Enter"));
  EXPECT_TRUE(Steers(1, 1) && !Steers(1, 0));
  Key("Return");
  EXPECT_TRUE(Holds(0, ControllerType::Keyboard)) << "the other needs it more now";
  EXPECT_FALSE(Shows("has lost"));

  PlugIn(0);
  Pad(0, "x");
  Key("Q");  // the last press before a break, in which both gamepads fall asleep
  PullOut(0);
  PullOut(1);
  PlugIn(0);
  Pad(0, "a");
  EXPECT_TRUE(Shows("Player 2 has lost") && Shows("press Enter"));
  EXPECT_TRUE(Steers(0, 0) && !Steers(0, 1));
}

// GEARLOCK_LUCK=N is another evening.
TEST_F(LocalLobbyTest, ThroughAnEveningOfEmptyBatteriesEachGamepadKeepsItsHero) {
  SetOff(3);
  std::string story;
  for (int event = 0; event < 150; ++event) {
    const int pad = Random::Current().Range(0, 4);
    if (pad == 3) {
      story += "Enter ";
      Key("Return");
    } else if (!pads[pad]) {
      story += fmt::format("+{} ", pad);
      PlugIn(pad);
      Pad(pad, "a");
    } else if (Shows("has lost") && Random::Current().Range(0, 2) == 0) {
      story += fmt::format("{}:B ", pad);
      Pad(pad, "b");
    } else {
      story += fmt::format("-{} ", pad);
      PullOut(pad);
    }
    for (int each = 0; each < 3 && !Shows("has lost"); ++each)
      for (int seat = 0; seat < 3 && pads[each]; ++seat)
        ASSERT_EQ(Steers(each, seat), each == seat) << "gamepad " << each << ", seat " << seat << " after " << story;
  }
}

TEST_F(LocalLobbyTest, AGamepadThatAFriendHasPutAsideWakesForTheOneWhoIsAskedFor) {
  SetOff(2);
  PullOut(1);
  PlugIn(2);
  Pad(2, "a");
  PlugIn(1);
  Pad(1, "x");  // their own again
  PullOut(2);
  ASSERT_FALSE(Shows("has lost"));
  PullOut(0);
  PlugIn(2);
  Pad(2, "a");
  EXPECT_FALSE(Shows("has lost"));
  EXPECT_TRUE(Steers(2, 0) && Steers(1, 1));

  PlugIn(0);
  pads[2]->SetButton("a", true);  // something lies on it
  game.Step(3);
  Pad(0, "x");
  PullOut(1);
  PlugIn(1);
  Pad(1, "a");
  EXPECT_FALSE(Shows("has lost"));
}

TEST_F(LocalLobbyTest, WhatLiesOnAGamepadKeepsNobodyFromTheLobby) {
  PlugIn(0);
  pads[0]->SetButton("a", true);
  Play("await text Gather your crew\nwait 30\npress Escape\nwait 30");
  pads[0]->SetAxis("lefty", -1);
  game.StepSeconds(31, 0.1f);
  for (int row = 0; row < 5; ++row) Play("press Up\nwait 3");
  Play("press Return\nwait 30");
  ASSERT_TRUE(ShowsLobby());
  PlugIn(1);
  Pad(1, "a");
  EXPECT_EQ(Crew().size(), 2u);
}

TEST_F(LocalLobbyTest, NobodyIsWaitedForWhenTheCrewHasComeHome) {
  SetOff(2);
  SceneTransitionController::Instance->FadeTransitionByName("MainMenuScene");
  PullOut(1);
  Play("await scene MainMenuScene\nwait 60");
  EXPECT_FALSE(Shows("has lost"));
}

TEST_F(LocalLobbyTest, AGamepadThatNobodyPlaysWithFallsAsleepUnnoticed) {
  PlugIn(0);
  Pad(0, "x");
  Key("Down");
  PullOut(0);
  EXPECT_FALSE(Shows("has lost")) << "the title obeys anything";
  PlugIn(0);
  Key("Up");
  Key("Return");
  Play("press Return\nawait scene GameplayScene\nwait 30");
  PullOut(0);
  EXPECT_FALSE(Shows("has lost"));
  PlugIn(0);
  Pad(0, "a");
  PullOut(0);
  EXPECT_TRUE(Shows("has lost")) << "now it was in use";
  Key("Return");
  PlugIn(1);
  EXPECT_TRUE(Steers(1, 0)) << "whoever plays alone can change to any";
}

TEST_F(LocalLobbyTest, TheCheckNamesThoseWithNeitherGamepadNorKeyboard) {
  Seat(2);
  Key("Return");
  PlayerDisconnectController::Instance->CheckIsAnyPlayerLostController();
  EXPECT_FALSE(Shows("has lost"));
  Input::Current().GetPlayer(1)->RemoveAllControllers();
  PlayerDisconnectController::Instance->CheckIsAnyPlayerLostController();
  EXPECT_TRUE(Shows("Player 2 has lost"));
  Answer(1);
  EXPECT_FALSE(Shows("has lost"));
  EXPECT_TRUE(Holds(1, ControllerType::Joystick));
}

TEST_F(LocalLobbyTest, OnATouchScreenTheScreenStandsInForTheLostGamepadOfOnePlayer) {
  Play("touch 1 1\nwait 2\nlift");
  Key("Tab");
  Seat(2);
  PullOut(0);
  EXPECT_TRUE(TextImageByPlatform::IsTouching()) << "its gamepad shows at once";
  EXPECT_FALSE(Shows("has lost"));
  PullOut(1);
  EXPECT_FALSE(Holds(1, ControllerType::Custom));
  Controller& screen = *Input::Current().Controllers(ControllerType::Custom).First();
  screen.SetElement(screen.FindElement("Submit"), 1);
  game.Step(3);
  EXPECT_TRUE(Shows("Player 2 has lost"));
  Play(fmt::format("touch {}\nwait 2\nlift\nwait 3", Place(SceneManager::FindByName("Notice/Panel/Go on"))));
  EXPECT_FALSE(Shows("has lost")) << "a finger has neither B nor Escape";
  EXPECT_EQ(Crew().size(), 1u);
}

TEST_F(LocalLobbyTest, WhoTapsLeavesTheOnlyGamepadToAFriendAndHasItWhenNobodyJoins) {
  PlugIn(0);
  const auto tap = [this](const Ref<SceneObject>& object) {
    Play("touch " + Place(object) + "\nwait 2\nlift\nwait 30");
  };
  tap(SceneManager::FindByName("Buttons/Play"));
  EXPECT_EQ(OnCard(0, "Choosing/Confirm")->FindBelow<Label>()->GetGlyphs()->Name(), "Mobile_Buttons");
  Pad(0, "a");
  EXPECT_EQ(Crew().size(), 2u);
  PlugIn(1);
  Pad(1, "x");
  EXPECT_TRUE(TextImageByPlatform::IsTouching()) << "neither a friend's gamepad nor a spare one is everybody's";
  PullOut(1);
  Pad(0, "b");
  EXPECT_EQ(Crew().size(), 1u);
  tap(OnCard(0, "Choosing/Confirm"));
  Play("await scene GameplayScene");
  EXPECT_TRUE(Holds(0, ControllerType::Joystick) && Holds(0, ControllerType::Custom));
}

TEST_F(LocalLobbyTest, ASpotShowsOneHeroAndDoesNotBringTheSameOneInTwice) {
  Play("press Return\nwait 30");
  const Ref<SceneObject> spot = Panel().GetObject().FindChild("Stage/Spot 4");
  PlalerJoinCharacterSpawner& spawner = *spot->Find<PlalerJoinCharacterSpawner>();
  spawner.SetCharacter("Bolt");
  game.StepSeconds(1);
  spawner.SetCharacter("Bolt");
  EXPECT_EQ(spot->Child(0)->LocalPosition(), Vector3());
  spawner.SetCharacter("Pip");
  ASSERT_EQ(spot->ChildCount(), 1);
  EXPECT_EQ(spot->Child(0)->Name(), "_Player_Pip(Clone)");
  spawner.SetCharacter("../Nobody");
  EXPECT_EQ(spot->ChildCount(), 0);
}

TEST_F(LocalLobbyTest, TheFirstPressPromptAnswersOnce) {
  SceneManager::FindByName("Front menu")->SetActive(false);
  SceneManager::FindFirst<PlayerJoinFirstTimeView>(true)->Activate();
  game.Step(3);
  EXPECT_TRUE(Shows("Start"));
  Key("Return");
  EXPECT_FALSE(Shows("Start"));
}

}  // namespace
}  // namespace gearlock
