#include <map>

#include "engine/render/SpriteRenderer.h"
#include "engine/ui/TextInput.h"
#include "engine/ui/UiSystem.h"
#include "game/battle/effects/BattleEffectVariable.h"
#include "game/core/AssetPath.h"
#include "game/core/events/GameEvent.h"
#include "game/core/events/TypedEvents.h"
#include "game/core/observable/Variables.h"
#include "game/data/definitions/MoneyRegulator.h"
#include "game/data/registry/CutsceneExtension.h"
#include "game/data/registry/MainMenuEventExtension.h"
#include "game/data/registry/SaveGameExtension.h"
#include "game/data/registry/VariableGetter.h"
#include "game/data/save/SaveGameProgression.h"
#include "game/data/save/SaveGameStringsVariable.h"
#include "game/mainmenu/merchant/UIMerchantMainController.h"
#include "game/presentation/screens/UIConfirmationController.h"
#include "game/session/Role.h"
#include "game/tank/belts/BeltSystemManagerSetting.h"
#include "game/worldmap/input/WorldMapInputDirectionView.h"
#include "game/worldmap/view/WorldMapController.h"
#include "tests/game/modifier/ModifierSteps.h"
#include "tests/game/session/MenuRoad.h"
#include "tests/game/worldmap/Journey.h"
#include "tests/support/TestRoom.h"
#include "tests/support/Texts.h"

namespace gearlock {

namespace {

bool IsMapShown() { return WorldMapController::Instance && WorldMapController::Instance->IsActiveAndEnabled(); }

/// Plays the real game from the title screen back to it, as somebody who says yes to everything. Only the battles are
/// cut short.
struct RealRun : testing::Test {
  RealRun(int devices, bool wins) : devices(devices), wins(wins) {}

  void Press(int device, const char* key) {
    for (const bool isDown : {true, false}) {
      room.On(device, [&] { road::SetKey(key, isDown); });
      room.Step(3, 0.05f);
    }
  }

  void Act(int device) {
    const auto is = [&](auto question) { return room.On(device, question); };
    if (is([] { return UIConfirmationController::IsOpen(); })) {
      Press(device, "Right");
    } else if (is(road::IsInBattle)) {
      if (device != 0 || !hasBattleBegun) return;
      if (!hasMishap) ExpectModifiersAboard();
      room.On(0, [&] { EndBattle(); });
      return;
    } else if (device == 0 &&
               is([] { return UIMerchantMainController::Instance && UIMerchantMainController::Instance->IsOpen(); })) {
      return Press(0, "Escape");
    } else if (is([] {
                 return SceneManager::FindFirst<WorldMapInputDirectionView>() &&
                        WorldMapController::Instance->IsWaitingForDirection() &&
                        !SceneManager::FindByName("Cameras/Zoom", true)->IsActiveSelf();
               })) {
      return room.On(0, [] { OfferedArrow(Random::Current().Range(0, 3))->Pressed(); });
    }
    Press(device, "Return");
  }

  /// The tank's machine, the relic from the basket, and on a guest all that the host has gained since.
  void ExpectModifiersAboard() {
    for (int device = 0; device < devices; ++device) {
      EXPECT_EQ(room.On(device, ModifierSteps::Held), room.On(0, ModifierSteps::Held)) << battles;
      EXPECT_GT(room.On(device, Grease), 0) << device << " " << battles;
    }
    room.On(0, [&] { EXPECT_TRUE(SceneManager::FindByName("BeltSpeed(Clone)")) << battles; });
  }
  static double Grease() { return BattleEffectVariable::Get()->GetValueSum("Conv Belt Speed Addition Percentage"); }

  void EndBattle() {
    hasBattleBegun = false;
    ++battles;
    LoadData<GameEventInt>(std::string("Variable/Tank Battle/") + (wins ? "Enemy" : "Ally") + "TankDamageAny")
        ->Raise(9999);
  }

  void Gather() {
    room.TestSession::AddGames(
        devices, [] { SceneManager::Load("LoadingScene"); }, WithContent());
    ASSERT_TRUE(room.StepUntil([&] { return room.On(devices - 1, road::ShowsTitle); }));
    room.Step(40);
    room.On(0, [&] {
      VariableGetter::GetGameplayStartTrigger()->RegisterOnRaise([&] { hasBattleBegun = true; });
      VariableGetter::GetEventTrigger("Main Menu/Trigger_MainMenu_NewGame")->RegisterOnRaise([] {
        for (const char* relic : {"Grease", "LeakyPurse"}) MainMenuEventExtension::GetRelicBasket()->Add(relic);
      });
      GameEventRelayer::OnRelay() += [this](const std::string& channel) { ++heard[channel]; };
    });
    if (devices == 1) return;
    Press(0, "Down");
    for (int turn = 0; turn < 60 && !room.On(0, road::ShowsLobby); ++turn) {
      Act(0);
      room.Step(20);
    }
    room.Step(30);
    const std::string code = room.Keeper(0).RoomCode();
    ASSERT_TRUE(room.On(0, Role::IsHost));
    for (const char* key : {"Down", "Down", "Return", "Return"}) Press(1, key);
    room.On(1, [&] {
      const Ref<TextInput> field = UiSystem::Current().edited;
      field->Type(code);
      field->Press(UiSystem::EditKey::Confirm);
    });
    room.StepUntil([&] { return room.On(1, road::ShowsLobby); });
    ASSERT_TRUE(room.On(1, Role::IsClient)) << room.On(1, ShownTexts);
  }

  bool IsHome(int device) {
    return (battles > 0 || hasMishap) && room.On(device, [] { return SceneManager::IsLoaded("MainMenuScene"); });
  }

  const int devices;
  const bool wins;
  std::map<std::string, int> heard;  // by the host
  TestRoom room;
  bool hasBattleBegun = false, hasMishap = false;
  int battles = 0;
};

struct WholeRunTest : RealRun, testing::WithParamInterface<std::tuple<int, bool>> {
  WholeRunTest() : RealRun(std::get<0>(GetParam()), std::get<1>(GetParam())) {}
};

TEST_P(WholeRunTest, LeadsFromTheMenuOverTheMapAndHomeAgain) {
  ASSERT_NO_FATAL_FAILURE(Gather());
  for (int turn = 0; turn < 1500 && !(IsHome(0) && IsHome(devices - 1)); ++turn) {
    for (int device = 0; device < devices; ++device)
      if (!IsHome(device)) Act(device);
    room.Step(4, 0.05f);
  }

  room.Step(60, 0.05f);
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
      EXPECT_EQ(MoneyRegulator().GetStockedMoney() >= 100, wins) << device;
      EXPECT_EQ(SaveGameExtension::GetCompletedMission()->IsUnlocked("MQ-ForestPatrol"), wins && device == 0);
    });
  }
}

INSTANTIATE_TEST_SUITE_P(CrewsAndOutcomes, WholeRunTest, testing::Combine(testing::Values(1, 2), testing::Bool()));

enum class Moment { FirstCurtain, Driving, Fork, Cutscene, BeforeBattle, SecondCurtain };
enum class Mishap { GuestDies, HostDies, HostLeaves, HostGivesUp };

/// A host and a guest, who touches nothing on the map.
struct MishapTest : RealRun, testing::WithParamInterface<std::tuple<Moment, Mishap>> {
  MishapTest() : RealRun(2, true) {}

  bool HasMomentCome() {
    const Ref<WorldMapController> map = WorldMapController::Instance;
    if (!map || !map->IsActiveAndEnabled()) return false;
    const bool isCurtained = map->GetObject().FindChild("Curtain")->IsActiveSelf();
    switch (std::get<Moment>(GetParam())) {
      case Moment::FirstCurtain:
        return isCurtained;
      case Moment::Driving:
        return heard["Trigger_World_Entered"] > 0;
      case Moment::Fork:
        return map->IsWaitingForDirection() && heard["Trigger_World_Overview_Closed"] > 0;
      case Moment::Cutscene:
        return CutsceneExtension::IsCutscenePlaying();
      case Moment::BeforeBattle:
        return heard["Trigger_World_Battle_Start"] > 0;
      case Moment::SecondCurtain:
        return isCurtained && battles > 0;
    }
    return false;
  }

  template <class Condition>
  bool PlayUntil(List<int> players, Condition isMet) {
    for (int turn = 0; turn < 1000 && !isMet(); ++turn) {
      for (const int device : players)
        if (!IsHome(device) && (device == 0 || hasMishap || !room.On(device, IsMapShown)) && !isMet()) Act(device);
      for (int frame = 0; frame < 4 && !isMet(); ++frame) room.Step(1, 0.05f);
    }
    return isMet();
  }

  void ExpectSentHome(List<int> players) {
    EXPECT_TRUE(PlayUntil(players, [&] { return !players.Any([&](int device) { return !IsHome(device); }); }));
    room.Step(80, 0.05f);
    for (const int device : players)
      room.On(device, [&] {
        EXPECT_TRUE(road::ShowsTitle()) << device << " is in " << SceneManager::ActiveName() << ": " << ShownTexts();
        EXPECT_FALSE(WorldMapController::Instance || Role::IsConnected() || CutsceneExtension::IsCutscenePlaying());
        EXPECT_FALSE(SceneManager::FindAll<SpriteRenderer>().Any([](const Ref<SpriteRenderer>& shown) {
          return shown->GetSprite() && shown->GetSprite()->Path().starts_with("Hexes/forest");
        }));
      });
  }
};

TEST_P(MishapTest, LeavesNobodyWaiting) {
  ASSERT_NO_FATAL_FAILURE(Gather());
  room.On(1, [] { SaveGameProgression::Get()->SetLastResearchedProjectile("BlazeBomb"); });
  ASSERT_TRUE(PlayUntil({0, 1}, [&] { return room.On(0, [&] { return HasMomentCome(); }); }));
  hasMishap = true;
  const int battlesBefore = battles;
  switch (std::get<Mishap>(GetParam())) {
    case Mishap::GuestDies:
      room.Kill(1);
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
