/*
 * Gathers the research station's shared assets by fixed path: events for purchases and list
 * changes, two sets of rules and two integer settings. The integer variables are private, so
 * callers outside get their current numbers through the static getters and can't change them from
 * here.
 */
#pragma once
#include "game/core/AssetPath.h"

namespace gearlock {

/// Channels, rules and settings of the research station.
class ResearchExtension {
 public:
  static int GetItemMaxCount();
  static int GetTargetSection();

  // clang-format off
  ASSET(GameEvent, GetBuyEvent, "EventTrigger/Research/Trigger_Research_Buy");
  ASSET(GameEvent, GetSeenEvent, "EventTrigger/Research/Trigger_Research_Seen");
  ASSET(GameEvent, GetListUpdatedEvent, "EventTrigger/Research/Trigger_Research_List_Updated");
  ASSET(GameEvent, GetBuyProjectileEvent, "EventTrigger/Research/Trigger_Research_Unlock_Projectile");
  // A separate asset from the plain event above, and one that can carry a string. A listener has
  // to choose the one that is raised.
  ASSET(GameEventString, GetBuyProjectileEventString, "EventTrigger/Research/Trigger_String_Research_Unlock_Projectile");
  ASSET(GameEvent, GetBuyMachineEvent, "EventTrigger/Research/Trigger_Research_Unlock_Machine");
  ASSET(GameEventString, GetBuyMachineEventString, "EventTrigger/Research/Trigger_String_Research_Unlock_Machine");
  ASSET(GameEvent, GetBuyModEvent, "EventTrigger/Research/Trigger_Research_Unlock_Mod");
  ASSET(GameEventString, GetBuyModEventString, "EventTrigger/Research/Trigger_String_Research_Unlock_Mod");
  // Engines have just the plain event, with no string twin as for projectiles, machines and mods.
  ASSET(GameEvent, GetBuyEngineEvent, "EventTrigger/Research/Trigger_Research_Unlock_Engine");
  ASSET(GameEvent, GetBuyNotificationClosedEvent, "EventTrigger/Research/Trigger_Research_Buy_Notification_Closed");
  ASSET(ScriptableRules, GetResearchUnlockRule, "Global Rules/Rules_Research");
  ASSET(ScriptableRules, GetExpeditionUnlockRule, "Global Rules/Rules_Expedition");
  // clang-format on

 private:
  // clang-format off
  ASSET(IntVariable, ShowCount, "Variable/Research/Variable_Research_ShowCount");
  ASSET(IntVariable, TargetSection, "Variable/Research/Variable_Research_TargetSection");
  // clang-format on
};

}  // namespace gearlock
