/*
 * Gives fixed asset paths to the events and variables of the main menu, so that sender and
 * listener meet by using the same getter.
 */
#pragma once
#include "game/core/AssetPath.h"

namespace gearlock {

/// Channels and choices of the main menu.
class MainMenuEventExtension {
 public:
  // clang-format off
  ASSET(GameEvent, GetMissionSelectionBeginTrigger, "EventTrigger/Main Menu/Trigger_MainMenu_MissionSelection_Begin");
  ASSET(GameEvent, GetSelectMissionEvent, "EventTrigger/Main Menu/Trigger_MainMenu_MissionSelection_Select");
  // State rather than a signal, unlike the events around it. The getter speaks of the selected
  // mission, the asset's path of the focused one.
  ASSET(MissionSingle, GetSelectedMission, "Variable/MainMenu/Variable_State_MainMenu_Focused_Mission");
  ASSET(StringsVariable, GetRelicBasket, "Variable/MainMenu/Variable_Relic_Basket");
  ASSET(GameEvent, GetTankSelectionBeginEvent, "EventTrigger/Main Menu/Trigger_MainMenu_TankSelection_Begin");
  ASSET(GameEvent, GetPlayerSelectStartEvent, "EventTrigger/Main Menu/Trigger_MainMenu_SelectPlayer_Start");
  ASSET(GameEvent, GetNewGameEvent, "EventTrigger/Main Menu/Trigger_MainMenu_NewGame");
  ASSET(GameEvent, GetTankSelectionBackEvent, "EventTrigger/Main Menu/Trigger_MainMenu_TankSelection_Back");
  // clang-format on
};

}  // namespace gearlock
