// With the game's own transition templates and empty scene, between scenes of the test's own.
#include <fmt/ranges.h>

#include "engine/ui/Canvas.h"
#include "game/core/events/ISceneController.h"
#include "game/core/observable/Variables.h"
#include "game/core/ui/AtlasPicker.h"
#include "game/data/registry/TransitionExtension.h"
#include "game/data/registry/VariableGetter.h"
#include "game/presentation/transitions/FaderTransitionView.h"
#include "game/scenes/SceneTransitionController.h"
#include "game/scenes/startup/GameTimeController.h"
#include "game/session/matchmaking/NetworkSceneTransition.h"
#include "tests/support/Heard.h"
#include "tests/support/Seat.h"
#include "tests/support/TestRoom.h"

namespace gearlock {
namespace {

class LastingScene : public BaseControllerScenebound, public ISceneController {
  ENGINE_CLASS(LastingScene, BaseControllerScenebound)

  void OnWake() override { SceneManager::KeepAcrossLoads(GetObject()); }
  std::string GetSceneName() override { return "Lasting"; }
  Ref<BaseControllerScenebound> GetSceneController() override { return this; }
};
DESCRIBE(LastingScene) {}

void AddTransitions() {
  for (const char* scene : {"Camp", "Field", "MainMenuScene", "WorldMapScene", "GameResultScene"})
    AssetStore::Current().AddScene(scene, R"({ "objects": [ { "name": "Camera", "components": { "Camera": {} } } ] })");
  SceneManager::Current().LoadText(R"([ { "template": "Scene/TransitionController" },
    { "name": "Lasting", "components": { "LastingScene": {} } } ])");
  SceneManager::Load("Camp");
}

SceneTransitionController& Transitions() { return **SceneTransitionController::Instance; }
FaderTransitionView& Fader() { return **FaderTransitionView::FaderInstance; }

/// The names of the transition screens that are up.
std::string Covers() {
  std::string names;
  for (const Ref<SceneObject>& child : Transitions().GetObject().Children())
    if (child->IsActiveSelf() && child->Find<Canvas>()) names += child->Name();
  return names;
}

struct SceneTransitionTest : testing::Test {
  SceneTransitionTest() {
    AddTransitions();
    SitDown();
    game.Step(2);
  }
  void PressSubmit() { game.Play("press Return\nwait 2"); }
  /// The scenes that became active meanwhile. None may do so in plain sight.
  std::string Watch(float seconds, const std::function<bool()>& isCovered) {
    std::string route;
    for (int frame = 0; frame < seconds * 60; ++frame) {
      const std::string before = SceneManager::ActiveName();
      game.Step();
      if (SceneManager::ActiveName() == before) continue;
      route += SceneManager::ActiveName() + " ";
      EXPECT_TRUE(isCovered()) << route;
    }
    return route;
  }
  std::string WatchFade() {
    return Watch(1.5f, [&] { return game.Get<Image>("Fade").GetAlpha() == 1; });
  }
  float X(const char* object) { return game.Get<Rectangle>(object).AnchoredPosition().x; }

  TestGame game{WithContent()};
};

TEST_F(SceneTransitionTest, AFadeLeadsThroughTheEmptySceneAlsoWhilePausedAndDropsOtherRequests) {
  Time::SetScale(0);
  TransitionExtension::GetSceneLoadTargetVariable()->SetValue("Field");
  Transitions().FadeTransitionByModel();
  Transitions().FadeTransitionByName("Camp");
  EXPECT_EQ(WatchFade(), "EmptyScene Field ");
  EXPECT_EQ(Covers(), "");
  EXPECT_FALSE(Fader().IsFadedOut());
  EXPECT_EQ(TransitionExtension::GetSceneLoadTargetVariable()->Value(), "");

  Transitions().FadeRestart();
  EXPECT_EQ(WatchFade(), "EmptyScene Field ");
}

TEST_F(SceneTransitionTest, WhoeverGivesUpWhileTheMapStillFadesInDoesNotStayThere) {
  Transitions().FadeTransitionByName("WorldMapScene");
  while (SceneManager::ActiveName() != "WorldMapScene") game.Step();
  LoadData<GameEvent>("EventTrigger/WorldMap Event/Trigger_World_Lost")->Raise();
  EXPECT_EQ(WatchFade(), "EmptyScene GameResultScene ");
}

TEST_F(SceneTransitionTest, ALastingSceneIsSwitchedOnInsteadOfLoaded) {
  game.Get<SceneObject>("Lasting").SetActive(false);
  Transitions().FadeTransitionByName("Lasting");
  EXPECT_EQ(WatchFade(), "EmptyScene ");
  EXPECT_TRUE(game.Get<SceneObject>("Lasting").IsActiveSelf());
}

TEST_F(SceneTransitionTest, AnUnknownSceneLeavesThePresentOneInSightWithEveryView) {
  for (auto go : {&SceneTransitionController::FadeTransitionByName, &SceneTransitionController::VersusTransitionByName,
                  &SceneTransitionController::TutorialTransitionByName}) {
    game.ExpectError("Nowhere");
    (Transitions().*go)("Nowhere");
    EXPECT_NE(Covers(), "");
    EXPECT_EQ(Watch(5, [] { return true; }), "");
    EXPECT_EQ(Covers(), "");
  }
  Transitions().FadeTransitionByName("Field");
  EXPECT_EQ(WatchFade(), "EmptyScene Field ");
}

TEST_F(SceneTransitionTest, AFailingCallbackDoesNotLeaveTheScreenCovered) {
  game.ExpectError("out of luck");
  Fader().TransitionTo(Make<SceneRegistry>(), "Field", {}, [] { throw std::runtime_error("out of luck"); });
  EXPECT_EQ(WatchFade(), "EmptyScene Field ");
  EXPECT_EQ(Covers(), "");
}

TEST_F(SceneTransitionTest, AFadeEndsWheneverSomebodyElseLoadsAScene) {
  for (int frame = 20; frame < 36; ++frame) {
    Transitions().FadeTransitionByName("Field");
    game.Step(frame);
    SceneManager::Load("Camp");
    game.StepSeconds(1.5f);
    ASSERT_EQ(Covers(), "") << frame;
  }
}

TEST_F(SceneTransitionTest, ABattleIsLeftByTheViewThatTheLoadTypeNames) {
  const struct {
    const char* target;
    int type;
    const char *cover, *arrival;
  } cases[] = {{"Field", 3, "", "Camp"},
               {"Field", 0, "Fader(Clone)", "Field"},
               {"Camp", 1, "Versus transition", "Camp"},
               {"Field", 2, "Tutorial transition", "Field"},
               {"", 1, "Fader(Clone)", "WorldMapScene"}};
  for (const auto& c : cases) {
    TransitionExtension::GetSceneLoadTargetVariable()->SetValue(c.target);
    TransitionExtension::GetSceneLoadTypeVariable()->SetValue(c.type);
    Transitions().BattleFadeOut("WorldMapScene");
    EXPECT_EQ(Covers(), c.cover);
    game.StepSeconds(9);
    PressSubmit();
    EXPECT_EQ(SceneManager::ActiveName(), c.arrival);
  }
}

TEST_F(SceneTransitionTest, TheVersusScreenOpensByItselfAndEndsOnAPress) {
  Heard heard;
  Transitions().VersusTransitionByName("Field");
  PressSubmit();
  EXPECT_EQ(Watch(9, [&] { return X("Ally") == 0 && X("Enemy") == 0; }), "EmptyScene Field ");
  EXPECT_EQ(heard.Take(), "Trigger_Gate_Close Trigger_Scene_GC_Collected Trigger_Gate_Open");
  EXPECT_LE(X("Ally"), -game.Get<Rectangle>("Ally").Width());
  EXPECT_TRUE(game.Get<Canvas>("Versus transition/Prompt").IsEnabled());
  PressSubmit();
  EXPECT_EQ(heard.Take(), "Trigger_Scene_Versus_Continue");
  EXPECT_EQ(Covers(), "");
}

TEST_F(SceneTransitionTest, TheTutorialGatesWaitForACameraAndThenForAPress) {
  AssetStore::Current().AddScene("Dark", R"({ "objects": [] })");
  Transitions().TutorialTransitionByName("Dark");
  EXPECT_EQ(Watch(2, [&] { return X("Left gate") == 0 && X("Right gate") == 0; }), "EmptyScene Dark ");
  PressSubmit();
  EXPECT_EQ(X("Right gate"), 0);

  game.Load(R"([ { "components": { "Camera": {} } } ])");
  game.StepSeconds(2);
  EXPECT_FLOAT_EQ(X("Right gate"), game.Get<Rectangle>("Right gate").Width());
  Heard heard;
  PressSubmit();
  EXPECT_EQ(heard.Take(), "Trigger_Scene_Tutorial_Continue");
  EXPECT_EQ(Covers(), "");
}

TEST_F(SceneTransitionTest, NobodyIsAskedToGoOnInABattleThatHasBegun) {
  for (auto go :
       {&SceneTransitionController::VersusTransitionByName, &SceneTransitionController::TutorialTransitionByName}) {
    (Transitions().*go)("Field");
    while (SceneManager::ActiveName() != "Field") game.Step();
    VariableGetter::GetEventTrigger("Gameplay/Trigger_Gameplay_SceneCreated")->Raise();
    game.StepSeconds(3);
    EXPECT_EQ(Covers(), "");
    SceneManager::Load("Camp");
    game.Step(2);
  }
}

TEST_F(SceneTransitionTest, AWipeCrossesTheScreenFromTheSideOfItsAngle) {
  const struct {
    float angle;
    Vector2 start;
  } cases[] = {{365, {0, 540}},    {52, {-960, 540}}, {-270, {-960, 0}},
               {225, {960, -540}}, {-5, {960, 540}},  {20, {960, 540}}};
  for (const auto& c : cases) {
    Fader().DirectionalFadeOut(0.2f, c.angle);
    EXPECT_EQ(game.Get<Rectangle>("Wipe").AnchoredPosition(), c.start) << c.angle;
    game.StepSeconds(0.4f);
    EXPECT_EQ(game.Get<Rectangle>("Wipe").AnchoredPosition(), -c.start) << c.angle;
    EXPECT_TRUE(Fader().IsFadedOut());
    Fader().DirectionalFadeIn(0.2f, c.angle);
    game.StepSeconds(0.4f);
    EXPECT_FALSE(Fader().IsFadedOut());
  }
}

TEST_F(SceneTransitionTest, TheLatestFadeOwnsTheScreenAndAnOvertakenOneStillCallsBack) {
  bool hasCalledBack = false;
  Fader().FadeOut(1, [&] { hasCalledBack = true; });
  game.StepSeconds(0.5f);
  Fader().FadeInAllFaders();
  game.StepSeconds(1);
  EXPECT_FALSE(Fader().IsFadedOut());
  EXPECT_TRUE(hasCalledBack);
}

struct SessionTransitionTest : testing::Test {
  SessionTransitionTest() {
    room.AddGames(2, AddTransitions);
    room.Join();
  }
  void GoToBattle(int game) {
    room.On(game, [] { Transitions().VersusTransitionByName("Field"); });
  }
  void OpenVersus() {
    room.On(0, [] { NetworkSceneTransition::Instance->RPC_OpenVersusTransition(); });
  }
  /// The scene and what covers it.
  std::string Sight(int game) {
    return room.On(game, [] { return SceneManager::ActiveName() + "/" + Covers(); });
  }

  TestRoom room;
};

TEST_F(SessionTransitionTest, TheVersusScreenOpensOnTheHostsSignalAlsoForAPeerThatIsLate) {
  room.On(1, [] { SceneManager::FindByName("On host in battle")->SetActive(false); });
  GoToBattle(0);
  room.StepSeconds(5);
  GoToBattle(1);
  EXPECT_EQ(Sight(0), "Field/Versus transition");
  OpenVersus();
  room.StepSeconds(0.9f);
  const float gate =
      room.On(0, [] { return SceneManager::FindByName("Ally")->Find<Rectangle>()->AnchoredPosition().x; });
  EXPECT_LT(gate, -1000);
  EXPECT_EQ(Sight(0), "Field/Versus transition");
  room.StepSeconds(0.2f);
  EXPECT_EQ(Sight(0), "Field/");
  EXPECT_EQ(Sight(1), "Camp/Versus transition");
  room.StepSeconds(4);
  EXPECT_EQ(Sight(1), "Field/");
}

TEST_F(SessionTransitionTest, AGuestWhomTheHostLeadsOnBeforeTheyHaveArrivedEndsUpWhereTheHostWentLast) {
  room.On(1, [] { SceneManager::FindByName("On host in battle")->SetActive(false); });
  // Those in capitals by the versus view, which takes longer than a fade.
  const std::vector<const char*> orders[] = {
      {"Field", "WorldMapScene"},
      {"Field", "WorldMapScene", "Field"},
      {"Field", "WorldMapScene", "MainMenuScene"},
      {"WorldMapScene", "FIELD"},
      {"FIELD", "WorldMapScene"},
      {"WorldMapScene", "FIELD", "MainMenuScene"},
      {"FIELD", "MainMenuScene", "WorldMapScene"},
      {"MainMenuScene", "WorldMapScene", "FIELD"},
  };
  for (const int framesBetween : {0, 15, 40}) {
    for (const auto& order : orders) {
      std::string last;
      for (const std::string scene : order) {
        const bool isBattle = scene == "FIELD";
        last = isBattle ? "Field" : scene;
        room.On(1, [&] {
          isBattle ? Transitions().VersusTransitionByName(last) : Transitions().FadeTransitionByName(last);
        });
        room.Step(framesBetween);
      }
      room.StepSeconds(5);
      OpenVersus();
      room.StepSeconds(2);
      EXPECT_EQ(Sight(1), last + "/") << fmt::format("{} {}", fmt::join(order, " "), framesBetween);
    }
  }
}

TEST_F(SessionTransitionTest, AHostWhoAlreadyTravelsStaysOnTheRoad) {
  for (const char* scene : {"Field", "WorldMapScene"}) room.On(0, [&] { Transitions().FadeTransitionByName(scene); });
  room.StepSeconds(4);
  EXPECT_EQ(Sight(0), "Field/");
}

TEST_F(SessionTransitionTest, ClientsShowTheHostsBiomeOnBothSides) {
  for (int game : {0, 1})
    room.On(game, [&] { VariableGetter::GetCurrentBiomeID()->SetValue(game == 0 ? "Red Rocks" : "forest"); });
  GoToBattle(0);
  room.StepSeconds(0.5f);
  GoToBattle(1);
  room.On(1, [&] {
    EXPECT_EQ(room.Game(1).Get<AtlasUIPicker>("BG Ally").AssetName(), "Versus_Red Rocks_L");
    EXPECT_EQ(room.Game(1).Get<AtlasUIPicker>("BG Enemy").AssetName(), "Versus_Red Rocks_R");
  });
}

TEST_F(SessionTransitionTest, ALostSessionLeadsToTheMenuEvenFromTheWayIntoABattle) {
  GoToBattle(1);
  room.StepSeconds(2);
  room.On(0, [] { Matchmaker::Instance->CancelJoining(); });
  room.StepSeconds(1.5f);
  EXPECT_NE(Sight(1).find("Lost session cover"), std::string::npos);
  room.StepSeconds(3);
  EXPECT_EQ(Sight(1), "MainMenuScene/");
  EXPECT_EQ(room.Keeper(1).CurrentRoomStatus(), Matchmaker::RoomCreationStatus::None);
}

TEST_F(SessionTransitionTest, ASessionThatEndsAfterTheGameChangesNoScene) {
  room.Keeper(1).SetCurrentRoomStatus(Matchmaker::RoomCreationStatus::GameFinished);
  room.On(0, [] { Matchmaker::Instance->CancelJoining(); });
  room.StepSeconds(4);
  EXPECT_EQ(Sight(1), "Camp/");
}

TEST_F(SessionTransitionTest, PausingStopsNobodyInASession) {
  room.On(1, [&] {
    room.Game(1).Load(R"([ { "name": "Time", "components": { "GameTimeController": {}, "PauseController": {} } } ])");
    room.Game(1).Get<PauseController>("Time").ChangePauseStateRequest();
    EXPECT_EQ(Time::Scale(), 1);
  });
}

}  // namespace
}  // namespace gearlock
