#include "engine/input/Input.h"
#include "engine/online/Application.h"
#include "game/core/observable/Variables.h"
#include "game/data/registry/PauseExtension.h"
#include "game/gameplay/GameplaySceneController.h"
#include "game/scenes/startup/GameInitiator.h"
#include "game/scenes/startup/GameTimeController.h"
#include "game/scenes/startup/InitiatorFunction.h"
#include "tests/support/Heard.h"
#include "tests/support/TestGame.h"

namespace gearlock {
namespace {

struct StartupTest : testing::Test {
  StartupTest() {
    AssetStore::Current().AddData("", R"({ "A": "GameEvent", "B": "GameEvent", "End": "GameEvent",
      "RaiseA": { "class": "ExecuteTriggerInitiator", "_trigger": "A" },
      "RaiseB": { "class": "ExecuteTriggerInitiator", "_trigger": "B" },
      "Broken": "ExecuteTriggerInitiator", "NoScenes": "LoadSceneInitiator", "ResetTime": "ResetTimeInitiator",
      "Scenes": { "class": "LoadSceneInitiator", "_loadedSceneOnStart": ["One", "Two"] },
      "Score": { "class": "IntVariable", "_value": 5 }, "Speed": { "class": "FloatVariable", "_value": 2 } })");
    for (const char* scene : {"One", "Two"}) AssetStore::Current().AddScene(scene, R"({ "objects": [] })");
  }
  Scene& Start(std::string_view steps, bool loadAsync) {
    return game.Load(fmt::format(R"([ {{ "name": "Setup", "children": [ {{ "name": "Initiator", "components": {{
      "GameInitiator": {{ "_orderedFunction": [{}], "loadAsync": {}, "_initiateEndEvent": "End",
        "_clearedData": ["Score", null, "Speed"] }} }} }} ] }} ])",
                                 steps, loadAsync));
  }
  /// What is raised at once and in each of the next frames.
  std::string ByFrame(int frames) {
    std::string text = heard.Take();
    for (int i = 0; i < frames; ++i) game.Step(), text += "|" + heard.Take();
    return text;
  }

  TestGame game;
  Heard heard;
};

TEST_F(StartupTest, StepsRunInOrderAndABrokenOneHoldsNothingUp) {
  const struct {
    const char* steps;
    bool loadAsync;
    const char* raised;
  } cases[] = {
      {R"("RaiseB", null, "RaiseA")", false, "B A|End||"},
      {R"("RaiseB", null, "RaiseA")", true, "|B|A End|"},
      {"", true, "End|||"},
      {R"("NoScenes", "RaiseA")", true, "|A End||"},
      {R"("Broken", "RaiseA")", false, "A|End||"},
      {R"("Broken", "RaiseA")", true, "||A End|"},
  };
  game.ExpectError("GameEvent");
  game.ExpectError("GameEvent");
  for (const auto& c : cases) {
    Scene& scene = Start(c.steps, c.loadAsync);
    EXPECT_EQ(ByFrame(3), c.raised) << c.steps << " " << c.loadAsync;
    game->Scenes().Unload(scene);
  }
}

TEST_F(StartupTest, TheFirstInitiatorClearsItsDataAtBothEndsAndLaterOnesRemoveThemselves) {
  const auto score = AssetStore::Load<IntVariable>("Score");
  Scene& first = Start("", true);
  EXPECT_EQ(score->Value(), 0);
  EXPECT_EQ(AssetStore::Load<FloatVariable>("Speed")->Value(), 2);

  score->SetValue(9);
  heard.Take();
  Start(R"("RaiseA")", false);
  EXPECT_EQ(ByFrame(2), "||");
  EXPECT_EQ(SceneManager::FindAll<GameInitiator>().Count(), 1);
  EXPECT_EQ(score->Value(), 9);

  game->Scenes().Unload(first);
  EXPECT_EQ(score->Value(), 0);
  EXPECT_FALSE(GameInitiator::Instance);
}

TEST_F(StartupTest, StoppedTimeIsResetAndScenesComeASecondApart) {
  Time::SetScale(0);
  Start(R"("ResetTime", "Scenes")", true);
  game.StepSeconds(0.9f);
  EXPECT_TRUE(SceneManager::IsLoaded("One"));
  EXPECT_FALSE(SceneManager::IsLoaded("Two"));
  game.StepSeconds(1);
  EXPECT_TRUE(SceneManager::IsLoaded("Two"));
  EXPECT_EQ(heard.Take(), "");
  game.StepSeconds(0.4f);
  EXPECT_EQ(heard.Take(), "End");
}

TEST_F(StartupTest, TemplatesAreCreatedOnceInEitherMode) {
  AssetStore::Current().AddTemplate("Pad", R"({ "name": "Pad", "tag": "Player" })");
  AssetStore::Current().AddData("", R"({ "Input": { "class": "KeyweaveInitiator", "_defaultKeyweave": "template:Pad" },
    "NoInput": "KeyweaveInitiator", "Mobile": { "class": "MobileInitiator", "spawnedObjects": [null, "template:Pad"] } })");
  for (bool loadAsync : {false, true}) {
    Start(R"("Input", "NoInput", "Mobile")", loadAsync);
    game.Step(4);
    EXPECT_EQ(SceneManager::FindAllByTag("Player").Count(), 2) << loadAsync;
    game->Scenes().UnloadAll();
  }
}

TEST_F(StartupTest, ABattleStartsOnceAfterItsCountdown) {
  AssetStore::Current().AddData("Game/EventTrigger/Gameplay", R"json({
    "Trigger_Gameplay_StartCountdown1(...)": "GameEvent", "Trigger_Gameplay_StartCountdown2(ready)": "GameEvent" })json");
  game.Load(R"([ { "name": "Battle", "components": {
    "GameplaySceneController": { "_sceneCreatedEvent": "A", "_gameStartEvent": "B" } } } ])");
  game.Get<GameplaySceneController>("Battle").StartFromInitiator();
  game.Get<GameplaySceneController>("Battle").StartFromNetwork();
  EXPECT_EQ(ByFrame(1), "A|Trigger_Gameplay_StartCountdown1(...)");
  game.StepSeconds(0.9f);
  EXPECT_EQ(heard.Take(), "Trigger_Gameplay_StartCountdown2(ready)");
  game.StepSeconds(0.2f);
  EXPECT_EQ(heard.Take(), "B");
}

TEST_F(StartupTest, TimeStandsStillAsLongAsAnyReasonHolds) {
  AssetStore::Current().AddData("Game/Variable/Gamestate",
                                R"({ "Variable_State_Pause": { "class": "BoolVariable", "_value": true },
    "Variable_State_IsAppFocus": "BoolVariable", "Variable_State_ControllerDisconnected": "BoolVariable" })");
  game.Load(
      R"([ { "name": "Time", "components": { "GameTimeController": {}, "PauseController": {}, "AppFocusController": {} } } ])");
  const auto pause = [&](bool) { game.Get<PauseController>("Time").ChangePauseStateRequest(); };
  const auto focus = [](bool has) { Application::Current().ReportFocus(has); };
  const auto suspend = [](bool is) { Application::Current().ReportPause(is); };
  const auto unplug = [](bool is) { PauseExtension::GetIsControllerDisconnectedVariable()->SetValue(is); };
  const struct {
    std::function<void(bool)> change;
    bool to;
    float scale;
  } changes[] = {{pause, true, 0},   {focus, false, 0}, {focus, true, 0},    {pause, false, 1}, {focus, false, 0},
                 {suspend, true, 0}, {focus, true, 0},  {suspend, false, 1}, {unplug, true, 0}, {unplug, false, 1}};
  EXPECT_EQ(Time::Scale(), 1);
  for (const auto& step : changes) {
    step.change(step.to);
    EXPECT_EQ(Time::Scale(), step.scale) << "change " << &step - changes;
  }
}

TEST_F(StartupTest, TheOpeningGoesOnWithOrWithoutATouchController) {
  AssetStore::Current().AddData(
      "Game/EventTrigger/Opening",
      R"({ "Trigger_Opening_Start": "GameEvent", "Trigger_Opening_Player1Join": "GameEvent" })");
  Input::Current().Configure(InputSetup::Read(Json::Parse(R"({ "players": 1, "actions": {}, "maps": {},
    "customControllers": { "Touch": { "hardwareTypeId": "t", "axes": [], "buttons": [] } } })")));
  game.Load(R"([ { "components": { "OpeningController": { "customControllerId": 3 } } } ])");
  EXPECT_EQ(ByFrame(2), "||Trigger_Opening_Start Trigger_Opening_Player1Join");
  game.Load(R"([ { "components": { "OpeningController": {} } } ])");
  EXPECT_EQ(ByFrame(2), "||Trigger_Opening_Start Trigger_Opening_Player1Join");
  EXPECT_TRUE(Input::Current().GetPlayer(0)->Has(ControllerType::Custom));
}

}  // namespace
}  // namespace gearlock
