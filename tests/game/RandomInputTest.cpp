// Random input on the screens of the campaign logs no error and leaves the players with a way on.
// GEARLOCK_RANDOM_SEED=N makes it long: every screen of whole campaigns, with the chance of that seed.
#include <fmt/ranges.h>

#include "game/core/events/TypedEvents.h"
#include "game/data/definitions/MissionSingle.h"
#include "game/data/definitions/MoneyRegulator.h"
#include "game/data/registry/TutorialExtension.h"
#include "game/gameplay/GameplayManager.h"
#include "game/session/Role.h"
#include "tests/game/mainmenu/Hand.h"
#include "tests/game/session/MenuRoad.h"
#include "tests/support/Detours.h"
#include "tests/support/RandomPlayer.h"
#include "tests/support/Texts.h"
#include "tests/support/WayFinder.h"

namespace gearlock {
namespace {

// A spell of random input on all devices of a session, followed by the search for a way on. It
// keeps references to the detours and their session, and is therefore made anew inside each
// detour.
class Spell {
 public:
  explicit Spell(Detours& detours) : _detours(detours), _session(detours.Session()), _chance(detours.Chance()) {
    OnEach([&](int device) { _desks.emplace_back(detours.Road(), device); });
  }

  std::string Cast(int longestSeconds) {
    // In half of the spells the host gets 500 coins, so that choices which cost something can be
    // tried too.
    if (_chance.Range(0, 2) == 0) _session.On(0, [] { MoneyRegulator().AddMoney(500); });
    // The length is drawn in frames of a sixtieth of a second. With 8 seconds as the longest it is
    // 60 to 479 frames, so from one second to just under eight.
    LetLoose(_chance.Range(60, longestSeconds * 60));
    // After an error the search is skipped, since the spell has failed anyway. The search can
    // cause errors of its own, which is why the first error is asked for again below.
    const bool leadsOn = _detours.Road().FirstError().empty() && FindWayOn();
    OnEach([&](int) { NoteWarnings(); });
    std::string problem = _detours.Road().FirstError();
    if (!problem.empty() || leadsOn) return problem;
    // Here the problem is still empty, so it can collect what each device shows.
    OnEach([&](int) { problem += fmt::format("\n  {} shows: {}", Detours::ShownScene(), ShownTexts()); });
    return "no way on" + problem;
  }

 private:
  void OnEach(const std::function<void(int device)>& deed) {
    // Each deed runs inside On, so that static calls such as ShownScene or Role::IsConnected
    // answer for that device and not for another.
    for (int device = 0; device < _session.Count(); ++device) _session.On(device, [&] { deed(device); });
  }

  // The bits of the number choose the devices. With two devices it is 1, 2 or 3: the host, the
  // guest or both. It starts at 1, so that somebody plays.
  void LetLoose(int frames) {
    // Guests who press anything soon leave the crew, so often only some of the devices are used.
    const int chosen = _chance.Range(1, 1 << _session.Count());
    std::map<int, RandomPlayer> players;
    OnEach([&](int device) {
      if (chosen >> device & 1) players.try_emplace(device, _desks[device], _chance.Range(0, 1 << 30));
    });
    for (int frame = 0; frame < frames; ++frame) {
      for (auto& [device, player] : players) _session.On(device, [&] { player.Play(); });
      // About one frame in fifty lasts 0.1 s instead of a sixtieth, as on a device that stutters.
      _session.Step(1, _chance.Range(0, 50) == 0 ? 0.1f : 1 / 60.0f);
      // Random input seldom decides a battle, so about one frame in 500 of a fight ends it, and
      // the spell can reach the screens that follow.
      if (_detours.IsFighting(0) && _chance.Range(0, 500) == 0) _session.On(0, [&] { EndFight(); });
      if (frame % 10 == 0) OnEach([&](int) { NoteScreens(); });
    }
    // The players stop before the search begins, as it uses the same desks.
    for (auto& [device, player] : players) _session.On(device, [&] { player.Stop(); });
  }

  void NoteScreens() {
    for (const std::string& screen : Detours::ShownScreens()) _detours.Note(screen);
  }

  void NoteWarnings() {
    for (const LogEntry& entry : Log::Current().Entries())
      if (entry.level == LogLevel::Warning) _detours.Note("warning: " + entry.text);
  }

  void EndFight() {
    const Ref<GameplayManager> battle = SceneManager::FindFirst<GameplayManager>();
    if (!battle || Time::Delta() == 0) return;  // no shot lands in a pause
    // Half of the fights are lost and half are won, but the first tutorial is always won.
    if (_chance.Range(0, 2) == 0 && !TutorialExtension::IsInFirstTutorial())
      LoadData<GameEventInt>("Variable/Tank Battle/AllyTankDamageAny")->Raise(9999);
    else
      battle->InstantWin();
  }

  /// Through two changes of scene: what a spell leaves behind may show only on the next screen.
  bool FindWayOn() {
    // This is time in the game, counted up by the length of each step, and not time on the clock
    // of the machine.
    constexpr float kPatience = 400;  // seconds
    std::deque<WayFinder> finders;
    std::vector<int> goals;
    OnEach([&](int device) {
      finders.emplace_back(_desks[device], _chance.Range(0, 1 << 30));
      goals.push_back(_detours.SceneChanges(device) + 2);
    });
    for (float time = 0; time < kPatience; time += WayFinder::kFrame) {
      bool areAllThrough = true;
      OnEach([&](int device) {
        const bool isThrough = _detours.SceneChanges(device) >= goals[device];
        areAllThrough &= isThrough;
        // A device that has come far enough still plays on while it is connected, because the
        // others may be waiting for its answer. One without a crew can rest.
        if (isThrough && !Role::IsConnected()) return;
        finders[device].Play(_detours.IsFighting(device));
        // Walking shows that the finder has done its part in the battle, which may then end. Only
        // the host or a lone player ends it, so that a guest does not decide it a second time.
        if (finders[device].HasWalked() && Role::IsHostOrOffline()) EndFight();
      });
      if (areAllThrough) return true;
      _session.Step(1, WayFinder::kFrame);
    }
    return false;
  }

  Detours& _detours;
  TestSession& _session;
  Random& _chance;
  std::deque<Desk> _desks;
};

/// What pays or leads on comes once in a scene, however often it is asked for.
void ForbidRepeats() {
  // The set is held by a shared pointer, so copies of the handler still remember the same
  // channels. Each call to this function starts a memory of its own.
  GameEventRelayer::OnRelay() += [heard = std::make_shared<std::set<std::string>>()](const std::string& channel) {
    static const std::set<std::string> once{"Trigger_MainMenu_NewGame",
                                            "Trigger_World_Battle_Start",
                                            "Trigger_Gameplay_Start",
                                            "Trigger_Gameplay_BattleEnd_True",
                                            "Trigger_Gameplay_BattleEnd_False",
                                            "Trigger_Result_NextGame",
                                            "Trigger_Run_Paid",
                                            "Trigger_World_WorldEnd",
                                            "Trigger_Faction_Finished"};
    // This event marks the change of scene: from here on each channel may come once more.
    if (channel == "Trigger_Scene_GC_Collected") heard->clear();
    if (once.contains(channel) && !heard->insert(channel).second) LogError(channel + " came twice");
  };
}

void TellOf(const Detours& detours) {
  fmt::print("{} spells, on:\n  {}\n", detours.TakenCount(), fmt::join(detours.Notes(), "\n  "));
}

void ForbidRoadAfterPayment() {
  GameEventRelayer::OnRelay() += [isPaid = std::make_shared<bool>()](const std::string& channel) {
    if (channel == "Trigger_Run_Paid") *isPaid = true;
    if (channel == "Trigger_MainMenu_Enter") *isPaid = false;
    // Between the payment and the next entry to the main menu, none of these channels may come.
    // Missions of the tutorial are exempt.
    const bool goesOn = channel == "Trigger_World_Battle_Start" || channel == "Trigger_Result_Win" ||
                        channel == "Trigger_World_SceneStart";
    if (goesOn && *isPaid && !VariableGetter::GetCurrentMission()->IsOnTutorialMission())
      LogError(channel + " came after the run was paid");
  };
}

void WatchTheRules() {
  ForbidRepeats();
  ForbidRoadAfterPayment();
}

// The name becomes the end of the test's name, where GoogleTest allows only letters, digits and
// underscores.
struct Crew {
  const char* name;
  int players;
  bool isOnline;
  const char* preset;
};

struct RandomInput : testing::TestWithParam<Crew> {};

TEST_P(RandomInput, FindsNoErrorAndNoDeadEnd) {
  const int seed = NumberFromEnvironment("GEARLOCK_RANDOM_SEED", 0);
  const Crew& crew = GetParam();
  Detours::Settings settings{.road = {.players = crew.players,
                                      .isOnline = crew.isOnline,
                                      .seed = seed + 1,
                                      .cutsBattlesShort = true,
                                      .prepare = WatchTheRules},
                             .preset = crew.preset,
                             .visits = seed ? 2 : 1,
                             .stride = seed ? 1 : 7};
  settings.road.playsTutorials = seed || *crew.preset;  // the first lessons take minutes
  // Only the short test limits the missions, to 3 with a preset and 1 without. With a seed the
  // default of the settings stays.
  if (!seed) settings.road.missions = *crew.preset ? 3 : 1;
  Detours detours(settings);
  detours.Take([&](Detours& detours) { return Spell(detours).Cast(seed ? 30 : 8); });
  // If no screen was tried, the test would otherwise pass without having pressed a button.
  EXPECT_GT(detours.TakenCount(), 0);
  if (seed) TellOf(detours);
}

INSTANTIATE_TEST_SUITE_P(Crews, RandomInput,
                         testing::Values(Crew{"Alone", 1, false, ""},
                                         Crew{"ThreeOnOneDevice", 3, false, "After mission 2"},
                                         Crew{"HostAndGuest", 2, true, ""}),
                         [](const auto& info) { return info.param.name; });

TEST(RandomInputAtHome, FindsNoErrorAndNoDeadEndBehindAnyButtonOfTheFrontMenu) {
  const int seed = NumberFromEnvironment("GEARLOCK_RANDOM_SEED", 0);
  Detours detours(
      {.road = {.seed = seed + 1, .playsTutorials = true, .prepare = WatchTheRules}, .preset = "After mission 6"});
  TestSession& session = detours.Session();
  ASSERT_TRUE(session.StepUntil([] { return road::ShowsTitle(); }));
  session.StepSeconds(1);
  // With coins in stock, the buttons that ask for payment can be used as well.
  MoneyRegulator().SetStockMoney(2000);
  for (int round = 0; round < (seed ? 12 : 1); ++round)
    for (const char* button : {"Research", "Settings", "Join", "Host", "Play", "Tutorial"}) {
      // Every detour starts at the title and enters by one button, with the mouse, before the
      // random input begins. The test ends at the first button whose detour fails, so later ones
      // are not tried from a game in disorder.
      const auto enter = [&](Detours& detours) {
        Hand(session.Game(0), Hand::Mouse).Use(*SceneManager::FindByName(std::string("Buttons/") + button));
        return Spell(detours).Cast(seed ? 40 : 8);
      };
      if (!detours.TakeHere(button, enter)) return;
    }
  if (seed) TellOf(detours);
}

}  // namespace
}  // namespace gearlock
