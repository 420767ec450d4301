#include "engine/data/Json.h"
#include "engine/input/Input.h"
#include "engine/input/SdlEvents.h"
#include "engine/input/VirtualGamepad.h"
#include "engine/render/Window.h"
#include "tests/support/TestGame.h"

using namespace engine;

namespace {

constexpr const char* kControls = R"({
  "actions": { "Move": 0, "Jump": 1, "Submit": 2 },
  "categories": ["Default", "Menu"],
  "customControllers": { "Screen": { "hardwareTypeId": "drawn", "axes": ["Stick"], "buttons": ["Leap"] } },
  "maps": {
    "keyboard": {
      "Default": { "D": "Move", "A": "-Move", "Space": "Jump", "J": "Jump" },
      "Menu": { "Space": "Submit" }
    },
    "gamepad": {
      "Default": { "leftx": "Move", "dpleft": "-Move", "a": "Jump", "righttrigger": "Jump" },
      "Menu": { "a": "Submit" }
    },
    "Screen": { "Default": { "Stick": "Move", "Leap": "Jump" } }
  }
})";

struct InputTest : testing::Test {
  InputTest() : input(Input::Current()) { input.Configure(InputSetup::Read(Json::Parse(kControls))); }

  /// Runs the steps of a script, a frame each, and one frame more.
  void Play(const char* text) { game.Play(text, 1); }
  InputPlayer& Player(int id) { return *input.GetPlayer(id); }
  /// The one plugged in last.
  void GiveGamepadTo(int player) {
    game.Step();
    Player(player).AddController(input.Controllers(ControllerType::Joystick).Last());
  }

  TestGame game;
  Input& input;
};

TEST_F(InputTest, KeysDriveActions) {
  Play("hold D");
  EXPECT_EQ(Player(0).GetAxis("Move"), 1);
  Play("hold A");
  EXPECT_EQ(Player(0).GetAxis("Move"), 0) << "opposite keys rest";
  Play("release D");
  EXPECT_EQ(Player(0).GetAxis("Move"), -1);
  EXPECT_EQ(Player(1).GetAxis("Move"), 0) << "the keyboard is the first player's";
  EXPECT_EQ(Player(0).GetAxis(-1), 0);

  Play("hold Space");
  EXPECT_TRUE(Player(0).GetButtonDown("Jump") && Player(0).GetButton("Jump"));
  Play("hold J");
  EXPECT_TRUE(Player(0).GetButton("Jump"));
  EXPECT_FALSE(Player(0).GetButtonDown("Jump")) << "a second key for the same action is no new press";
  Play("release Space\nrelease J");
  EXPECT_FALSE(Player(0).GetButton("Jump"));
}

TEST_F(InputTest, ATapShorterThanAFrameIsSeenOnce) {
  Play("hold Space\nrelease Space");
  EXPECT_TRUE(Player(0).GetButtonDown("Jump") && Player(0).GetButton("Jump"));
  game.Step();
  EXPECT_FALSE(Player(0).GetButtonDown("Jump") || Player(0).GetButton("Jump"));
}

TEST_F(InputTest, AKeyHeldWhileItsMeaningChangesIsNoPress) {
  Player(0).SetAllMapsEnabled(false);
  Player(0).SetMapsEnabled(true, "Default");
  Play("hold Space");
  EXPECT_FALSE(Player(0).GetButton("Submit"));
  Player(0).SetMapsEnabled(true, "Menu");
  game.Step();
  EXPECT_TRUE(Player(0).GetButton("Submit"));
  EXPECT_FALSE(Player(0).GetButtonDown("Submit"));
}

TEST_F(InputTest, BindingsAreReplacedAndDefaultsStay) {
  ControllerMap* map = Player(0).Maps()[0];
  ElementMap jump = map->ElementMapsWithAction(1)[0];
  EXPECT_EQ(jump.ElementIdentifierName(), "Space");
  jump.keyCode = KeyCode::K;
  jump.elementIdentifierId = static_cast<int>(KeyCode::K);
  map->ReplaceOrCreate(jump);
  Play("hold Space");
  EXPECT_FALSE(Player(0).GetButton("Jump"));
  Play("hold K");
  EXPECT_TRUE(Player(0).GetButton("Jump"));
  EXPECT_EQ(input.Setup().DefaultMaps(*input.Keyboard(), 0)[2].keyCode, KeyCode::Space);
  Player(0).ResetMaps();
  Play("release K");
  EXPECT_TRUE(Player(0).GetButton("Jump"));
}

TEST_F(InputTest, GamepadsThatCanBeToldApartStayTheirPlayers) {
  constexpr const char* models[] = {"One Model", "Another Model", "A Third", "A Third"};
  std::unique_ptr<VirtualGamepad> pads[4];
  const auto plug = [&](int pad) {
    pads[pad] = std::make_unique<VirtualGamepad>(models[pad]);
    game.Step();
  };
  const auto presses = [&](int pad) {
    pads[pad]->SetButton("a", true);
    game.Step();
    std::string who;
    for (int player = 0; player < 4; ++player)
      if (Player(player).GetButtonDown("Jump")) who += std::to_string(player);
    pads[pad]->SetButton("a", false);
    game.Step();
    return who;
  };
  for (int i = 0; i < 4; ++i) {
    plug(i);
    GiveGamepadTo(i);
  }
  for (const auto& [first, second] : {std::pair(0, 1), {1, 0}, {2, 1}}) {
    pads[first].reset();  // the device numbers of the others shift
    pads[second].reset();
    game.Step();
    plug(first);
    plug(second);
    for (const int i : {0, 1, 3}) EXPECT_EQ(presses(i), std::to_string(i)) << first << " came back first";
  }
  EXPECT_EQ(presses(2), "") << "it may be the other of its model";
}

TEST_F(InputTest, AGamepadThatComesInTheFrameInWhichAnotherGoesIsFound) {
  auto wireless = std::make_unique<VirtualGamepad>("Wireless");
  game.Step();
  const VirtualGamepad cable("Cable");
  wireless.reset();
  game.Step(2);
  EXPECT_EQ(input.Controllers(ControllerType::Joystick).Count(), 1);
}

TEST_F(InputTest, AGamepadWorksAtOnceInTheCategoriesThatAreOn) {
  Player(0).SetMapsEnabled(false, "Default");
  VirtualGamepad pad;
  GiveGamepadTo(0);
  pad.SetButton("a", true);
  game.Step();
  EXPECT_TRUE(Player(0).GetButtonDown("Submit"));
  EXPECT_FALSE(Player(0).GetButton("Jump"));
}

TEST_F(InputTest, APressThatIsTakenIsUpForEverybodyElseUntilTheButtonIsLetGo) {
  VirtualGamepad pad;
  GiveGamepadTo(0);
  for (int press = 0; press < 2; ++press) {
    pad.SetButton("a", true);
    game.Step();
    EXPECT_TRUE(Player(0).GetButtonDown("Jump"));
    EXPECT_TRUE(Player(0).TakePress("Submit"));
    EXPECT_FALSE(Player(0).TakePress("Submit"));
    for (int frame = 0; frame < 3; ++frame) {
      EXPECT_FALSE(Player(0).GetButtonDown("Jump") || Player(0).GetButton("Jump"));
      game.Step();
    }
    pad.SetButton("a", false);
    game.Step();
  }
}

TEST_F(InputTest, ALostGamepadIsStillHeldDuringTheNotice) {
  auto pad = std::make_unique<VirtualGamepad>();
  GiveGamepadTo(0);

  std::string story;
  input.OnControllerDisconnected += [&](const ControllerNotice& notice) {
    story += fmt::format("lost by {}; ", notice.player->Id());
    EXPECT_TRUE(Player(0).Has(notice.controller));
    EXPECT_FALSE(Player(0).Has(ControllerType::Joystick));
  };
  input.OnControllerConnected +=
      [&](const ControllerNotice& notice) { story += fmt::format("back with {}", notice.player->Id()); };
  pad.reset();
  game.Step();
  pad = std::make_unique<VirtualGamepad>();
  game.Step();
  EXPECT_EQ(story, "lost by 0; back with 0");
}

TEST_F(InputTest, TheSystemPlayerHoldsWhatNobodyElseDoes) {
  VirtualGamepad pad;
  game.Step();
  Controller* gamepad = input.Controllers(ControllerType::Joystick)[0];
  EXPECT_EQ(input.HolderOf(gamepad), input.SystemPlayer());
  Player(2).AddController(gamepad);
  EXPECT_FALSE(input.SystemPlayer()->Has(gamepad));
  Player(2).RemoveController(gamepad);
  EXPECT_TRUE(input.SystemPlayer()->Has(gamepad));
  pad.SetButton("a", true);
  game.Step();
  EXPECT_TRUE(input.SystemPlayer()->GetButtonDown("Submit"));
  EXPECT_EQ(input.SystemPlayer()->LastActiveController(), gamepad);
}

TEST_F(InputTest, SticksRestInTheMiddleAndReachTheirEnds) {
  VirtualGamepad pad;
  GiveGamepadTo(0);
  for (const auto& [position, value] : {std::pair(0.25f, 0.0f), {1.0f, 1.0f}, {-1.0f, -1.0f}}) {
    pad.SetAxis("leftx", position);
    game.Step();
    EXPECT_NEAR(Player(0).GetAxis("Move"), value, 0.001f);
  }
  pad.SetAxis("righttrigger", 1);
  game.Step();
  EXPECT_TRUE(Player(0).GetButtonDown("Jump"));
}

TEST_F(InputTest, WhatLiesOnAForgottenGamepadDoesNothingUntilItIsLifted) {
  VirtualGamepad pad;
  GiveGamepadTo(0);
  pad.SetButton("a", true);
  pad.SetAxis("leftx", 1);
  game.Step();
  Play("hold Space");
  EXPECT_TRUE(Player(0).GetButtonDown("Jump")) << "a press counts at once, whatever is held elsewhere";
  Play("release Space");
  game.Step(1, 31);
  EXPECT_TRUE(Player(0).GetButton("Jump") && Player(0).GetAxis("Move") == 1) << "nobody plays with anything else";

  Play("hold A");
  EXPECT_EQ(Player(0).GetAxis("Move"), -1);
  Play("hold Space");
  EXPECT_TRUE(Player(0).GetButtonDown("Jump"));
  Play("release A\nrelease Space");
  pad.SetButton("dpleft", true);
  game.Step();
  EXPECT_EQ(Player(0).GetAxis("Move"), -1) << "whoever takes it up can use the rest of it";
  EXPECT_FALSE(Player(0).GetButton("Jump")) << "they didn't press this one";

  pad.SetButton("dpleft", false);
  for (const bool isDown : {false, true}) {
    pad.SetButton("a", isDown);
    pad.SetAxis("leftx", isDown);
    game.Step();
  }
  EXPECT_TRUE(Player(0).GetButtonDown("Jump") && Player(0).GetAxis("Move") == 1);
}

TEST_F(InputTest, MotorsRestAfterTheirOwnTimes) {
  game->Time().fixedRealTime = 10;
  VirtualGamepad pad;
  GiveGamepadTo(0);
  Player(0).SetVibration(0, 1, 0.5f);
  Player(0).SetVibration(1, 0.5f, 1);
  EXPECT_EQ(pad.HeavyMotor(), 1);
  EXPECT_NEAR(pad.LightMotor(), 0.5f, 0.001f);
  game->Time().fixedRealTime = 10.6;
  game.Step();
  EXPECT_EQ(pad.HeavyMotor(), 0);
  EXPECT_NEAR(pad.LightMotor(), 0.5f, 0.001f);
}

TEST_F(InputTest, TheDrawnControllerWorksLikeAnyOther) {
  const List<Controller*> drawn = Player(0).Controllers(ControllerType::Custom);
  ASSERT_EQ(drawn.Count(), 1);
  EXPECT_EQ(drawn[0]->HardwareTypeId(), "drawn");
  drawn[0]->SetElement(drawn[0]->FindElement("Stick"), -0.4f);
  drawn[0]->SetElement(drawn[0]->FindElement("Leap"), 1);
  game.Step();
  EXPECT_FLOAT_EQ(Player(0).GetAxis("Move"), -0.4f);
  EXPECT_TRUE(Player(0).GetButtonDown("Jump"));
  EXPECT_EQ(Player(0).LastActiveController(), drawn[0]);
}

TEST_F(InputTest, TouchesGoThroughTheirPhases) {
  Play("touch 100 1060");
  ASSERT_EQ(input.Touches().Count(), 1);
  EXPECT_EQ(input.Touches()[0].phase, TouchPhase::Began);
  EXPECT_NEAR(input.Touches()[0].position.y, 20, 0.01f) << "counted from the bottom";
  Play("drag 150 1060");
  EXPECT_EQ(input.Touches()[0].phase, TouchPhase::Moved);
  EXPECT_NEAR(input.Touches()[0].deltaPosition.x, 50, 0.01f);
  game.Step();
  EXPECT_EQ(input.Touches()[0].phase, TouchPhase::Stationary);
  Play("lift");
  EXPECT_EQ(input.Touches()[0].phase, TouchPhase::Ended);
  game.Step();
  EXPECT_TRUE(input.Touches().IsEmpty());
  Play("touch 1 1\nlift");
  EXPECT_EQ(input.Touches()[0].phase, TouchPhase::Began) << "a short tap shows both ends";
  game.Step();
  EXPECT_EQ(input.Touches()[0].phase, TouchPhase::Ended);
}

TEST_F(InputTest, TheNextPressIsToldOnceUnlessCancelled) {
  int told = 0, cancelled = 0;
  input.OnNextPress([&](Controller* controller) { told += controller == input.Keyboard(); });
  const int handle = input.OnNextPress([&](Controller*) { ++cancelled; });
  game.Step();
  input.CancelNextPress(handle);
  Play("press Q\npress Q");
  EXPECT_EQ(told, 1);
  EXPECT_EQ(cancelled, 0);
}

TEST(Input, ThePointerHidesWhileOtherDevicesAreInUse) {
  const std::unique_ptr<Window> window = Window::Open({.isHidden = true});
  TestGame game({.randomSeed = 1, .hasWindow = true});
  const auto isShownAfter = [&](const char* steps) {
    game.Play(steps, 2);
    return SDL_ShowCursor(SDL_QUERY) == SDL_ENABLE;
  };
  EXPECT_FALSE(isShownAfter("press W"));
  EXPECT_TRUE(isShownAfter("move 20 30"));
  EXPECT_FALSE(isShownAfter("pad 1 plug\nwait 2\npad 1 press a"));
  EXPECT_TRUE(isShownAfter("click 20 30"));
}

TEST(InputSetup, MistakesAreNamedWithTheirLine) {
  const std::pair<const char*, const char*> cases[] = {
      {R"({ "categories": ["Default"], "maps": { "keyboard": { "Default": { "D": "Fly" } } } })",
       "no action is named \"Fly\""},
      {R"({ "actions": { "Fly": 0 }, "categories": ["Default"], "maps": { "keyboard": { "Default": { "Any": "Fly" } } } })",
       "no key is named \"Any\""},
      {R"({ "actions": { "Fly": 0 }, "maps": { "keyboard": { "Default": { "D": "Fly" } } } })",
       "no category is named \"Default\""},
      {R"({ "keys": {} })", "unknown member \"keys\""}};
  for (const auto& [text, message] : cases) {
    try {
      InputSetup::Read(Json::Parse(text));
      ADD_FAILURE() << text;
    } catch (const JsonError& error) {
      EXPECT_EQ(error.what(), std::string("line 1: ") + message);
    }
  }
}

}  // namespace
