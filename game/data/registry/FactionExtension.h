#pragma once
#include "game/core/AssetPath.h"

namespace gearlock {

class FactionData;

/// The factions, their modifiers and their power bars.
class FactionExtension {
 public:
  static Ref<FactionData> GetFaction(const std::string& factionName);
  /// In the order of GetAllFaction; none where a name has no faction.
  static List<Ref<FactionData>> GetAllFactionData();

  // clang-format off
  ASSET(StringsVariable, GetAllFaction, "Variable/Factions/Database_Faction");
  ASSET(VariableModifiers, GetFactionActiveModifier, "Variable/Modifiers/Variable_Modifiers_Active_Faction");
  ASSET(GameEventString, GetAddModifierTrigger, "EventTrigger/Faction/Trigger_Faction_SetModifier");
  ASSET(GameEventString, GetRemoveModifierTrigger, "EventTrigger/Faction/Trigger_Faction_RemoveModifier");
  ASSET(GameEvent, GetFactionBarStartTrigger, "EventTrigger/Faction/Trigger_FactionBar_Start");
  ASSET(GameEvent, GetFactionBarEndTrigger, "EventTrigger/Faction/Trigger_FactionBar_End");
  ASSET(GameEvent, GetFactionBarMilestoneGetTrigger, "EventTrigger/Faction/Trigger_FactionBar_Milestone_Get");
  ASSET(GameEvent, GetFactionBarMilestoneLostTrigger, "EventTrigger/Faction/Trigger_FactionBar_Milestone_Lost");
  // clang-format on

 private:
  static inline GameLocal<List<Ref<FactionData>>> _databaseFactionData;
};

}  // namespace gearlock
