// One device of a crew closes its game, on the screens of a run one after another; or it is only away for a moment.
// GEARLOCK_RANDOM_SEED=N makes it long: four devices, and every screen of two missions with an item and the raid.
// With an odd N the guest falls silent instead.
#include <fmt/ranges.h>

#include "game/battle/status/BattleStateVariable.h"
#include "game/core/events/TypedEvents.h"
#include "game/core/util/GlobalFunction.h"
#include "game/data/definitions/MissionSingle.h"
#include "game/data/definitions/MoneyRegulator.h"
#include "game/session/Role.h"
#include "game/session/matchmaking/Matchmaker.h"
#include "game/worldmap/model/WorldMapExtension.h"
#include "game/worldmap/view/WorldMapController.h"
#include "tests/game/session/MenuRoad.h"
#include "tests/support/Detours.h"
#include "tests/support/Texts.h"

namespace gearlock {
namespace {

/// Those in the lobby have its own tests.
bool HasSetOff() { return Role::IsConnected() && !Matchmaker::Instance->Runner()->IsOpen(); }
// Both conditions are needed: a device that has the menu scene active but does not show the title
// yet, or no longer, does not count as home.
bool IsHome() { return SceneManager::ActiveName() == "MainMenuScene" && road::ShowsTitle(); }
bool IsRunOver() { return Matchmaker::Instance->IsGameFinished(); }
bool HasPauseOpen() { return Shows("Give up the run") || Shows("Leave the crew?"); }
// The text serves for comparison as well as for messages: two devices in the same scene with
// different sums of coins count as being apart.
std::string Whereabouts() {
  return fmt::format("in {} with {} coins", Detours::ShownScene(), MoneyRegulator().Current());
}

// GoogleTest builds a new fixture for each test, so the count of battles starts from zero every
// time. A detour answers with an empty string when all went well, otherwise with a description of
// the trouble.
struct Leaving : testing::Test {
  using Detour = std::function<std::string(Detours&, TestSession&)>;

  /// The second battle is lost, so that the screens of a defeat are on the road too.
  void TryOnEachScreen(const Detour& detour, bool mayLag = false) {
    // Only a battle start that is heard as host counts, so the same battle heard on a guest does
    // not count twice. The comparison with 2 holds once, so later battles are not lost. The blow
    // falls two seconds after the start, when the battle is under way.
    const auto loseOnce = [this] {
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
                                        .mayLag = mayLag,
                                        .prepare = loseOnce},
                               .stride = mayLag ? 10 : 6};
    // The chained assignment makes both the number of players and the number of missions 4. Stride
    // 1 replaces the 6 or 10 from above, so a long run with mayLag is no sparser than one without.
    if (seed) {
      settings.road.players = settings.road.missions = 4;
      settings.preset = "After mission 2";
      settings.stride = 1;
    }
    Detours detours(settings);
    // Up to 29 frames pass first, so that the detours do not all begin at the same moment of a
    // screen. If even one device has not set off after that, the empty string ends the attempt
    // without counting it as trouble.
    detours.Take([&](Detours& detours) {
      TestSession& session = detours.Session();
      session.Step(detours.Chance().Range(0, 30));
      for (int device = 0; device < session.Count(); ++device)
        if (!session.On(device, HasSetOff)) return std::string();
      return detour(detours, session);
    });
    // A detour that turned back at HasSetOff has succeeded without testing a thing. Each one that
    // goes through writes a note, so more than two notes prove that some did. A single detour
    // could hardly write that many, hence the exception.
    if (detours.TakenCount() != 1) EXPECT_GT(detours.Notes().size(), 2u);
    if (seed) fmt::print("{}\n", fmt::join(detours.Notes(), "\n"));
  }

  // The event has to come before Kill, as it is the word of farewell that tells this from a device
  // that merely falls silent. A test that wants the silence calls Kill alone.
  static void Close(TestSession& session, int device) {
    session.On(device, [] { LoadData<GameEvent>("EventTrigger/Trigger_GameClosed")->Raise(); });
    session.Kill(device);
  }

  /// Host and first guest come through two more scenes together, or home.
  static std::string ExpectOthersToGoOn(Detours& detours, TestSession& session, double longestStandstill) {
    // The count starts from where the first guest is now: with 5 changes of scene so far, the goal
    // is 7. The device that left is not looked at.
    const int goal = detours.SceneChanges(1) + 2;
    std::string shown;
    double lastNews = session.network.Now(), standstill = 0;
    const std::string problem = detours.PlayUntil([&] {
      // The exchange stores the new texts and compares the old ones with them, so each change on
      // the host's screen restarts the clock. The longest gap is kept: news at 10 s and then at 14
      // s makes a standstill of just under 4 s, even if all goes quickly afterwards.
      if (const std::string texts = session.On(0, ShownTexts); std::exchange(shown, texts) != texts)
        lastNews = session.network.Now();
      standstill = std::max(standstill, session.network.Now() - lastNews);
      return detours.SceneChanges(1) >= goal || session.On(1, IsHome);
    });
    detours.Note(fmt::format("{:4.1f} s of standstill at most, from {}", standstill, detours.Screen()));
    if (!problem.empty()) return problem;
    // A first guest who was thrown out also ends up at home, which ends the loop above like a
    // success. The message on their screen tells the two apart.
    if (session.On(1, [] { return Shows("to the host was lost"); })) return "the other guest was dropped";
    return standstill < longestStandstill ? "" : fmt::format("the others waited for {:.0f} s", standstill);
  }

  // Whatever hold on "a" is left from the road's own play ends first, so that it does not go along
  // with this button. The button is down for 3 frames and up for 30, which leaves the game time to
  // answer before the next press.
  static void Press(Detours& detours, int device, const char* button) {
    VirtualGamepad& pad = detours.Road().Players(device)[0].Pad();
    pad.SetButton("a", false);
    for (const bool isDown : {true, false}) {
      pad.SetButton(button, isDown);
      detours.Session().Step(isDown ? 3 : 30);
    }
  }

  /// A line that fails, a game that stands still, or an open pause, while the others play on.
  static std::string Interrupt(Detours& detours, TestSession& session) {
    // The upper end of a range is not included, so the host can be drawn as well as a guest, and
    // kind runs from 0 to 2. The order of the texts below must match the three conditions on kind
    // that follow them.
    const int device = detours.Chance().Range(0, session.Count()), kind = detours.Chance().Range(0, 3);
    const int seconds = detours.Chance().Range(0, 2) == 0 ? 5 : 30;
    const std::string what = List<const char*>{"no line", "a game that stands still", "the pause open"}[kind];
    detours.Note(fmt::format("device {} has {} for {} s, from {}", device + 1, what, seconds, detours.Screen()));
    if (kind == 0) session.SetLine(device, false);
    if (kind == 1) session.Kill(device);
    if (kind == 2) Press(detours, device, "start");
    const double end = session.network.Now() + seconds;
    std::string problem;
    // An open pause is only waited out. PlayUntil would have the road's players go on pressing
    // buttons, and those could close the menu that is being tried.
    if (kind == 2)
      session.StepSeconds(seconds);
    else
      problem = detours.PlayUntil([&] { return session.network.Now() >= end; });
    // Both are restored whatever the kind was, so that the device comes back with its line and its
    // game running before the others are compared with it.
    session.SetLine(device, true);
    session.Revive(device);
    // The press on "start" may have opened nothing on this screen, so "b" follows only where a
    // pause is in fact open. If it is still there afterwards, that is the trouble reported.
    if (kind == 2 && session.On(device, HasPauseOpen)) Press(detours, device, "b");
    return kind == 2 && session.On(device, HasPauseOpen) ? "the pause stays" : problem;
  }

  /// All come through two more scenes, or home.
  static std::string ExpectAllToGoOn(Detours& detours, TestSession& session) {
    List<int> goals;
    for (int device = 0; device < session.Count(); ++device) goals.Add(detours.SceneChanges(device) + 2);
    const std::string problem = detours.PlayUntil([&] {
      // Each device has its own goal, and a single one that is neither there nor at home keeps the
      // play going.
      for (int device = 0; device < session.Count(); ++device)
        if (detours.SceneChanges(device) < goals[device] && !session.On(device, IsHome)) return false;
      return true;
    });
    if (!problem.empty()) return problem;
    // Devices are compared with the host, which is device 0. As the search starts at 1, the answer
    // 0 is free to mean that nobody is elsewhere. A device whose run is over is passed by, because
    // it goes through its last screens at its own pace.
    const auto whoIsElsewhere = [&] {
      for (int device = 1; device < session.Count(); ++device)
        if (session.On(device, Whereabouts) != session.On(0, Whereabouts) && !session.On(device, IsRunOver))
          return device;
      return 0;
    };
    // Devices need not change scene or count coins in the same frame, so those behind get time to
    // catch up. The result of the wait is not used, since the next line asks again and learns who
    // is missing.
    session.StepUntil([&] { return whoIsElsewhere() == 0; });
    const int lost = whoIsElsewhere();
    if (lost == 0) return "";
    return fmt::format("device {} is {}, the host {}", lost + 1, session.On(lost, Whereabouts),
                       session.On(0, Whereabouts));
  }

  const int seed = NumberFromEnvironment("GEARLOCK_RANDOM_SEED", 0);
  int battles = 0;
};

TEST_F(Leaving, AGuestWhoLeavesKeepsNobodyWaiting) {
  TryOnEachScreen([&](Detours& detours, TestSession& session) {
    // Without a seed the value is 0, so the short test closes the game properly and allows less
    // than 20 s of standstill. Only an odd seed takes the silent way with its longer limit.
    if (seed % 2 == 1) {
      session.Kill(2);
      return ExpectOthersToGoOn(detours, session, 62);  // its seat is kept for a minute
    }
    Close(session, 2);
    return ExpectOthersToGoOn(detours, session, 20);
  });
}

TEST_F(Leaving, WhoIsOnlyAwayForAMomentGoesOnWithTheOthers) {
  const auto interrupt = [](Detours& detours, TestSession& session) {
    const std::string problem = Interrupt(detours, session);
    return problem.empty() ? ExpectAllToGoOn(detours, session) : problem;
  };
  TryOnEachScreen(interrupt, true);
}

TEST_F(Leaving, AGuestWhoLeavesABattleTakesTheirPromptsAlongWithoutAnError) {
  Detours run({.road = {.players = 3, .isOnline = true}});
  ASSERT_EQ(run.PlayUntil([&] { return run.IsFighting(0); }), "");
  run.Session().StepSeconds(1);
  Close(run.Session(), 2);
  run.Session().StepSeconds(1);
  EXPECT_EQ(run.Session().On(0, road::HeroesOnTheFloor), 2);
}

// One run passes all the places, so they have to be listed in the order in which it reaches them.
// Each condition is asked on the device named beside it: the guest for the first four, the host
// for the fork.
TEST_F(Leaving, AGuestCanLeaveWhereverTheHostKeepsThemWaiting) {
  struct Place {
    const char* name;
    int device;
    std::function<bool()> isReached;
  };
  const auto isAtAFork = [] {
    return WorldMapController::Instance && WorldMapController::Instance->IsWaitingForDirection();
  };
  const auto hasReadBriefing = [] { return SceneManager::IsLoaded("MainMenuScene") && Shows("Waiting for the host"); };
  const Place places[] = {{"after the briefing", 1, hasReadBriefing},
                          {"before the map", 1, [] { return SceneManager::IsLoaded("WorldMap_Multiplayer_Curtain"); }},
                          {"behind a battle's gates", 1, [] { return SceneManager::IsLoaded("GameplayScene"); }},
                          {"at the choice of a card", 1, [] { return Shows("The host is choosing"); }},
                          {"at a fork", 0, isAtAFork}};
  Detours run({.road = {.players = 2, .isOnline = true, .cutsBattlesShort = true}});
  TestSession& session = run.Session();
  for (const Place& place : places) {
    ASSERT_EQ(run.PlayUntil([&] { return session.On(place.device, place.isReached); }), "");
    // An empty answer from PlayUntil only says that there was no trouble. Asking again makes sure
    // that the place was reached, and names it if not.
    ASSERT_TRUE(session.On(place.device, place.isReached)) << place.name;
    // The host is stopped in here, yet the loop plays on with them to the next place. That works
    // only because TakeHere brings the run back to where it was before the detour.
    run.TakeHere(place.name, [&](Detours&) {
      session.Kill(0);
      for (const char* button : {"start", "dpright", "a"}) Press(run, 1, button);
      return session.StepUntil([&] { return session.On(1, IsHome); }, 3) ? "" : "the guest has to stay";
    });
  }
}

TEST_F(Leaving, TheTankSetsOffForGuestsWithoutALeapAhead) {
  // On this line the first drive is heard just before the ride out of the garage ends.
  Detours run({.road = {.players = 2, .isOnline = true, .seed = 3}});
  TestSession& session = run.Session();
  // Without a tank the position becomes zero, so the wait for a value below 0 cannot end before
  // there is a tank on the guest's map.
  const auto tank = [] { return WorldMapExtension::TankPosition().value_or(Vector3()).x; };
  ASSERT_EQ(run.PlayUntil([&] { return session.On(1, tank) < 0; }), "") << "in the garage";
  for (int frame = 0; frame < 200; ++frame) {
    session.Step();
    // The guest may be ahead by less than 1 at every single frame. A comparison at the end alone
    // would miss a leap that is corrected later.
    EXPECT_LT(session.On(1, tank), session.On(0, tank) + 1) << frame;
  }
}

TEST_F(Leaving, AGuestWhoWasAwayWhileTheTankSetOffFindsItWhereTheHostHasIt) {
  Detours run({.road = {.players = 2, .isOnline = true}});
  TestSession& session = run.Session();
  const auto tank = [] { return WorldMapExtension::TankPosition().value_or(Vector3()); };
  ASSERT_EQ(run.PlayUntil([&] { return session.On(1, tank).x < 0; }), "") << "in the garage";
  session.Kill(1);
  session.StepSeconds(10);
  session.Revive(1);
  session.StepSeconds(5);
  EXPECT_EQ(session.On(1, tank), session.On(0, tank));
}

int Banked() { return MoneyRegulator().GetStockedMoney(); }

TEST_F(Leaving, ClosingTheGameInABattleCostsNeitherHostNorGuestsTheirCoins) {
  Detours run({.road = {.players = 2, .isOnline = true, .cutsBattlesShort = true}});
  TestSession& session = run.Session();
  const auto carried = [] { return MoneyRegulator().Current(); };
  // More than 50 coins are asked for so that the share worked out below is not rounded down to
  // nothing. With a share of 0 the test would pass even if nobody were paid.
  ASSERT_EQ(run.PlayUntil([&] { return run.SceneChanges(1) > 1 && run.IsFighting(1) && session.On(1, carried) > 50; }),
            "");
  const int kept = session.On(1, [] { return MoneyRegulator().GetCutMoney(MoneyRegulator().Current()); });
  EXPECT_GT(kept, 0);
  // In this detour only the guest leaves: they bank their share, while the host, whose run goes
  // on, has banked nothing yet. With a share of 30 the text has to be "30 0". Afterwards the same
  // battle is left by the host instead, and then both must have the share.
  run.TakeHere("a battle", [&](Detours&) {
    Close(session, 1);
    session.StepSeconds(3);
    return fmt::format("{} {}", session.On(1, Banked), session.On(0, Banked)) == fmt::format("{} 0", kept)
               ? ""
               : "the guest's departure pays wrongly";
  });
  Close(session, 0);
  ASSERT_TRUE(session.StepUntil([&] { return session.On(1, IsHome); }, 5));
  for (const int device : {0, 1}) EXPECT_EQ(session.On(device, Banked), kept) << device;
}

TEST_F(Leaving, AHostWhoLeavesWhenTheLastBossHasFallenTakesNoWinFromAnybody) {
  Detours run({.road = {.players = 2, .isOnline = true, .cutsBattlesShort = true}});
  TestSession& session = run.Session();
  // The last battle is the boss fight in the section whose number equals the length of the
  // mission; a boss in an earlier section does not count.
  const auto isLastBattle = [] {
    const bool isLast =
        VariableGetter::GetCurrentMission()->GetMissionLenght() == VariableGetter::GetCurrentSectionID()->Value();
    return isLast && BattleStateVariable::Get()->IsFightingBoss();
  };
  ASSERT_EQ(run.PlayUntil([&] { return run.IsFighting(1) && session.On(1, isLastBattle); }), "");
  ASSERT_EQ(run.PlayUntil([&] { return !run.IsFighting(1); }), "");
  // Both sums are read before the host closes the game. As the battle is won, the coins are
  // expected in full and not cut: 120 carried and a reward of 50 make 170 on each device.
  const int carried = session.On(1, [] { return MoneyRegulator().Current(); });
  const int bonus = session.On(0, [] { return MissionData::Current().MoneyReward(); });
  Close(session, 0);
  ASSERT_TRUE(session.StepUntil([&] { return session.On(1, IsHome); }, 5));
  EXPECT_GT(bonus, 0);
  for (const int device : {0, 1}) EXPECT_EQ(session.On(device, Banked), carried + bonus) << device;
}

TEST_F(Leaving, AHostWhoLeavesIsToldOfWithinASecondAndTheOthersPlayOnWithoutThem) {
  TryOnEachScreen([](Detours& detours, TestSession& session) -> std::string {
    const double start = session.network.Now();
    const auto isTold = [] { return Shows("The host has left"); };
    Close(session, 0);
    // After the end of a run nobody needs the host any more, and each finishes their own screens.
    if (!session.StepUntil([&] { return session.On(1, isTold) || session.On(1, IsRunOver); }, 1)) return "no words";
    // The wait above ends for either of two reasons, and this keeps which one it was. Only a guest
    // who was told has to be home within 3 s and still see the message there; one whose run was
    // over may take longer.
    const bool wasTold = session.On(1, isTold);
    const double told = session.network.Now() - start;
    const std::string problem = detours.PlayUntil([&] { return session.On(1, IsHome); });
    const double home = session.network.Now() - start;
    detours.Note(fmt::format("{} after {:.2f} s, home after {:4.1f} s, from {}", wasTold ? "told" : "over", told, home,
                             detours.Screen()));
    if (!problem.empty()) return problem;
    if (wasTold && (home > 3 || !session.On(1, isTold))) return fmt::format("home after {:.1f} s", home);

    // From here on the first guest hosts, and the next run must bring the second guest back as
    // their client. The crew is then one smaller than the number of devices: 2 heroes where 3
    // devices began.
    detours.Road().LetHost(1);
    const auto isFightingAgain = [&] {
      return session.On(1, Role::IsHost) && session.On(2, Role::IsClient) && detours.IsFighting(1) &&
             detours.IsFighting(2);
    };
    if (std::string trouble = detours.PlayUntil(isFightingAgain); !trouble.empty()) return "then " + trouble;
    for (const int device : {1, 2})
      if (session.On(device, road::HeroesOnTheFloor) != session.Count() - 1) return "another crew is aboard";
    return "";
  });
}

}  // namespace
}  // namespace gearlock
