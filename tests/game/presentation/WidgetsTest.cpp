/*
 * Tests interface parts: value binders, the percentage slider, page dots and the confirmation
 * window. Some tests call a widget directly, others play scripted touches and key presses through
 * the event system, so that focus and selection are covered too. The confirmation tests share a
 * fixture that asks a question and collects the answers in a string, where a missing or doubled
 * answer shows at once.
 */
#include <gtest/gtest.h>

#include "engine/input/VirtualGamepad.h"
#include "engine/render/RenderSystem.h"
#include "engine/ui/Button.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/Rectangle.h"
#include "game/core/observable/Variables.h"
#include "game/data/registry/PauseExtension.h"
#include "game/presentation/screens/UIConfirmationController.h"
#include "game/presentation/widgets/ObserverManager.h"
#include "game/presentation/widgets/UIColorChange.h"
#include "game/presentation/widgets/UIIndentation.h"
#include "game/presentation/widgets/UIPercentageSlider.h"
#include "tests/support/Seat.h"
#include "tests/support/TestGame.h"

namespace gearlock {
namespace {

// Binding does not report the starting 0, and three frames at 1 report it once for each binder.
// Once A is destroyed, the 2 reaches B alone, which gives "A1B1B2".
TEST(ObserverManager, DropsABinderWithItsOwnerAndServesTheOthers) {
  TestGame game;
  game.Load(R"([ { "name": "Watch", "components": { "ObserverManager": {} } }, { "name": "A" }, { "name": "B" } ])");
  int watched = 0;
  std::string heard;
  for (const std::string name : {"A", "B"}) {
    ObservableObject<int> source;
    source.getter = [&] { return watched; };
    source.owner = &game.Get<SceneObject>(name);
    // The name is captured by copy because the loop variable is gone when the callback runs; the
    // string outlives the binders' use and is taken by reference.
    ObserverManager::instance->Bind(source, [&heard, name](int value) { heard += name + std::to_string(value); });
  }
  watched = 1;
  game.Step(3);
  Destroy(&game.Get<SceneObject>("A"));
  game.Step();
  watched = 2;
  game.Step();
  EXPECT_EQ(heard, "A1B1B2");
}

TEST(UIPercentageSlider, RoundsHalvesToEvenAndStopsAtItsEnds) {
  TestGame game(WithContent());
  game.Load(R"([ { "template": "Theme/Screen", "children": [ { "template": "UI/Settings/Volume" } ] } ])");
  auto& slider = *SceneManager::FindFirst<UIPercentageSlider>();
  int changes = 0;
  slider.OnValueChanged = [&] { ++changes; };
  // 0.125 and 0.375 are exact in binary, so 12.5 and 37.5 are true halves: they go to the even
  // neighbours 12 and 38.
  for (const auto& [value, text] : {std::pair(0.125f, "12%"), {0.375f, "38%"}, {0.95f, "95%"}}) {
    slider.UpdateVisual(value);
    EXPECT_EQ(game.Get<Label>("Value").GetText(), text);
  }
  // UpdateVisual only shows a value and must not raise the change callback. The 4 expected at the
  // end are the one swipe up and the three down.
  EXPECT_EQ(changes, 0);
  slider.OnSwipeTouchAction(80);
  EXPECT_EQ(slider.Value(), 1);
  slider.UpdateVisual(0.3f);
  for (int step = 0; step < 3; ++step) slider.OnSwipeTouchAction(-80);
  EXPECT_EQ(slider.Value(), 0);
  EXPECT_EQ(game.Get<Rectangle>("Fill").Width(), 0);
  EXPECT_EQ(changes, 4);
}

// The drag is tried at two resolutions, because the finger's pixels have to be mapped to a bar
// whose size on the screen changes with them.
TEST(UIPercentageSlider, FollowsTheFingerAlongTheBarAndBack) {
  TestGame game(WithContent());
  game.Load(
      R"([ { "template": "Theme/Events" }, { "template": "Theme/Screen", "children": [ { "template": "UI/Settings/Volume" } ] } ])");
  auto& slider = *SceneManager::FindFirst<UIPercentageSlider>();
  const Rectangle& track = game.Get<Rectangle>("Track");
  for (const Vector2Int size : {Vector2Int(1280, 720), {2560, 1440}}) {
    RenderSystem::Current().SetResolution(size.x, size.y, false);
    slider.UpdateVisual(0);
    game.Step(2);
    const Vector2 start = track.LocalToScreen(track.LocalRect().Min()),
                  end = track.LocalToScreen(track.LocalRect().Max());
    const auto drag = [&](const char* step, float share) {
      // The track's corners are measured from the bottom of the screen and the script counts from
      // the top, so y is turned over. The 5 pixels put the finger just inside the bar's lower
      // edge.
      game.Play(fmt::format("{} {:.0f} {:.0f}", step, Lerp(start.x, end.x, share), size.y - start.y - 5), 3);
      return slider.Value();
    };
    drag("touch", 0);
    for (const float share : {0.5f, 1.0f, 0.5f, 0.0f}) EXPECT_NEAR(drag("drag", share), share, 0.11f) << size.x;
    // Lifting ends the touch, so the next resolution begins with a fresh one.
    drag("lift", 0);
  }
}

// The second Init replaces the four dots with three. Page 2 is then marked, and 3 and -1 lie
// outside the row and leave it marked: full size for the last dot, half size for the others.
TEST(UIIndentation, MarksOnePageAndIgnoresThoseItLacks) {
  TestGame game(WithContent());
  game.Load(R"([ { "template": "Theme/Screen", "children": [ { "template": "Theme/PageDots" } ] } ])");
  auto& row = game.Get<UIIndentation>("Page dots");
  row.Init(4, 3);
  row.Init(3, 0);
  for (const int page : {2, 3, -1}) row.MoveTo(page);
  game.StepSeconds(0.3f);
  List<float> sizes;
  for (const Ref<Image>& dot : row.GetObject().FindAllBelow<Image>()) sizes.Add(dot->GetObject().LocalScale().x);
  EXPECT_EQ(sizes, (List<float>{0.5f, 0.5f, 1}));
}

class ConfirmationTest : public testing::Test {
 protected:
  ConfirmationTest() {
    game.Load(R"([ { "template": "Theme/Events" }, { "template": "UI/Global/Confirmation" },
      { "template": "Theme/Screen", "components": { "ScreenFocus": { "_preferred": ["Button"] } },
        "children": [ { "template": "Theme/Button" } ] } ])");
    game.Step(2);
  }
  // Asks with "No" as choice 0 and "Yes" as choice 1. A cancelIndex of -1 names no choice for
  // Escape. The default 0.3 seconds let the window finish popping in, while 0 leaves it in the
  // middle.
  void Ask(int cancelIndex, Callback<void()> yes = {}, float seconds = 0.3f) {
    if (!yes) yes = [this] { answers += "yes "; };
    ButtonChoiceVariable::Get()->ShowConfirmation("Sure?", {{[this] { answers += "no "; }, "No"}, {yes, "Yes"}},
                                                  cancelIndex);
    game.StepSeconds(seconds);
  }

  TestGame game{WithContent()};
  std::string answers;
};

// Right moves from "No" to "Yes" and the first Return answers. The second Return and Escape come
// after that and must add nothing. With two choices the third button stays hidden, and the
// selection goes back to the button that had it before.
TEST_F(ConfirmationTest, TakesOneAnswerAndHandsTheSelectionBack) {
  Ask(0);
  EXPECT_FALSE(game.Get<SceneObject>("Third").IsActiveSelf());
  game.Play("press Right\npress Return\npress Return\npress Escape", 20);
  EXPECT_EQ(answers, "yes ");
  EXPECT_FALSE(game.Get<SceneObject>("Panel").IsActiveInHierarchy());
  EXPECT_EQ(EventSystem::Current()->Selected()->Name(), "Button");
}

// The first Return arrives three frames into the pop-in and is dropped, not saved up. After 20
// more frames the same key answers "no", the choice selected at the start.
TEST_F(ConfirmationTest, WhilePoppingInItTakesNoAnswer) {
  Ask(0, {}, 0);
  game.Play("wait 3\npress Return", 20);
  EXPECT_EQ(answers, "");
  game.Play("press Return", 20);
  EXPECT_EQ(answers, "no ");
}

// Escape does nothing when no choice is named for it, nor while the game is paused, when Return is
// ignored as well. After the pause, Escape gives choice 0.
TEST_F(ConfirmationTest, CancelNeedsItsAnswerAndARunningGame) {
  Ask(-1);
  game.Play("press Escape", 2);
  Ask(0);
  PauseExtension::GetPauseVariable()->SetValue(true);
  game.Play("press Escape\npress Return", 2);
  EXPECT_EQ(answers, "");
  PauseExtension::GetPauseVariable()->SetValue(false);
  game.Play("press Escape", 2);
  EXPECT_EQ(answers, "no ");
}

// The answer opens a new question while the first is still being closed, and that closing must not
// take the new one with it. The single "OK" has no callback and uses the first button.
TEST_F(ConfirmationTest, AnAnswerMayAskAgain) {
  Ask(0, [] { ButtonChoiceVariable::Get()->ShowConfirmation("Really?", {{nullptr, "OK"}}, 0); });
  game.Play("press Right\npress Return", 30);
  EXPECT_TRUE(UIConfirmationController::IsOpen());
  EXPECT_TRUE(game.Get<SceneObject>("First").IsActiveInHierarchy());
  EXPECT_EQ(game.Get<Label>("Description").GetText(), "Really?");
}

}  // namespace
}  // namespace gearlock
