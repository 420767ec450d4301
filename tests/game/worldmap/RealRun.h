/*
 * Plays one or two whole games inside one TestRoom by pressing keys, so the real menus, map and
 * network are used. Gather must come first: it starts the games, hooks their events and, with two
 * devices, lets Meet join the guest to the host's room. After that a test calls Act for its
 * devices and steps the room, turn by turn, until IsHome holds. The battle-start hook sets
 * hasBattleBegun; Act waits for it on the host, and EndBattle clears it and counts the battle.
 */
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
    // The room steps three times with the key down and three times with it up, so the game sees
    // both changes before the next press.
    for (const bool isDown : {true, false}) {
      room.On(device, [&] { road::SetKey(key, isDown); });
      room.Step(3, 0.05f);
    }
  }

  // One turn of one device. The order of the questions matters: a confirmation may lie over the
  // map or a battle and has to be answered first.
  void Act(int device) {
    const auto is = [&](auto question) { return room.On(device, question); };
    if (is([] { return UIConfirmationController::IsOpen(); })) {
      // No return here: the Return at the end then confirms what Right has selected.
      Press(device, "Right");
    } else if (is(road::IsInBattle)) {
      // The host ends a battle for both, and only once its start was announced. In battle a guest
      // presses nothing.
      if (device != host || !hasBattleBegun) return;
      // After a mishap the other game may be gone, so there is nothing to compare with.
      if (!hasMishap) ExpectModifiersAboard();
      room.On(host, [&] { EndBattle(); });
      return;
    } else if (device == host &&
               is([] { return UIMerchantMainController::Instance && UIMerchantMainController::Instance->IsOpen(); })) {
      return Press(host, "Escape");
    } else if (is([] {
                 return SceneManager::FindFirst<WorldMapInputDirectionView>() &&
                        WorldMapController::Instance->IsWaitingForDirection() &&
                        !SceneManager::FindByName("Cameras/Zoom", true)->IsActiveSelf();
               })) {
      // The draw comes from the host's own random numbers, so seeding those also settles the way
      // taken at a fork.
      return room.On(host, [] { OfferedArrow(Random::Current().Range(0, 3))->Pressed(); });
    }
    Press(device, "Return");
  }

  /// The tank's machine, the relic from the basket, and on a guest all that the host has gained since.
  void ExpectModifiersAboard() {
    for (int device = 0; device < devices; ++device) {
      EXPECT_EQ(room.On(device, ModifierSteps::Held), room.On(host, ModifierSteps::Held)) << battles;
      EXPECT_GT(room.On(device, Grease), 0) << device << " " << battles;
    }
    room.On(host, [&] { EXPECT_TRUE(SceneManager::FindByName("BeltSpeed(Clone)")) << battles; });
  }
  static double Grease() { return BattleEffectVariable::Get()->GetValueSum("Conv Belt Speed Addition Percentage"); }

  void EndBattle() {
    hasBattleBegun = false;
    ++battles;
    // With wins set this raises Variable/Tank Battle/EnemyTankDamageAny with 9999, otherwise the
    // same channel for the Ally.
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
    for (int device = 0; device < devices; ++device)
      room.On(device, [&] {
        // The hooks compare with host when the event comes, not when they are registered, so a
        // test may swap the host between runs.
        VariableGetter::GetGameplayStartTrigger()->RegisterOnRaise([this, device] {
          if (device == host) hasBattleBegun = true;
        });
        VariableGetter::GetEventTrigger("Main Menu/Trigger_MainMenu_NewGame")->RegisterOnRaise([this, device] {
          if (device != host) return;
          for (const char* relic : {"Grease", "LeakyPurse"}) MainMenuEventExtension::GetRelicBasket()->Add(relic);
        });
        GameEventRelayer::OnRelay() += [this, device](const std::string& channel) {
          if (device == host) ++heard[channel];
        };
      });
    Meet();
  }

  /// From the title on. The host opens a room, and the guest joins it.
  void Meet() {
    if (devices == 1) return;
    // Works for devices 0 and 1 only.
    const int guest = 1 - host;
    for (const char* key : {"Up", "Up", "Down"}) Press(host, key);
    for (int turn = 0; turn < 60 && !room.On(host, road::ShowsLobby); ++turn) {
      Act(host);
      room.Step(20);
    }
    room.Step(30);
    const std::string code = room.Keeper(host).RoomCode();
    ASSERT_TRUE(room.On(host, Role::IsHost));
    for (const char* key : {"Up", "Up", "Down", "Down", "Return", "Return"}) Press(guest, key);
    room.On(guest, [&] {
      const Ref<TextInput> field = UiSystem::Current().edited;
      field->Type(code);
      field->Press(UiSystem::EditKey::Confirm);
    });
    // Running out of time is not checked here; the next assertion fails then and tells which texts
    // the guest shows.
    room.StepUntil([&] { return room.On(guest, road::ShowsLobby); });
    ASSERT_TRUE(room.On(guest, Role::IsClient)) << room.On(guest, ShownTexts);
  }

  // The main menu is also loaded before a run, so it counts as home only after a battle or a
  // mishap.
  bool IsHome(int device) {
    return (battles > 0 || hasMishap) && room.On(device, [] { return SceneManager::IsLoaded("MainMenuScene"); });
  }

  const int devices;
  const bool wins;
  int host = 0;
  std::function<void()> prepare;     // in each game, before it starts
  std::map<std::string, int> heard;  // by the host
  TestRoom room;
  bool hasBattleBegun = false, hasMishap = false;
  int battles = 0;
};

}  // namespace gearlock
