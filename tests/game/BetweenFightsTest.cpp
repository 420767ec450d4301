// The way from one fight to the next, for somebody who only wants to fight.
#include "game/data/registry/CutsceneExtension.h"
#include "game/mainmenu/merchant/UIMerchantMainView.h"
#include "game/worldmap/view/WorldMapController.h"
#include "tests/support/Playthrough.h"

namespace gearlock {
namespace {

/// A stretch of the way, from one channel to another.
struct Stretch {
  const char *name, *from, *to;
  float mostSeconds;
  float begun = -1;
  List<float> lasted = {};
};

/// Presses twice a second whatever can be pressed. Buys nothing, and takes the first road.
class HurriedPlayer {
 public:
  explicit HurriedPlayer(VirtualGamepad& pad) : _pad(pad) {}

  void Play() {
    if (++_frame == _released) _pad.SetButton(_button, false);
    if (_frame < _released + 26) return;
    _released = _frame + 4;
    const Ref<WorldMapController> road = WorldMapController::Instance;
    const bool isAtFork = road && road->IsActiveAndEnabled() && road->IsWaitingForDirection();
    const bool isAtStall =
        SceneManager::FindAll<UIMerchantMainView>().Any([](const auto& stall) { return stall->TakesInput(); });
    _button = isAtStall ? "b" : "a";
    // Every other press is for the view of the road ahead, which opens by itself at times.
    if (isAtFork && !CutsceneExtension::HasControls() && ++_turns % 2 == 0) {
      _button = _ways[_turns / 2 % 3];
      _released = _frame + 40;  // a road is chosen by holding its direction
    }
    _pad.SetButton(_button, true);
  }

 private:
  static constexpr const char* _ways[] = {"dpup", "dpright", "dpdown"};
  VirtualGamepad& _pad;
  const char* _button = "a";
  int _frame = 0, _released = 0, _turns = 0;
};

TEST(BetweenFights, NobodyWaitsLongForTheNext) {
  std::vector<Stretch> stretches{
      {"the end of a battle and what it brings", "Trigger_Gameplay_GameOver_Start", "Trigger_World_ViewEnabled", 9},
      {"a stall where nothing is bought", "Trigger_WorldEvent_NPC_Start", "Trigger_World_Event_Finished", 6},
      {"the way into a battle", "Trigger_World_Battle_Start", "Trigger_Gameplay_Start", 4}};
  float now = 0;
  bool isHurried = false;
  const auto time = [&](const std::string& channel) {
    for (Stretch& stretch : stretches) {
      const float begun = channel == stretch.to ? std::exchange(stretch.begun, -1) : -1;
      if (isHurried && begun >= 0) stretch.lasted.Add(now - begun);
      if (channel == stretch.from) stretch.begun = now;
    }
  };
  Playthrough run({.cutsBattlesShort = true,
                   .prepare = [&] { GameEventRelayer::OnRelay() += time; },
                   .goesOn = [&](Playthrough&) { return stretches[0].begun < 0; }});
  for (int fights = 1; fights < 4; ++fights) {
    ASSERT_EQ(run.Play(), "");
    isHurried = true;
    run.Players(0)[0].LetGo();
    HurriedPlayer player(run.Players(0)[0].Pad());
    for (const float latest = now + 60; stretches[2].lasted.Count() < fights && now < latest; now += 1 / 60.0f) {
      run.Session().On(0, [&] { player.Play(); });
      run.Session().Step();
    }
    isHurried = false;
  }
  EXPECT_EQ(stretches[2].lasted.Count(), 3);
  for (const Stretch& stretch : stretches) {
    EXPECT_FALSE(stretch.lasted.IsEmpty()) << stretch.name;
    for (const float seconds : stretch.lasted) EXPECT_LT(seconds, stretch.mostSeconds) << stretch.name;
  }
}

}  // namespace
}  // namespace gearlock
