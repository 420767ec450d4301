#include "engine/input/Input.h"
#include "engine/render/Camera.h"
#include "engine/ui/Label.h"
#include "engine/ui/OnScreenControls.h"
#include "game/battle/flight/ProjectileDataView.h"
#include "game/character/CharacterMovement.h"
#include "game/character/CharacterView.h"
#include "game/character/touch/TapTouchInputDetect.h"
#include "game/core/events/TypedEvents.h"
#include "game/core/input/SwipeTouchInputDetect.h"
#include "game/data/definitions/TankData.h"
#include "game/data/definitions/TutorialData.h"
#include "game/data/registry/VariableGetter.h"
#include "game/gameplay/grab/GrabableComponent.h"
#include "game/gameplay/grid/ItemGridPositionManager.h"
#include "game/gameplay/items/ItemResourceInstanceData.h"
#include "game/story/tutorial/GameplayTutorialModel.h"
#include "game/story/tutorial/TutorialView.h"
#include "tests/support/Cells.h"
#include "tests/support/Operate.h"
#include "tests/support/ScriptedCrew.h"
#include "tests/support/Texts.h"

namespace gearlock {
namespace {

struct Touch : testing::Test {
  Touch() { RenderSystem::Current().SetResolution(2400, 1080, false); }
  bool Shows(const char* name) { return game.Get<SceneObject>(name).IsActiveInHierarchy(); }

  TestGame game{WithContent()};
};

TEST_F(Touch, ABattleIsWonWithTwoThumbs) {
  ScriptedCrew crew(game, 1);
  crew.Player(0).thumbs.emplace();
  SceneManager::Load("GameplayScene");
  game.Step();
  EXPECT_EQ(crew.Fight(), true);
}

TEST_F(Touch, AFingerOnTheFloorAimsWhileAThumbRestsOnTheStick) {
  ScriptedPlayer player(game);
  Thumbs& thumbs = player.thumbs.emplace();
  TankData::GetEnemyTank()->SetTank("Empty Enemy");
  SceneManager::Load("GameplayScene");
  game.StepSeconds(1.5f);
  EXPECT_FALSE(Shows("Thumb pad")) << "no touch screen so far";
  const Ref<CharacterView> hero = SceneManager::FindFirst<CharacterView>();
  for (int frame = 0; frame < 1800 && !Shows("Thumb pad/Let fly"); ++frame, game.Step()) player.Play();
  ASSERT_TRUE(Shows("Thumb pad/Let fly"));
  player.LetGo();

  const Ref<GrabableComponent> piece = hero->itemGrabber()->HeldItem();
  using Grid = ItemGridPositionManager;
  Vector2Int cell;
  for (const Vector2Int way : {Vector2Int(1, 0), {-1, 0}, {0, 1}, {0, -1}})
    if (Grid::GetAllEmptyTilePositions({}).Contains(CellOf(*hero) + way)) cell = CellOf(*hero) + way;
  Thumbs::Send("touch", Camera::Main()->WorldToScreenPoint(Grid::GetWorldPositionByGrid(cell)).XY(), 2);
  game.Step(10);
  thumbs.Push({0.7f, 0.7f});
  game.Step(10);
  EXPECT_FALSE(Shows("Thumb pad/Stick/Base"));
  thumbs.Press("Grab");
  game.Step(40);
  EXPECT_GT(hero->Movement().GetVelocity().Length(), 1) << "the thumb is still there";
  game.StepSeconds(1);
  ASSERT_TRUE(piece);
  EXPECT_EQ(CellOf(*piece), cell);
  EXPECT_TRUE(Shows("Thumb pad/Punch"));
}

TEST_F(Touch, TheThumbPadAlsoServesAFriendWhoseGamepadHasGone) {
  SceneManager::Load("GameplayScene");
  Thumbs::Send("touch", {900, 500}, 2);
  game.Step(2);
  Input::Current().GetPlayer(1)->AddController(Input::Current().Controllers(ControllerType::Custom).First());
  game.Step(2);
  EXPECT_TRUE(Shows("Thumb pad"));
}

TEST_F(Touch, NoControlLiesOverTheFloor) {
  ScriptedPlayer player(game);
  SceneManager::Load("GameplayScene");
  game.StepSeconds(1);
  Thumbs::Send("touch", {900, 500}, 2);
  for (const Vector2Int size : {Vector2Int(1280, 720), {2400, 1080}, {1024, 768}, {1280, 800}}) {
    RenderSystem::Current().SetResolution(size.x, size.y, false);
    game.Step(5);
    ASSERT_TRUE(Shows("Thumb pad"));
    const Vector2 low = Camera::Main()->WorldToScreenPoint({0, 0, 0}).XY();
    const Vector2 high = Camera::Main()->WorldToScreenPoint({36, 0, 21}).XY();
    EXPECT_GT(high.x - low.x, 0.6f * size.x) << size.x;
    for (const auto& control : game.Get<SceneObject>("Thumb pad").FindAllBelow<OnScreenControl>(true)) {
      const Ref<Rectangle> area = control->Find<Rectangle>();
      const Vector2 from = area->LocalToScreen(area->LocalRect().Min()),
                    to = area->LocalToScreen(area->LocalRect().Max());
      EXPECT_TRUE(to.x <= low.x + 1 || from.x >= high.x - 1 || to.y <= low.y + 1)
          << control->Name() << " at " << size.x << "x" << size.y;
    }
  }
}

TEST_F(Touch, TheInfoButtonShowsTheShotsNumbersWhileItIsHeld) {
  ScriptedPlayer player(game);
  Thumbs thumbs;
  SceneManager::Load("GameplayScene");
  game.StepSeconds(4);
  VariableGetter::GetEventAllyShoot()->Raise(
      Make<ItemResourceInstanceData>(LoadData<ItemResourceData>("Projectiles/Trash")));
  const auto isShown = [] { return static_cast<bool>(SceneManager::FindFirst<ProjectileDataView>()); };
  thumbs.Push({});
  game.Step(5);
  EXPECT_FALSE(isShown());
  thumbs.Press("Info");
  game.Step(20);
  EXPECT_TRUE(isShown());
  thumbs.Lift();
  game.Step(5);
  EXPECT_FALSE(isShown());
}

TEST_F(Touch, WhatTellsOfButtonsHidesFromAFinger) {
  game.Load(R"([ { "template": "Theme/Screen", "children": [
    { "template": "MainMenu/Hint" }, { "template": "Tutorial/ButtonDisc", "name": "Prompt" } ] } ])");
  for (const bool hasKeys : {false, true, false}) {
    game.Play(hasKeys ? "press K" : "touch 10 10\nwait 2\nlift", 3);
    for (const char* text : {"Hint", "Prompt/Key"}) EXPECT_EQ(game.Get<Label>(text).IsEnabled(), hasKeys) << text;
  }
}

TEST_F(Touch, ALessonFindsOtherWordsForAFingerAsSoonAsItTapsAndWhileItRests) {
  AssetStore::Current().AddData("", R"({ "Lesson": { "class": "TutorialData", "_datas": [
    { "_sectionTutorials": [{ "Text": "tutorial-recycle" }] } ] } })");
  game.Load(R"([{ "template": "Tutorial/Pages" }])");
  const auto lesson = Make<GameplayTutorialModel>(AssetStore::Load<TutorialData>("Lesson"));
  game.Get<GameplayTutorialView>("Tutorial pages").Init(lesson);
  lesson->StartTutorial(0);
  for (const auto& [step, isForTouch] : {std::pair("press K", false), {"touch 10 10", true}, {"hold L", true}}) {
    game.Play(step, 1);
    EXPECT_EQ(engine::Shows("tap the green recycler"), isForTouch) << step;
  }
}

TEST_F(Touch, ATapAndASwipeReportOnceWhileTheyListen) {
  game.Load(R"([ { "name": "Glass", "components": { "TapTouchInputDetect": { "_detectInput": true },
    "SwipeTouchInputDetect": { "_detectInput": true, "direction": "Horizontal", "minSwipeDistance": 50 } } } ])");
  auto& tap = game.Get<TapTouchInputDetect>("Glass");
  auto& swipe = game.Get<SwipeTouchInputDetect>("Glass");
  std::string reports;
  tap.RegisterSwipeAction([&] { reports += "tap "; });
  swipe.RegisterSwipeAction([&](float distance) { reports += fmt::format("{} ", distance); });
  const auto stroke = [&] {
    game.Play("touch 500 500\nwait 2\ndrag 480 300\nwait 2\ndrag 400 300\nwait 2\ndrag 200 300\nwait 2\nlift 200 300",
              3);
    return std::exchange(reports, {});
  };
  EXPECT_EQ(stroke(), "tap -100 ");
  tap.SetDetectInput(false);
  swipe.SetDetectInput(false);
  game.Step(3);
  EXPECT_EQ(stroke(), "");
}

TEST_F(Touch, TheSettingsButtonSwapsObjectsUnlessPausingIsBlocked) {
  AssetStore::Current().AddData("Test", R"({ "Open": "GameEvent" })");
  game.Load(R"([ { "name": "Button", "components": { "VirtualSettingsButton": { "openSettingsEvent": "Test/Open" },
      "MobileGameObjectEnablerDisabler": { "_enabledObjects": ["On"], "_disabledObjects": ["Off"], "checkOnEnable": false,
        "checkOnGameEvents": true, "targetEvent": ["Test/Open"] } },
      "children": [ { "name": "On", "active": false }, { "name": "Off" } ] },
    { "name": "Blocker", "components": { "UIPauseBlocker": {} } } ])");
  for (const bool isBlocked : {true, false}) {
    game.Get<SceneObject>("Blocker").SetActive(isBlocked);
    game.Step(3);
    Operate("Button", "OnSettingsClicked");
    EXPECT_EQ(Shows("On"), !isBlocked);
    EXPECT_EQ(Shows("Off"), isBlocked);
  }
}

TEST_F(Touch, TheHighestAndNewestRequestChoosesTheLayout) {
  game.Load(R"([
    { "name": "Pad", "components": { "MobileGameGamepadController": { "_managedObjects": ["A", "B", "C"], "_defaultMode": "None", "_modes": [
        { "_name": "None" }, { "_name": "A", "_enabledObjects": ["A"] }, { "_name": "B", "_enabledObjects": ["B"] }, { "_name": "C", "_enabledObjects": ["C"] } ] } },
      "children": [ { "name": "A" }, { "name": "B" }, { "name": "C" } ] },
    { "name": "b", "active": false, "components": { "MobileGameGamepadModeRequester": { "_modeRequested": "B", "_priority": 5 } } },
    { "name": "c", "active": false, "components": { "MobileGameGamepadModeRequester": { "_modeRequested": "C", "_priority": 5 } } },
    { "name": "a", "active": false, "components": { "MobileGameGamepadModeRequester": { "_modeRequested": "A", "_priority": 1 } } },
    { "name": "x", "active": false, "components": { "MobileGameGamepadModeRequester": { "_modeRequested": "X", "_priority": 9 } } } ])");
  game.Step();
  const std::tuple<const char*, bool, const char*> steps[] = {{"b", true, "B"},  {"a", true, "B"},  {"c", true, "C"},
                                                              {"x", true, "C"},  {"x", false, "C"}, {"c", false, "B"},
                                                              {"b", false, "A"}, {"a", false, ""}};
  for (const auto& [requester, asks, expected] : steps) {
    game.Get<SceneObject>(requester).SetActive(asks);
    std::string shown;
    for (const char* control : {"A", "B", "C"}) shown += Shows(control) ? control : "";
    EXPECT_EQ(shown, expected) << requester << asks;
  }
}

}  // namespace
}  // namespace gearlock
