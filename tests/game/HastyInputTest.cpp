// Presses that come while one screen gives way to the next.
#include <set>

#include "engine/ui/Label.h"
#include "game/core/observable/Variables.h"
#include "game/data/registry/PauseExtension.h"
#include "game/data/registry/zuEventMonitor.h"
#include "game/scenes/pause/UIPauseController.h"
#include "tests/game/session/MenuRoad.h"
#include "tests/support/Detours.h"

namespace gearlock {
namespace {

bool IsPaused() { return PauseExtension::GetPauseVariable()->Value(); }

TEST(HastyInput, BackFromTheTanksWhileTheMissionsAreStillLeavingBringsThemBackForGood) {
  TestGame game{WithContent()};
  SceneManager::Load("LoadingScene");
  game.Play(
      "await text Play on this device\nwait 40\npress Return\nawait text Take this mission\nwait 60\npress Return", 3);
  // Raised straight after the script's last Return, so that it falls into the change of screens.
  // The 2 s that follow let a text that shows for just a moment go away again.
  VariableGetter::GetEventTrigger("Main Menu/Trigger_MainMenu_TankSelection_Back")->Raise();
  game.StepSeconds(2);
  EXPECT_TRUE(Shows("Take this mission"));
}

// A run that is given up there would still go on into its battle.
TEST(HastyInput, BehindTheVersusGatesOnlyTheTipsAnswer) {
  Detours run({});
  TestGame& game = run.Session().Game(0);
  bool isMet = false;
  VariableGetter::GetEventTrigger("WorldMap Event/Trigger_World_Battle_Start")->RegisterOnRaise([&] { isMet = true; });
  ASSERT_EQ(run.PlayUntil([&] { return isMet; }), "");
  std::set<std::string> tips;
  for (int frame = 0; frame < 240; ++frame) {
    VirtualGamepad& pad = run.Road().Players(0)[0].Pad();
    // Start is down for 2 frames of 4, which makes 60 presses in 240 frames. The shoulder button
    // goes down at frames 0, 60, 120 and 180. Texts are gathered from frame 61 on, and the set
    // keeps equal ones once, so a tip that never changes would give 1.
    pad.SetButton("start", frame % 4 < 2);
    pad.SetButton("rightshoulder", frame % 60 < 2);
    game.Step();
    ASSERT_FALSE(IsPaused()) << frame;
    if (frame > 60) tips.insert(game.Get<Label>("Hints/Panel/Text").GetText());
  }
  EXPECT_GE(tips.size(), 3u) << "the map behind them takes no press";
}

TEST(HastyInput, APauseThatWasClickedOpenWhileADirectionWasHeldClosesByItsButton) {
  Detours run({});
  TestGame& game = run.Session().Game(0);
  ASSERT_EQ(run.PlayUntil([] { return *zuEventMonitor::IsWorldMapSelecting; }), "");
  // Called directly, as a click would do, so no pad button has opened this pause. The start press
  // below is the first one that the test itself makes.
  SceneManager::FindFirst<UIPauseController>()->ButtonPauseUI();
  game.Step(10);
  ASSERT_TRUE(IsPaused());
  run.Road().Players(0)[0].Pad().SetButton("start", true);
  game.Step(10);
  EXPECT_FALSE(IsPaused());
}

}  // namespace
}  // namespace gearlock
