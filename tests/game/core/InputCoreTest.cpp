#include "engine/input/Input.h"
#include "engine/input/VirtualGamepad.h"
#include "engine/ui/Button.h"
#include "engine/ui/InputModule.h"
#include "game/core/input/HoldProgressView.h"
#include "game/core/input/InputController.h"
#include "game/core/input/InputData.h"
#include "game/core/input/Rumble.h"
#include "game/core/input/SablewickEventSystem.h"
#include "game/core/observable/Variables.h"
#include "game/data/registry/PauseExtension.h"
#include "game/data/registry/PlayerDataSet.h"
#include "game/data/registry/PlayerDataVariable.h"
#include "game/data/registry/VariableGetter.h"
#include "game/presentation/widgets/MenuInput.h"
#include "tests/support/TestGame.h"

namespace gearlock {
namespace {

struct InputCoreTest : testing::Test {
  void Play(const char* text) { game.Play(text, 1); }
  /// Gives each of the first two players a gamepad.
  void HandOutPads() {
    pads.emplace_back("One");
    pads.emplace_back("Two");
    game.Step(2);
    const List<Controller*> plugged = Input::Current().Controllers(ControllerType::Joystick);
    for (int i : {0, 1}) Input::Current().GetPlayer(i)->AddController(plugged[i]);
  }

  TestGame game{WithContent()};
  std::vector<VirtualGamepad> pads;
};

TEST_F(InputCoreTest, AScreenThatOpensWhileAControllerIsMissingTakesNoPresses) {
  const auto isMissing = PauseExtension::GetIsControllerDisconnectedVariable();
  isMissing->SetValue(true);
  const auto input = Copy(AssetStore::Load<SceneObject>("Input/Events"))->Find<InputModule>();
  EXPECT_FALSE(input->IsEnabled());
  isMissing->SetValue(false);
  EXPECT_TRUE(input->IsEnabled());
}

TEST_F(InputCoreTest, EveryButtonStandsForTheActionOfItsNameOnEveryDevice) {
  const InputSetup& setup = Input::Current().Setup();
  for (int number = 0; number <= static_cast<int>(InputButtons::BuyMod); ++number) {
    const auto button = static_cast<InputButtons>(number);
    const int action = InputData::Get()->GetInputIntByEnum(button);
    EXPECT_EQ(action, setup.ActionId(button == InputButtons::Action ? "Grab" : NameOf(button))) << NameOf(button);
    if (action < 0) continue;
    for (const char* device : {"keyboard", "gamepad", "Touch Controller"})
      EXPECT_TRUE(std::ranges::any_of(setup.bindings,
                                      [&](const InputSetup::Bindings& bindings) {
                                        return bindings.controller == device &&
                                               bindings.elements.Any(
                                                   [&](const ElementMap& map) { return map.actionId == action; });
                                      }))
          << NameOf(button) << " on " << device;
  }
}

TEST_F(InputCoreTest, MenusSwitchTheBindingsOfPlayOff) {
  const auto reader = Make<InputController>(0);
  game.Load(R"([ { "template": "Input/MenuMaps" } ])");
  Play("hold A");
  EXPECT_EQ(reader->GetInputAxisByEnum(InputButtons::Horizontal), 0);
  EXPECT_EQ(reader->GetInputAxisByEnum(InputButtons::UIHorizontal), -1);
  game.Load(R"([ { "template": "Input/GameplayMaps" } ])");
  Play("hold K");
  EXPECT_EQ(reader->GetInputAxisByEnum(InputButtons::Horizontal), -1);
  EXPECT_EQ(reader->GetInputAxisByEnum(InputButtons::UIHorizontal), -1);
  EXPECT_TRUE(reader->GetInputButtonDownByEnum(InputButtons::Action));
  EXPECT_FALSE(Make<InputController>(9)->GetInputButtonByEnum(InputButtons::Action)) << "there is no such player";
}

TEST_F(InputCoreTest, AHoldFillsItsImageAndSucceedsWhenFull) {
  game.Load(R"([ { "name": "Hold", "components": { "Image": {},
    "HoldProgressView": { "_holdImage": ".", "_checkedButton": 6, "_oppositeButton": true, "_waitingTime": 2 } } } ])");
  const auto hold = Make<InputHold>();
  const Image& image = game.Get<Image>("Hold");
  int successes = 0;
  game.Get<HoldProgressView>("Hold").Init(hold, [&] { ++successes; });
  hold->Pressed(6, 5);
  hold->Pressed(-6, 1);
  EXPECT_EQ(image.FillAmount(), 0.5f);
  EXPECT_EQ(successes, 0);
  hold->Pressed(-6, 1.5f);
  EXPECT_EQ(successes, 1);
  hold->Release(-6);
  EXPECT_FALSE(image.IsEnabled());
}

TEST_F(InputCoreTest, RumbleReachesTheListedPlayersOrAll) {
  HandOutPads();
  for (int id : {1, 2}) {
    const auto player = AssetStore::Create<PlayerDataVariable>();
    player->SetId(id);
    VariableGetter::GetActivePlayerDataSet()->Add(player);
  }
  Rumble::Vibrate("PlayerJoin", List<int>{2, 4});
  game.Step();
  EXPECT_EQ(pads[0].HeavyMotor(), 0);
  EXPECT_GT(pads[1].HeavyMotor(), 0);
  Rumble::Vibrate(1, 5);
  game.Step();
  for (const VirtualGamepad& pad : pads) EXPECT_NEAR(pad.HeavyMotor() + pad.LightMotor(), 2, 0.01);
}

TEST_F(InputCoreTest, EachPlayerPressesTheirOwnSelection) {
  HandOutPads();
  game.Load(
      R"([ { "name": "Left", "components": { "Button": {} } }, { "name": "Right", "components": { "Button": {} } },
    { "template": "Input/PlayerEvents", "name": "One", "components": { "SablewickEventSystem": { "firstSelected": "/Left" } } },
    { "template": "Input/PlayerEvents", "components": { "SablewickEventSystem": { "firstSelected": "/Right" }, "InputModule": { "player": 1 } } } ])");
  std::string pressed;
  for (const char* name : {"Left", "Right"}) game.Get<Button>(name).onClick += [&pressed, name] { pressed += name; };
  game.Step(2);
  const Ref<EventSystem> main = EventSystem::Current();
  for (int i : {1, 0}) {
    pads[i].SetButton("a", true);
    game.Step(2);
  }
  EXPECT_EQ(pressed, "RightLeft");
  EXPECT_EQ(EventSystem::Current(), main);
}

TEST_F(InputCoreTest, ScreensRestWhileAControllerIsMissing) {
  game.Load(R"([ { "template": "Input/Events" } ])");
  VirtualGamepad free;
  game.Step();
  for (bool isMissing : {true, false}) {
    PauseExtension::GetIsControllerDisconnectedVariable()->SetValue(isMissing);
    EXPECT_EQ(game.Get<InputModule>("Events").IsEnabled(), !isMissing);
    free.SetButton(isMissing ? "a" : "b", true);
    game.Step();
    EXPECT_EQ(MenuInput::TakePress(isMissing ? InputButtons::UISubmit : InputButtons::UICancel), !isMissing);
  }
}

TEST_F(InputCoreTest, DelayedObjectsAppearAfterTheirTimePastEmptyEntries) {
  game.Load(R"([ { "name": "Hint", "active": false },
    { "components": { "DelayedActivation": { "activationDelay": 1, "objectsToActivate": [null, "/Hint"] } } } ])");
  game.StepSeconds(0.9f);
  EXPECT_FALSE(game.Get<SceneObject>("Hint").IsActiveSelf());
  game.StepSeconds(0.2f);
  EXPECT_TRUE(game.Get<SceneObject>("Hint").IsActiveSelf());
}

}  // namespace
}  // namespace gearlock
