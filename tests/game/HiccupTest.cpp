// The line of one device fails for a while, or it stands still, or somebody opens the pause, on the screens of a run
// one after another. Afterwards all go on together.
// GEARLOCK_RANDOM_SEED=N makes it long: four devices, and every screen of two missions with an item and the raid.
#include "game/core/events/TypedEvents.h"
#include "game/core/util/GlobalFunction.h"
#include "game/data/definitions/MoneyRegulator.h"
#include "game/session/Role.h"
#include "game/session/matchmaking/Matchmaker.h"
#include "tests/game/session/MenuRoad.h"
#include "tests/support/Detours.h"
#include "tests/support/Texts.h"

namespace gearlock {
namespace {

bool IsHome() { return SceneManager::ActiveName() == "MainMenuScene" && road::ShowsTitle(); }
// Being connected is not enough: while the runner is still open, the run does not count as begun.
bool HasSetOff() { return Role::IsConnected() && !Matchmaker::Instance->Runner()->IsOpen(); }
bool HasPauseOpen() { return Shows("Go on") || Shows("Leave the crew?"); }
bool IsRunOver() { return Matchmaker::Instance->IsGameFinished(); }
std::string Whereabouts() {
  return fmt::format("in {} with {} coins", Detours::ShownScene(), MoneyRegulator().Current());
}

struct Hiccup : testing::Test {
  // Answers with a problem, or with nothing if all went well. A cut line or a stopped device is
  // put right in the same call, even when the playing in between met a problem. "guest 2" here is
  // the one that ExpectAllToGoOn calls "device 3".
  static std::string Interrupt(Detours& detours, TestSession& session) {
    const int device = detours.Chance().Range(0, session.Count());
    const float seconds = detours.Chance().Range(0, 2) == 0 ? 5 : 30;
    // Plays on by the session's clock, so the others continue their run while one is cut off.
    const auto wait = [&] {
      const double end = session.network.Now() + seconds;
      return detours.PlayUntil([&] { return session.network.Now() >= end; });
    };
    const std::string who = device == 0 ? "the host" : fmt::format("guest {}", device);
    std::string problem;
    switch (detours.Chance().Range(0, 3)) {
      case 0:
        detours.Note(fmt::format("{}: the line of {} fails for {} s", detours.Screen(), who, seconds));
        session.SetLine(device, false);
        problem = wait();
        session.SetLine(device, true);
        return problem;
      case 1:
        detours.Note(fmt::format("{}: {} stands still for {} s", detours.Screen(), who, seconds));
        session.Kill(device);
        problem = wait();
        session.Revive(device);
        return problem;
      default:
        detours.Note(fmt::format("{}: {} pauses for {} s", detours.Screen(), who, seconds));
        Press(detours, device, "start");
        // Time passes here without PlayUntil, whose playing could press the pause away too early.
        session.StepSeconds(seconds);
        // The pause may be gone by now, and then b would go to the screen beneath it. So it is
        // pressed just while the pause still shows.
        if (session.On(device, HasPauseOpen)) Press(detours, device, "b");
        return session.On(device, HasPauseOpen) ? "the pause stays: " + session.On(device, ShownTexts) : "";
    }
  }

  static void Press(Detours& detours, int device, const char* button) {
    VirtualGamepad& pad = detours.Road().Players(device)[0].Pad();
    // The playing may have stopped with this button down, which would mix with the press. Then 3
    // frames down and 30 up give the screen time to answer before the caller looks.
    pad.SetButton("a", false);
    for (const bool isDown : {true, false}) {
      pad.SetButton(button, isDown);
      detours.Session().Step(isDown ? 3 : 30);
    }
  }

  /// Through two more scenes, or home.
  static std::string ExpectAllToGoOn(Detours& detours, TestSession& session) {
    // Each device gets a goal from its own count, since the counts can differ: one that has seen 7
    // scene changes must reach 9. Being home counts as well, because a run near its end may not
    // have two scenes left.
    std::vector<int> goals;
    for (int device = 0; device < session.Count(); ++device) goals.push_back(detours.SceneChanges(device) + 2);
    const auto hasGoneOn = [&](int device) {
      return detours.SceneChanges(device) >= goals[device] || session.On(device, IsHome);
    };
    const std::string problem = detours.PlayUntil([&] {
      for (int device = 0; device < session.Count(); ++device)
        if (!hasGoneOn(device)) return false;
      return true;
    });
    if (!problem.empty()) return problem;
    // The goals can be met while one device is still a little behind, so all get 3 s before places
    // and coins are compared.
    session.StepSeconds(3);
    for (int device = 0; device < session.Count(); ++device) {
      if (session.On(device, IsRunOver)) continue;
      const std::string place = session.On(device, Whereabouts), hosts = session.On(0, Whereabouts);
      if (place != hosts) return fmt::format("device {} is {}, the host {}", device + 1, place, hosts);
    }
    return "";
  }

  const int seed = NumberFromEnvironment("GEARLOCK_RANDOM_SEED", 0);
  int battles = 0;
};

TEST_F(Hiccup, CostsNobodyTheirPlace) {
  const auto loseOnce = [this] {
    // The counter belongs to the fixture and moves on the host's starts alone, so a battle that
    // starts on three devices counts once. The second battle is lost 2 s after its start, and no
    // later one, because the counter passes 2 a single time.
    GameEventRelayer::OnRelay() += [this](const std::string& channel) {
      if (channel == "Trigger_Gameplay_Start" && Role::IsHost() && ++battles == 2)
        GlobalFunction::StartCoroutineWaitASecond(
            [] { LoadData<GameEventInt>("Variable/Tank Battle/AllyTankDamageAny")->Raise(9999); }, 2);
    };
  };
  Detours::Settings settings{.road = {.players = 3,
                                      .isOnline = true,
                                      .seed = seed + 1,
                                      .missions = 1,
                                      .cutsBattlesShort = true,
                                      .mayLag = true,
                                      .prepare = loseOnce},
                             .stride = 6};
  if (seed) {
    settings.road.players = settings.road.missions = 4;
    settings.preset = "After mission 2";
    settings.stride = NumberFromEnvironment("STRIDE", 1);
  }
  Detours detours(settings);
  detours.Take([&](Detours& detours) -> std::string {
    TestSession& session = detours.Session();
    // Up to 29 frames more, so that the interruption does not meet each screen at the same moment.
    session.Step(detours.Chance().Range(0, 30));
    for (int device = 0; device < session.Count(); ++device)
      if (!session.On(device, HasSetOff)) return "";
    const std::string problem = Interrupt(detours, session);
    return problem.empty() ? ExpectAllToGoOn(detours, session) : problem;
  });
  // Screens from before all have set off return early without an interruption. This keeps the test
  // from passing when hardly anything was interrupted.
  EXPECT_GT(detours.Notes().size(), 2u);
  if (seed) fmt::print("{}\n", fmt::join(detours.Notes(), "\n"));
}

}  // namespace
}  // namespace gearlock
