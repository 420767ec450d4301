// Two of four gamepads are pulled out and put back, on the screens of a run one after another.
// GEARLOCK_RANDOM_SEED=N takes every screen.
#include <fmt/ranges.h>

#include "engine/data/Text.h"
#include "game/core/observable/Variables.h"
#include "game/data/registry/PauseExtension.h"
#include "game/presentation/text/GameTextManager.h"
#include "tests/game/session/MenuRoad.h"
#include "tests/support/Desk.h"
#include "tests/support/Detours.h"

namespace gearlock {
namespace {

bool IsAskedFor(int seat) { return Shows(FormatPattern(GameTextManager::GetText("playerdisconnected-who"), seat + 1)); }

/// The seat that feels this gamepad's stick; -1 when none or several do.
int HolderOf(VirtualGamepad& pad, TestSession& session) {
  pad.SetAxis("leftx", 1);
  session.Step(2);
  List<int> seats;
  for (int seat = 0; seat < 4; ++seat)
    if (Input::Current().GetPlayer(seat)->GetAxis("UIHorizontal") > 0) seats.Add(seat);
  pad.SetAxis("leftx", 0);
  session.Step(2);
  return seats.Count() == 1 ? seats.First() : -1;
}

std::string PullTwo(Detours& detours) {
  TestSession& session = detours.Session();
  if (road::Crew().size() < 4 || SceneManager::ActiveName() == "MainMenuScene") return {};
  Desk desk(detours.Road(), 0);
  const int first = detours.Chance().Range(0, 4), second = (first + detours.Chance().Range(1, 4)) % 4;
  for (const int seat : {first, second}) {
    desk.Pad(seat).reset();
    session.Step(detours.Chance().Range(1, 20));
  }
  // The one that comes back last answers first.
  desk.Pad(second).emplace();
  desk.Pad(first).emplace();
  session.Step(45);                        // nobody answers the notice before they have seen it
  if (road::Crew().size() < 4) return {};  // the run has ended meanwhile
  for (const int seat : {first, second}) {
    if (!IsAskedFor(seat)) return fmt::format("player {} is not asked for", seat + 1);
    for (const bool isDown : {true, false}) {
      desk.Pad(seat)->SetButton("a", isDown);
      session.Step(4);
    }
  }
  if (PauseExtension::GetIsControllerDisconnectedVariable()->Value()) return "the game still waits";
  for (int seat = 0; seat < 4 && road::Crew().size() == 4; ++seat)
    if (HolderOf(*desk.Pad(seat), session) != seat) return fmt::format("player {} has lost their gamepad", seat + 1);
  detours.Note(detours.Screen());
  return detours.Road().FirstError();
}

TEST(LostGamepads, ReturnToThePlayersWhomThePromptNamesOnEveryScreenOfARun) {
  const int seed = NumberFromEnvironment("GEARLOCK_RANDOM_SEED", 0);
  Detours detours(
      {.road = {.players = 4, .seed = seed + 1, .missions = 1, .cutsBattlesShort = true}, .stride = seed ? 1 : 2});
  detours.Take(PullTwo);
  if (detours.TakenCount() != 1) EXPECT_GT(detours.Notes().size(), 4u);
  if (seed) fmt::print("{}\n", fmt::join(detours.Notes(), "\n"));
}

}  // namespace
}  // namespace gearlock
