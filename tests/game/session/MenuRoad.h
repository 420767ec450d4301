#pragma once
#include <gtest/gtest.h>

#include "engine/input/Input.h"
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "game/character/CharacterView.h"
#include "game/core/events/GameEvent.h"
#include "game/data/registry/PlayerDataSet.h"
#include "game/data/registry/PlayerDataVariable.h"
#include "game/data/registry/VariableGetter.h"
#include "game/mainmenu/launch/HeroIntroductionController.h"
#include "game/mainmenu/title/MainMenuController.h"
#include "game/scenes/SceneTransitionController.h"
#include "game/session/lobby/JoinPlayerNetworkController.h"
#include "game/session/lobby/UIPlayerCharacter.h"
#include "game/session/lobby/UIPlayerCharacterJoin.h"
#include "tests/support/Keys.h"
#include "tests/support/Texts.h"

/// What a player sees of the current game on the road from the loading screen to the battle.
namespace gearlock::road {

/// Play and Host lead straight to the lobby, and the lobby straight into a battle.
inline void TakeShortCuts() {
  VariableGetter::GetEventTrigger("Main Menu/Trigger_MainMenu_Tank_Start")->RegisterOnRaise([] {
    SceneTransitionController::Instance->FadeTransitionByName("GameplayScene");
  });
  VariableGetter::GetEventTrigger("Main Menu/Trigger_MainMenu_Start")->RegisterOnRaise([] {
    for (const char* name : {"Buttons/Play", "Buttons/Host"}) {
      WiredEvent<>& onClick = SceneManager::FindByName(name)->Find<Button>()->onClick;
      onClick.RemoveAll();
      onClick += [] {
        SceneManager::FindFirst<MainMenuController>()->HideFrontMenu();
        SceneManager::FindFirst<HeroIntroductionController>()->OpenPlayerSelect();
      };
    }
  });
}

inline void LaunchWithRealBattle() {
  TakeShortCuts();
  SceneManager::Load("LoadingScene");
}

/// The real game from its first scene, but for an empty battle.
inline void Launch() {
  AssetStore::Current().AddScene("GameplayScene", R"({ "objects": [] })");
  LaunchWithRealBattle();
}

inline bool ShowsTitle() { return Shows("Play on this device"); }
inline bool ShowsLobby() { return Shows("Gather your crew"); }
inline bool IsInBattle() { return SceneManager::IsLoaded("GameplayScene"); }

inline UIPlayerCharacterJoin& Panel() { return *JoinPlayerNetworkController::instance->Panel(); }
inline UIPlayerCharacter& Card(int seat) { return *Panel().playerCharacterUI[seat]; }
inline std::string Countdown() { return Panel().GetObject().FindChild("Countdown")->Find<Label>()->GetText(); }
inline int HeroesOnSpot(int seat) {
  return Panel().GetObject().FindChild("Stage/Spot " + std::to_string(seat + 1))->ChildCount();
}

/// The heroes of this device's seated players.
inline std::vector<std::string> Crew() {
  std::vector<std::string> heroes;
  for (const auto& player : VariableGetter::GetActivePlayerDataSet()->items) heroes.push_back(player->usedCharacter());
  return heroes;
}

inline int HeroesOnTheFloor() { return SceneManager::FindAll<CharacterView>().Count(); }

inline bool ShowsConnecting() { return Shows("Looking for a room"); }

inline void SetKey(std::string_view name, bool isDown) { SetKeyDown(KeyByName(name), isDown); }

}  // namespace gearlock::road
