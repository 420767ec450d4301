/*
 * Plays runs from the title to the main menu and checks what state each game is left in.
 * WholeRunTest lets every device act until all are home, with one or two devices, won or lost.
 * MishapTest plays until a given moment on the host's map, then kills a game, disconnects the host
 * or gives up, and plays on with the devices it still follows. Both call Gather first, and both
 * lean on IsHome, which takes the menu for home only after a battle or once hasMishap is set.
 */
#include "engine/render/Light.h"
#include "engine/render/SpriteRenderer.h"
#include "game/data/definitions/MoneyRegulator.h"
#include "game/data/registry/CutsceneExtension.h"
#include "game/data/registry/SaveGameExtension.h"
#include "game/data/save/SaveGameProgression.h"
#include "game/data/save/SaveGameStringsVariable.h"
#include "tests/game/worldmap/RealRun.h"

namespace gearlock {

namespace {

struct WholeRunTest : RealRun, testing::TestWithParam<std::tuple<int, bool>> {
  WholeRunTest() : RealRun(std::get<0>(GetParam()), std::get<1>(GetParam())) {}
};

TEST_P(WholeRunTest, LeadsFromTheMenuOverTheMapAndHomeAgain) {
  // Gather's assertions leave only Gather itself, so the test has to stop here on its own.
  ASSERT_NO_FATAL_FAILURE(Gather());
  // With one device both questions go to device 0. The limit of 1500 turns makes a stuck run fail
  // below instead of playing forever.
  for (int turn = 0; turn < 1500 && !(IsHome(0) && IsHome(devices - 1)); ++turn) {
    // A device that is home gets no more keys, as they would lead it on through the menu.
    for (int device = 0; device < devices; ++device)
      if (!IsHome(device)) Act(device);
    room.Step(4, 0.05f);
  }

  room.Step(60, 0.05f);
  // A lost run ends with its first battle, while a won one has to reach at least a second.
  EXPECT_EQ(battles > 1, wins);
  for (int device = 0; device < devices; ++device) {
    EXPECT_TRUE(IsHome(device)) << device << " is in " << room.On(device, SceneManager::ActiveName) << " after "
                                << battles << ": " << room.On(device, ShownTexts);
    room.On(device, [&] {
      EXPECT_FALSE(WorldMapController::Instance);
      EXPECT_FALSE(Role::IsConnected());
      EXPECT_EQ(ModifierSteps::Held(), "");
      EXPECT_EQ(Grease(), 0);
      EXPECT_EQ(MoneyRegulator().Current(), 0);
      EXPECT_EQ(Light::GetAmbient(), Light::kUsualAmbient);
      EXPECT_EQ(MoneyRegulator().GetStockedMoney() >= 100, wins) << device;
      // Device 0 is the host here, and a won mission is unlocked for the host alone.
      EXPECT_EQ(SaveGameExtension::GetCompletedMission()->IsUnlocked("MQ-ForestPatrol"), wins && device == 0);
    });
  }
}

INSTANTIATE_TEST_SUITE_P(CrewsAndOutcomes, WholeRunTest, testing::Combine(testing::Values(1, 2), testing::Bool()));

enum class Moment { FirstCurtain, Driving, Fork, Cutscene, BeforeBattle, SecondCurtain };
enum class Mishap { GuestDies, HostDies, HostLeaves, HostGivesUp };

/// A host and a guest, who touches nothing on the map.
struct MishapTest : RealRun, testing::TestWithParam<std::tuple<Moment, Mishap>> {
  // The battles are won, because SecondCurtain can only come if the run goes on after one.
  MishapTest() : RealRun(2, true) {}

  // Ask this inside the host's game: the map is that game's own, and heard counts the host's
  // channels.
  bool HasMomentCome() {
    const Ref<WorldMapController> map = WorldMapController::Instance;
    if (!map || !map->IsActiveAndEnabled()) return false;
    const bool isCurtained = map->GetObject().FindChild("Curtain")->IsActiveSelf();
    switch (std::get<Moment>(GetParam())) {
      case Moment::FirstCurtain:
        return isCurtained;
      case Moment::Driving:
        // The count never goes back, so this stays true for as long as the map is shown.
        return heard["Trigger_World_Entered"] > 0;
      case Moment::Fork:
        return map->IsWaitingForDirection();
      case Moment::Cutscene:
        return CutsceneExtension::IsCutscenePlaying();
      case Moment::BeforeBattle:
        return heard["Trigger_World_Battle_Start"] > 0;
      case Moment::SecondCurtain:
        // The same curtain as in FirstCurtain; only the finished battle tells them apart.
        return isCurtained && battles > 0;
    }
    return false;
  }

  // Lets the given players act until the condition holds, and returns whether it did. The
  // condition is asked again before each player's turn and after every single step, so that a
  // short moment, such as a curtain, is not played past.
  template <class Condition>
  bool PlayUntil(List<int> players, Condition isMet) {
    for (int turn = 0; turn < 1000 && !isMet(); ++turn) {
      // Device 0 acts everywhere. The guest keeps still while its map is shown, but after a mishap
      // it has to find its own way home and acts there too.
      for (const int device : players)
        if (!IsHome(device) && (device == 0 || hasMishap || !room.On(device, IsMapShown)) && !isMet()) Act(device);
      for (int frame = 0; frame < 4 && !isMet(); ++frame) room.Step(1, 0.05f);
    }
    return isMet();
  }

  void ExpectSentHome(List<int> players) {
    EXPECT_TRUE(PlayUntil(players, [&] { return !players.Any([&](int device) { return !IsHome(device); }); }));
    // Time for late scene changes, so that the checks see where the game stays.
    room.Step(80, 0.05f);
    for (const int device : players)
      room.On(device, [&] {
        EXPECT_TRUE(road::ShowsTitle()) << device << " is in " << SceneManager::ActiveName() << ": " << ShownTexts();
        EXPECT_FALSE(WorldMapController::Instance || Role::IsConnected() || CutsceneExtension::IsCutscenePlaying());
        // No tile of the map may still be drawn behind the title.
        EXPECT_FALSE(SceneManager::FindAll<SpriteRenderer>().Any([](const Ref<SpriteRenderer>& shown) {
          return shown->GetSprite() && shown->GetSprite()->Path().starts_with("Hexes/forest");
        }));
      });
  }
};

TEST_P(MishapTest, LeavesNobodyWaiting) {
  ASSERT_NO_FATAL_FAILURE(Gather());
  // A mark in the guest's own save, which the joint run must leave as it is; the end of the test
  // looks for it.
  room.On(1, [] { SaveGameProgression::Get()->SetLastResearchedProjectile("BlazeBomb"); });
  ASSERT_TRUE(PlayUntil({0, 1}, [&] { return room.On(0, [&] { return HasMomentCome(); }); }));
  // Set before the mishap happens: from here on the menu counts as home without a battle, the
  // guest may act on the map, and EndBattle comes without comparing modifiers with a game that may
  // be dead.
  hasMishap = true;
  const int battlesBefore = battles;
  switch (std::get<Mishap>(GetParam())) {
    case Mishap::GuestDies:
      room.Kill(1);
      // The host has to play on alone. Going home also ends the wait, so the next line checks that
      // another battle was really finished: after FirstCurtain, with none before, that means one.
      EXPECT_TRUE(PlayUntil({0}, [&] { return battles > battlesBefore || IsHome(0); })) << room.On(0, ShownTexts);
      EXPECT_GT(battles, battlesBefore);
      break;
    case Mishap::HostDies:
      room.Kill(0);
      ExpectSentHome({1});
      break;
    case Mishap::HostLeaves:
      room.On(0, [] { Matchmaker::Instance->CancelJoining(); });
      ExpectSentHome({1});
      break;
    case Mishap::HostGivesUp:
      room.On(0, [] { RaiseChannel("WorldMap Event/Trigger_World_RequestQuit"); });
      ExpectSentHome({0, 1});
      EXPECT_EQ(battles, battlesBefore);
      break;
  }
  room.On(1, [] {  // it is for a run of their own
    EXPECT_EQ(SaveGameProgression::Get()->Data().LastResearchedProjectile.value_or(""), "BlazeBomb");
  });
}

// Eight chosen pairs out of the 24 possible ones.
INSTANTIATE_TEST_SUITE_P(OnTheMap, MishapTest,
                         testing::Values(std::tuple(Moment::FirstCurtain, Mishap::GuestDies),
                                         std::tuple(Moment::Fork, Mishap::GuestDies),
                                         std::tuple(Moment::Driving, Mishap::HostDies),
                                         std::tuple(Moment::Cutscene, Mishap::HostDies),
                                         std::tuple(Moment::BeforeBattle, Mishap::HostDies),
                                         std::tuple(Moment::SecondCurtain, Mishap::HostDies),
                                         std::tuple(Moment::FirstCurtain, Mishap::HostLeaves),
                                         std::tuple(Moment::SecondCurtain, Mishap::HostGivesUp)));

}  // namespace

}  // namespace gearlock
