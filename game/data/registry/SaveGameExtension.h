/*
 * Gives access to saved data by fixed asset paths. Each SAVED_IDS line makes two members: the
 * getter to call, and an AsStored path that leads to the same list without the clean-up. The
 * getter passes that path to WithoutEmptyIds, which loads the list, clears it of empty ids if it
 * hasn't done so yet, and returns it.
 */
#pragma once
#include "game/core/AssetPath.h"

namespace gearlock {

class SaveGameProgression;
class SaveGameStringsVariable;

// A saved list that loses its empty ids before anybody reads it.
#define SAVED_IDS(getter, path)                                                              \
  static Ref<SaveGameStringsVariable> getter() { return WithoutEmptyIds(getter##AsStored); } \
  ASSET(SaveGameStringsVariable, getter##AsStored, path)

/// What lasts between runs.
class SaveGameExtension {
 public:
  static Ref<SaveGameProgression> GetProgressionSave();

  // clang-format off
  SAVED_IDS(GetUnlockedHeroes, "Variable/Gamestate/Variable_State_Unlocked_Heroes");
  SAVED_IDS(GetUnlockedMapPattern, "Variable/Gamestate/Variable_State_Unlocked_MapPattern");
  SAVED_IDS(GetUnlockedEnemies, "Variable/Gamestate/Variable_State_Unlocked_Enemies");
  SAVED_IDS(GetUnlockedNPCs, "Variable/Gamestate/Variable_State_Unlocked_NPCs");
  SAVED_IDS(GetUnlockedProjectiles, "Variable/Gamestate/Variable_State_Unlocked_Projectiles");
  SAVED_IDS(GetUnlockedMapPieces, "Variable/Gamestate/Variable_State_Unlocked_Map_Pieces");
  SAVED_IDS(GetUnlockedBiomes, "Variable/Gamestate/Variable_State_Unlocked_Biomes");
  SAVED_IDS(GetUnlockedEngineParts, "Variable/Gamestate/Variable_State_Unlocked_Engine_Parts");
  SAVED_IDS(GetUnlockedEngines, "Variable/Gamestate/Variable_State_Unlocked_Engines");
  SAVED_IDS(GetUnlockedRelics, "Variable/Gamestate/Variable_State_Unlocked_Relics");
  SAVED_IDS(GetCompletedTutorial, "Variable/Gamestate/Variable_State_Completed_Tutorial");
  SAVED_IDS(GetCompletedMission, "Variable/Gamestate/Variable_State_Completed_Missions");
  // A list of its own, apart from the unlocked NPCs above.
  SAVED_IDS(GetDiscoveredNPCSave, "Variable/Gamestate/Variable_State_Discovered_NPC");

  // From here on the types aren't lists of strings, so these assets are handed out without the
  // clean-up.
  ASSET(SaveGameTreasureVariable, GetOpenedChests, "Variable/Gamestate/Variable_State_Opened_Treasure");
  ASSET(SaveGameFlagVariable, GetGameFlags, "Variable/Gamestate/Variable_State_Flags");
  ASSET(SaveGameStringIntegersVariable, GetAchievementSave, "Variable/Gamestate/Variable_State_Achievement");
  ASSET(SaveGameButtonMapping, GetButtonMappingSave, "Variable/Gamestate/Variable_State_Button_Mapping");
  // clang-format on

 private:
  // Takes the path and not the list, so that loading waits until a getter is called.
  static Ref<SaveGameStringsVariable> WithoutEmptyIds(const AssetPath<SaveGameStringsVariable>& path);

  // The lists already cleaned. An empty id that gets into one of them later stays there as long as
  // the list is remembered here.
  static inline GameLocal<List<Ref<SaveGameStringsVariable>>> _cleanedLists;
};

#undef SAVED_IDS

}  // namespace gearlock
