#pragma once
#include "game/core/AssetPath.h"

namespace gearlock {

/// Channels that start events on the world map.
class WorldMapEventExtension {
 public:
  // clang-format off
  ASSET(GameEventString, GetNPCStartEvent, "EventTrigger/WorldMap Event/Trigger_WorldEvent_NPC_Start");
  ASSET(GameEvent, GetGiftStartEvent, "EventTrigger/WorldMap Event/Trigger_WorldEvent_Gift_Start");
  ASSET(GameEvent, GetBadModifierStartEvent, "EventTrigger/WorldMap Event/Trigger_WorldEvent_BadModifier_Start");
  // clang-format on
};

}  // namespace gearlock
