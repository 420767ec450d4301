// Bytes a second for each of three guests, both ways, on the bad line.
// GEARLOCK_RANDOM_SEED=N plays the mission with the raid to its end, battles included, and prints the figures.
#include "game/data/registry/SaveGameExtension.h"
#include "game/data/save/SaveGameStringsVariable.h"
#include "game/worldmap/view/WorldMapController.h"
#include "tests/support/Detours.h"

namespace gearlock {
namespace {

constexpr int kGuests = 3, kSeconds = 5;

bool IsAtAFork() { return WorldMapController::Instance && WorldMapController::Instance->IsWaitingForDirection(); }

TEST(Traffic, StaysUnderItsBarOnTheRoadAndIsNextToNothingAtAFork) {
  const int seed = NumberFromEnvironment("GEARLOCK_RANDOM_SEED", 0);
  Detours run({.road = {.players = 1 + kGuests,
                        .isOnline = true,
                        .seed = seed + 1,
                        .missions = 4,
                        .runs = 2,
                        .cutsBattlesShort = !seed},
               .preset = "After mission 2"});
  TestSession& session = run.Session();
  session.StepSeconds(0.2f);
  session.On(0, [] { SaveGameExtension::GetCompletedMission()->Unlock("MQ-ColdForge", true); });

  uint64_t counted = 0;
  const auto takeRate = [&] {
    return (session.network.bytesSent - std::exchange(counted, session.network.bytesSent)) / kSeconds / kGuests;
  };
  std::map<std::string, uint64_t> peaks;
  int frames = 0;
  const auto measure = [&] {
    if (++frames % (kSeconds * 60) != 0) return;
    uint64_t& peak = peaks[session.On(0, [&] { return run.IsFighting(0) ? RoomName() : Detours::ShownScene(); })];
    peak = std::max(peak, takeRate());
  };

  ASSERT_EQ(run.PlayUntil([&] { return measure(), session.On(0, IsAtAFork); }), "");
  session.StepSeconds(kSeconds);
  takeRate();
  session.StepSeconds(kSeconds);
  EXPECT_LT(peaks["at rest"] = takeRate(), 500u);
  frames = 0;

  if (seed) EXPECT_EQ(run.PlayUntil([&] { return measure(), false; }), "");
  for (const auto& [place, peak] : peaks) {
    EXPECT_LT(peak, 40'000u) << place;
    if (seed) fmt::print("{:6} at most, {}\n", peak, place);
  }
}

}  // namespace
}  // namespace gearlock
