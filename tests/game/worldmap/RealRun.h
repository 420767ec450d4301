#pragma once
#include <functional>
#include <map>

#include "engine/ui/TextInput.h"
#include "engine/ui/UiSystem.h"
#include "game/battle/effects/BattleEffectVariable.h"
#include "game/core/AssetPath.h"
#include "game/core/events/GameEvent.h"
#include "game/core/events/TypedEvents.h"
#include "game/data/registry/MainMenuEventExtension.h"
#include "game/data/registry/VariableGetter.h"
#include "game/mainmenu/merchant/UIMerchantMainController.h"
#include "game/presentation/screens/UIConfirmationController.h"
#include "game/session/Role.h"
#include "game/worldmap/input/WorldMapInputDirectionView.h"
#include "game/worldmap/view/WorldMapController.h"
#include "tests/game/modifier/ModifierSteps.h"
#include "tests/game/session/MenuRoad.h"
#include "tests/game/worldmap/Journey.h"
#include "tests/support/TestRoom.h"
#include "tests/support/Texts.h"

namespace gearlock {

inline bool IsMapShown() { return WorldMapController::Instance && WorldMapController::Instance->IsActiveAndEnabled(); }

/// Plays the real game from the title screen back to it, as somebody who says yes to everything. Only the battles are
/// cut short.
struct RealRun {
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
        devices,
        [&] {
          if (prepare) prepare();
          SceneManager::Load("LoadingScene");
        },
        WithContent());
    ASSERT_TRUE(room.StepUntil([&] { return room.On(devices - 1, road::ShowsTitle); }));
    room.Step(40);
    room.On(0, [&] {
      VariableGetter::GetGameplayStartTrigger()->RegisterOnRaise([&] { hasBattleBegun = true; });
      VariableGetter::GetEventTrigger("Main Menu/Trigger_MainMenu_NewGame")->RegisterOnRaise([] {
        for (const char* relic : {"Grease", "LeakyPurse"}) MainMenuEventExtension::GetRelicBasket()->Add(relic);
      });
      GameEventRelayer::OnRelay() += [this](const std::string& channel) { ++heard[channel]; };
    });
    Meet();
  }

  /// From the title on. The host opens a room, and the guest joins it.
  void Meet() {
    if (devices == 1) return;
    for (const char* key : {"Up", "Up", "Down"}) Press(0, key);
    for (int turn = 0; turn < 60 && !room.On(0, road::ShowsLobby); ++turn) {
      Act(0);
      room.Step(20);
    }
    room.Step(30);
    const std::string code = room.Keeper(0).RoomCode();
    ASSERT_TRUE(room.On(0, Role::IsHost));
    for (const char* key : {"Up", "Up", "Down", "Down", "Return", "Return"}) Press(1, key);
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
  std::function<void()> prepare;     // in each game, before it starts
  std::map<std::string, int> heard;  // by the host
  TestRoom room;
  bool hasBattleBegun = false, hasMishap = false;
  int battles = 0;
};

}  // namespace gearlock
