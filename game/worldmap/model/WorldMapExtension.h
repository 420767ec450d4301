/*
 * Gives the world map's code one place from which to reach shared state and event channels, so
 * that users need not refer to each other. Each ASSET line ties an accessor to a type and an asset
 * path. The paths are plain strings, so moving or renaming an asset means changing its line here
 * too. TankPosition builds on the first accessor and spares callers the check for a missing tank.
 */
#pragma once
#include <optional>

#include "game/core/AssetPath.h"

namespace gearlock {

/// The world map's shared variables and channels.
class WorldMapExtension {
 public:
  /// Of the players' tank; nothing while there is no map.
  static std::optional<Vector3> TankPosition();

  // clang-format off
  ASSET(GameObjectVariable, GetWorldTankVariable, "Variable/World/Variable_World_Tank");
  ASSET(RectVariable, GetCurrentWorldZoomBoundary, "Variable/World/Variable_World_CurrentZoomBoundary");
  ASSET(RuntimeSetGameobject, GetActiveWorldCursorSet, "Variable/World/Variable_World_ActiveCursor");
  ASSET(IntVariable, GetCurrentFinishedGeneratedSectionCount, "Variable/Gamestate/Variable_State_FinishedGeneratedSectionCount");
  ASSET(StringVariable, GetCurrentBiomeVariable, "Variable/Gamestate/Variable_State_CurrentBiome");
  ASSET(StringVariable, GetCurrentMapName, "Variable/Gamestate/Variable_State_CurrentWorldMapName");
  ASSET(IntVariable, GetWorldEventState, "Variable/Gamestate/Variable_State_WorldEventState");
  // From here on the assets are event channels, not stored values: code has to listen before the
  // raise to hear it.
  ASSET(GameEvent, GetWorldEnterStartTrigger, "EventTrigger/WorldMap Event/WorldMap Start Animation/Trigger_WorldStart_Anim_Start");
  ASSET(GameEvent, GetWorldEnterEndTrigger, "EventTrigger/WorldMap Event/WorldMap Start Animation/Trigger_WorldStart_Anim_End");
  // Unlike the channels around it, this one carries a bool.
  ASSET(GameEventBool, GetWorldTankMove, "EventTrigger/WorldMap Event/Trigger_World_Tank_Move");
  ASSET(GameEvent, GetEventBeginTrigger, "EventTrigger/WorldMap Event/Trigger_World_Event_Begin_Execute");
  ASSET(GameEvent, GetEndAnimationFinishTrigger, "EventTrigger/WorldMap Event/Trigger_World_Mission_Animation_End");
  ASSET(GameEvent, GetFinalEndingTrigger, "EventTrigger/WorldMap Event/Trigger_World_Ending");
  ASSET(GameEvent, GetTankIntroStartTrigger, "EventTrigger/Tank Intro/Trigger_TankIntro_RequestStart");
  ASSET(GameEvent, GetTankIntroEndTrigger, "EventTrigger/Tank Intro/Trigger_TankIntro_End");
  // clang-format on
};

}  // namespace gearlock
