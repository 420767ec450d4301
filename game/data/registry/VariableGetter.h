/*
 * Gives the rest of the game one place to reach shared assets, so that paths aren't repeated at
 * each use. Assets with a fixed path get an ASSET getter without arguments; those whose path
 * depends on a name or an id get a function that builds it. GetGlobalVariable serves paths put
 * together by the caller and checks the class of what it finds. Two kinds of path are in use: the
 * folder constants include the leading Game/, and the ASSET paths leave it out, so they can't be
 * swapped.
 */
#pragma once
#include "game/core/AssetPath.h"

namespace gearlock {

// Declaring the names is enough here because the getters return references to them. Code that uses
// the object itself has to include the type's own header.
class DebuffHazardManager;
class DifficultyScaleSettingVariable;
class FloatVariable;
class GameCharacterVariable;
class GameEvent;
class IntVariable;
class ItemResourceData;
class ModifierData;
class NPCData;
class PlayerDataVariable;
class StringsVariable;
class TankVariable;

/// Where the shared data assets are found. A getter gives none when its asset is missing.
class VariableGetter {
 public:
  // For paths that are put together at run time.
  static inline const std::string VARIABLE_FOLDER = "Game/Variable";
  // Built from VARIABLE_FOLDER, which therefore has to stay declared above it: these strings are
  // initialised in the order they are written. The result is "Game/Variable/Gamestate".
  static inline const std::string GAME_STATE_FOLDER = VARIABLE_FOLDER + "/Gamestate";
  static inline const std::string WORLD_FOLDER = VARIABLE_FOLDER + "/World";
  // Lies below VARIABLE_FOLDER and not below TRIGGER_FOLDER, because the battle's events are
  // stored among its variables. GetEventTrigger can't reach them.
  static inline const std::string TRIGGER_BATTLE_FOLDER = VARIABLE_FOLDER + "/Tank Battle";
  static inline const std::string TRIGGER_FOLDER = "Game/EventTrigger";
  // Gives "Game/EventTrigger/WorldMap Event". The space is part of the folder's name.
  static inline const std::string TRIGGER_WORLD_FOLDER = TRIGGER_FOLDER + "/WorldMap Event";
  // Holds just the last part, unlike the constants above. A caller has to put VARIABLE_FOLDER and
  // a slash before it, which gives "Game/Variable/Startstate".
  static inline const std::string STARTING_STATE_FOLDER = "Startstate";  // below VARIABLE_FOLDER
  static inline const std::string ALL_DATA_FOLDER = "AllData";           // below VARIABLE_FOLDER

  /// By a whole path, root included. A data asset of another class at that path is an error.
  template <class T>
  static Ref<T> GetGlobalVariable(const std::string& path) {
    // T has to be a complete type where this is called, since its StaticClass is needed. The class
    // is checked before the cast, so a wrong asset is reported there and doesn't merely turn up as
    // a failed cast. A missing asset goes through as none.
    return LoadExpecting(path, T::StaticClass()).template As<T>();
  }
  /// By its path below TRIGGER_FOLDER.
  static Ref<GameEvent> GetEventTrigger(const std::string& eventName);

  // The name is the asset's own name below Variable/NPC, so it has to match exactly.
  static Ref<NPCData> GetHero(const std::string& heroName);
  // Player ids count from 1.
  static Ref<PlayerDataVariable> GetPlayerData(int id);
  // Id 1 leads to "Variable/Player/Player1GameChar".
  static Ref<GameCharacterVariable> GetPlayer(int id);
  static Ref<IntVariable> GetPlayerHealth(int id);
  // A separate asset from the current health. Setting one doesn't adjust or limit the other here.
  static Ref<IntVariable> GetPlayerMaxHealth(int id);
  // The name goes into the middle of the asset's name: "Slow" gives "Variable_Slow_Duration" in
  // Variable/Modifiers/Object.
  static Ref<FloatVariable> GetModifierDuration(const std::string& modifierName);
  static Ref<FloatVariable> GetModifierCooldown(const std::string& modifierName);
  /// The component of a template.
  static Ref<DebuffHazardManager> GetHazardManager(const std::string& buffName);

  /// The default tank when the selected name is unknown.
  static Ref<TankVariable> GetTankSelectionCurrent();
  /// The players' own, then those of factions that are not among them.
  static List<Ref<ModifierData>> GetAllActiveModifier();
  /// Filled anew with the names of all cutscenes.
  static Ref<StringsVariable> GetCutsceneDatabase();
  // Takes the override name when one is set and the default name otherwise, then looks it up in
  // GetProjectileDatabase.
  static Ref<ItemResourceData> GetTankAIDefaultProjectile();
  // Only passes the call on to the class of the same name, so that callers find it beside the
  // other shared assets.
  static Ref<DifficultyScaleSettingVariable> GetDefaultDifficultyScaleSetting();

  // clang-format off
  ASSET(GameEventBool, GetMarkMissionFinishedTrigger, "EventTrigger/WorldMap Event/Trigger_World_MarkMissionFinished");
  ASSET(GameEvent, GetSectionEndTrigger, "EventTrigger/WorldMap Event/Trigger_World_SectionEnd");
  // Enabling and disabling are two channels. A listener that follows the view's state needs both.
  ASSET(GameEvent, GetWoldMapViewEnabledTrigger, "EventTrigger/WorldMap Event/Trigger_World_ViewEnabled");
  ASSET(GameEvent, GetWoldMapViewDisabledTrigger, "EventTrigger/WorldMap Event/Trigger_World_ViewDisabled");
  ASSET(GameEvent, GetGoodModifierTrigger, "EventTrigger/WorldMap Event/Trigger_World_GetGoodModifier");
  // Not the same channel as GetBadModifierStartEvent in WorldMapEventExtension, which has an asset
  // of its own.
  ASSET(GameEvent, GetBadModifierTrigger, "EventTrigger/WorldMap Event/Trigger_World_GetBadModifier");
  ASSET(GameEvent, GetWorldEndTrigger, "EventTrigger/WorldMap Event/Trigger_World_WorldEnd");
  // Its asset name starts with Trigger_Mission and not with Trigger_World like its neighbours, so
  // it can't be derived from their pattern.
  ASSET(GameEvent, GetMissionPreloadTrigger, "EventTrigger/WorldMap Event/Trigger_Mission_PreloadAsset");
  ASSET(GameEventTransform, GetPlayerEnterBossAreaTrigger, "EventTrigger/WorldMap Event/Trigger_World_Boss_Area_Enter");
  ASSET(GameEvent, GetOnEnterIntersectionTrigger, "EventTrigger/WorldMap Event/Trigger_World_Intersection_Enter");
  ASSET(GameEvent, GetOnExitIntersectionTrigger, "EventTrigger/WorldMap Event/Trigger_World_Intersection_Exit");
  // The two directions and the general GetPassItemEvent are three separate assets. Nothing here
  // makes one raise another.
  ASSET(GameEvent, GetPassItemFromTankEvent, "EventTrigger/WorldMap Event/Trigger_World_PassItemFromTank");
  ASSET(GameEvent, GetPassItemToTankEvent, "EventTrigger/WorldMap Event/Trigger_World_PassItemToTank");
  ASSET(GameEvent, GetPassItemEvent, "EventTrigger/WorldMap Event/Trigger_World_PassItem");

  // The asset says Set where the getter says Add. The enemy's counterpart,
  // GetEnemySetModifierTrigger, uses Set in both.
  ASSET(GameEventString, GetAddModifierTrigger, "EventTrigger/Trigger_GameplayEvent_SetModifier");
  ASSET(GameEventString, GetRemoveModifierTrigger, "EventTrigger/Trigger_GameplayEvent_RemoveModifier");
  ASSET(GameEventString, GetPlayCutsceneTrigger, "EventTrigger/Trigger_Cutscene_Play");
  // Clearing at one stroke has a channel for the enemy only. For the other side this class offers
  // just adding and removing.
  ASSET(GameEvent, GetEnemyClearModifierTrigger, "EventTrigger/Trigger_GameplayEvent_ClearEnemyModifier");
  ASSET(GameEventString, GetEnemySetModifierTrigger, "EventTrigger/Trigger_GameplayEvent_SetEnemyModifier");
  ASSET(GameEventString, GetEnemyRemoveModifierTrigger, "EventTrigger/Trigger_GameplayEvent_RemoveEnemyModifier");
  ASSET(GameEvent, GetAllyTankInitializedTrigger, "EventTrigger/Trigger_AllyTankInitialized");
  ASSET(GameEvent, GetEnemyTankInitializedTrigger, "EventTrigger/Trigger_EnemyTankInitialized");
  ASSET(GameEvent, GetOpenGateTrigger, "EventTrigger/Trigger_Gate_Open");
  ASSET(GameEvent, GetCloseGateTrigger, "EventTrigger/Trigger_Gate_Close");

  ASSET(GameEventBool, GetMidAirWarningEvent, "EventTrigger/Gameplay/Trigger_Gameplay_Warning");
  // The forced variant below has a different event type, so a handler written for one doesn't
  // automatically fit the other.
  ASSET(GameEvent, GetSpawnEnemyFromBufferTrigger, "EventTrigger/Gameplay/Trigger_Gameplay_SpawnEnemyFromBuffer");
  ASSET(GameEventBool, GetSpawnEnemyFromBufferForceTrigger, "EventTrigger/Gameplay/Trigger_Gameplay_SpawnEnemyFromBufferForced");
  ASSET(GameEvent, GetGameplayStartTrigger, "EventTrigger/Gameplay/Trigger_Gameplay_Start");
  // The dots and brackets belong to the asset's name, as does "(ready)" in the next one. They have
  // to stay exactly as they are for the asset to be found.
  ASSET(GameEvent, GetGameplayStartCountdown1, "EventTrigger/Gameplay/Trigger_Gameplay_StartCountdown1(...)");
  ASSET(GameEvent, GetGameplayStartCountdown2, "EventTrigger/Gameplay/Trigger_Gameplay_StartCountdown2(ready)");
  ASSET(GameEvent, GetPlayerSpawnTrigger, "EventTrigger/Gameplay/Trigger_Gameplay_Player_Spawn");
  // Throwing, cancelling, winding up and changing the target cell each have their own channel, so
  // a listener to this one hears nothing of the other three.
  ASSET(GameEvent, GetPlayerThrowTrigger, "EventTrigger/Gameplay/Trigger_Gameplay_ThrowObject");
  ASSET(GameEvent, GetPlayerThrowCancelTrigger, "EventTrigger/Gameplay/Trigger_Gameplay_ThrowObject_Cancel");
  ASSET(GameEvent, GetPlayerThrowWindupTrigger, "EventTrigger/Gameplay/Trigger_Gameplay_ThrowObject_Windup");
  ASSET(GameEvent, GetPlayerThrowTargetGridChangeTrigger, "EventTrigger/Gameplay/Trigger_Gameplay_ThrowObject_TargetGridChange");
  ASSET(GameEvent, GetMonsterAttackEvent, "EventTrigger/Gameplay/Trigger_Gameplay_Monster_Attack");
  ASSET(GameEvent, GetMonsterSpawnIndicatorShowedEvent, "EventTrigger/Gameplay/Trigger_Gameplay_Monster_SpawnIndicatorShow");
  // Spawning and dying share an event type of their own, while the attack and hit events around
  // them are plain GameEvents.
  ASSET(GameEventEnemyBehavior, GetMonsterSpawnEvent, "EventTrigger/Gameplay/Trigger_Gameplay_Monster_Spawn");
  ASSET(GameEventEnemyBehavior, GetMonsterDieEvent, "EventTrigger/Gameplay/Trigger_Gameplay_Monster_Die");
  ASSET(GameEvent, GetMonsterHitEvent, "EventTrigger/Gameplay/Trigger_Gameplay_HitMonster");
  ASSET(GameEvent, GetObjectHitEvent, "EventTrigger/Gameplay/Trigger_Gameplay_HitObject");
  // The grab, the attempt and the success are three assets. Choose by the asset's name, since the
  // getters differ by one word only.
  ASSET(GameEvent, GetGrabObjectEvent, "EventTrigger/Gameplay/Trigger_Gameplay_GrabObject");
  ASSET(GameEvent, GetGrabObjectAttemptEvent, "EventTrigger/Gameplay/Trigger_Gameplay_GrabObject_Attempt");
  ASSET(GameEvent, GetGrabObjectSuccessEvent, "EventTrigger/Gameplay/Trigger_Gameplay_GrabObject_Success");
  // Start and end come as a pair of channels. Whatever is begun on the first has to be ended on
  // the second.
  ASSET(GameEvent, GetGrabChanellingStartEvent, "EventTrigger/Gameplay/Trigger_Gameplay_GrabObject_ChanellingStart");
  ASSET(GameEvent, GetGrabChanellingEndEvent, "EventTrigger/Gameplay/Trigger_Gameplay_GrabObject_ChanellingEnd");
  ASSET(GameEvent, GetDropObjectHeavyEvent, "EventTrigger/Gameplay/Trigger_Gameplay_DropObject_Heavy");
  ASSET(GameEvent, GetObjectReflected, "EventTrigger/Gameplay/Trigger_Gameplay_ObjectReflected");
  ASSET(GameEvent, GetConnectedObjectEvent, "EventTrigger/Gameplay/Trigger_Gameplay_ConnectedObject");
  ASSET(GameEvent, GetRotatedObjectEvent, "EventTrigger/Gameplay/Trigger_Gameplay_RotatedObject");
  // Leads to the Scrap_Reloaded asset. The similarly named GetScrapAbsorbedTrigger leads to
  // Scrap_Absorbed, so the two must not be exchanged.
  ASSET(GameEvent, GetAbsorbedScrapTrigger, "EventTrigger/Gameplay/Trigger_Gameplay_Scrap_Reloaded");
  ASSET(GameEvent, GetDodgeHit, "EventTrigger/Gameplay/Trigger_Gameplay_Dodge_Hit");
  // The plain collision and the two graded ones are separate channels. This class doesn't say
  // whether a graded one comes with the plain one.
  ASSET(GameEvent, GetProjectileCollideEvent, "EventTrigger/Gameplay/Trigger_Gameplay_Projectile_Collide");
  ASSET(GameEvent, GetProjectileCollideEffectiveEvent, "EventTrigger/Gameplay/Trigger_Gameplay_Projectile_CollideSuperEffective");
  ASSET(GameEvent, GetProjectileCollideNotEffectiveEvent, "EventTrigger/Gameplay/Trigger_Gameplay_Projectile_CollideNotEffective");
  // The asset speaks of an item's fall. Dropping a heavy object has its own channel in
  // GetDropObjectHeavyEvent.
  ASSET(GameEvent, GetItemDroppedTrigger, "EventTrigger/Gameplay/Trigger_Gameplay_Item_Fall");
  ASSET(GameEvent, GetRandomSpawnTrigger, "EventTrigger/Gameplay/Trigger_Gameplay_Monster_Random_Spawn");
  ASSET(GameEvent, GetScrapSpawnTrigger, "EventTrigger/Gameplay/Trigger_Gameplay_Scrap_Spawn");
  ASSET(GameEvent, GetScrapAbsorbedTrigger, "EventTrigger/Gameplay/Trigger_Gameplay_Scrap_Absorbed");

  ASSET(GameEvent, GetPopUpOpenTrigger, "EventTrigger/UI/Trigger_Request_Popup_Open");

  // Closing, opening and changing are separate, so a listener can react to a changed mapping
  // without waiting for the screen to close.
  ASSET(GameEvent, GetInputMappingUIClosedEvent, "EventTrigger/UI/Remapping/Trigger_Remapping_Closed");
  ASSET(GameEvent, GetInputMappingUIOpenEvent, "EventTrigger/UI/Remapping/Trigger_Remapping_Open");
  ASSET(GameEvent, GetInputMappingChangedEvent, "EventTrigger/UI/Remapping/Trigger_Remapping_Changed");

  ASSET(GameEvent, GetLanguageChangeTrigger, "EventTrigger/Language/Trigger_Language_Changed");

  // The Gamestate variables are shared by all who load them. A value written in one place is what
  // the others read next.
  ASSET(IntVariable, GetCurrentWorldMapTileType, "Variable/Gamestate/Variable_State_CurrentWorldMapTile");
  ASSET(BoolVariable, GetIsDifficultyScaleEnemyAI, "Variable/Gamestate/Variable_State_IsDifficultyScaleEnemyAI");
  ASSET(MissionSingle, GetCurrentMission, "Variable/Gamestate/Variable_State_Current_Mission");
  // The getter says ID and the asset says index. It is a whole number, unlike the biome's id,
  // which is a string.
  ASSET(IntVariable, GetCurrentSectionID, "Variable/Gamestate/Variable_State_SectionIndex");
  // The offset and the remaining time are two variables, and changing one doesn't recalculate the
  // other.
  ASSET(FloatVariable, GetCurrentEnemyPatternWaiterTimeOffset, "Variable/Gamestate/Variable_State_CurrentEnemyPatternWaiterTimeOffset");
  ASSET(FloatVariable, GetCurrentEnemyPatternWaiterTimeRemaining, "Variable/Gamestate/Variable_State_CurrentEnemyPatternWaiterTimeRemaining");
  ASSET(IntVariable, GetCurrentMoneyVariable, "Variable/Gamestate/Variable_State_Money");

  // The current biome and GetNextBiome are held apart, so setting the next one leaves this one as
  // it is.
  ASSET(StringVariable, GetCurrentBiomeID, "Variable/World/Variable_World_CurrentBiome");
  ASSET(WorldMapCellVariable, GetWorldMapData, "Variable/World/WorldMapHexesData");
  ASSET(Vector3IntVariable, GetTankPosition, "Variable/World/WorldMapTankPositionData");
  ASSET(WorldMapSectionDatabase, GetSectionDatabase, "Variable/World/Database_WorldMap_Section");
  ASSET(StringVariable, GetNextBiome, "Variable/World/Variable_World_NextBiome");
  ASSET(WorldEventDatabase, GetWorldEventDatabase, "Variable/World/Database_WorldEvent");
  // Names the current character only. To get one by name, use GetHero.
  ASSET(NPCDataVariable, GetCurrentNPCVariable, "Variable/World/NPC_Variable_Current");

  ASSET(ProjectileScrapSet, GetProjectileScrapSetOnHeld, "Variable/Tank Battle/ProjectileScrapSet_Held");
  ASSET(RectVariable, GetTankProjectileArea, "Variable/Tank Battle/TankProjectileArea");
  // These shot events are stored under Variable/Tank Battle, the folder that TRIGGER_BATTLE_FOLDER
  // names. They are reached through these getters and not through GetEventTrigger.
  ASSET(GameEventTankShoot, GetEventTankAllyGetShot, "Variable/Tank Battle/TankAllyGetShot");
  ASSET(GameEventTankShoot, GetEventTankEnemyGetShot, "Variable/Tank Battle/TankEnemyGetShot");
  // The asset names from here on contain spaces, unlike the two above.
  ASSET(GameEventTankShoot, GetEventAllyShoot, "Variable/Tank Battle/Tank Ally Shoot Event");
  ASSET(GameEventTankShoot, GetEventEnemyShoot, "Variable/Tank Battle/Tank Enemy Shoot Event");
  ASSET(GameEventItemResInstanceData, GetEventAllyCreateProjectile, "Variable/Tank Battle/Tank Ally Spawn Projectile");
  ASSET(GameEventItemResInstanceData, GetEventEnemyCreateProjectile, "Variable/Tank Battle/Tank Enemy Spawn Projectile");
  ASSET(GameEvent, GetEnemyStompEvent, "Variable/Tank Battle/Tank Enemy Stomp Event");

  // Its list is read through projectiles(), which first drops the destroyed ones. Positions in the
  // list may therefore shift between two calls.
  ASSET(TankBattleVariable, GetOnAirProjectiles, "Variable/Projectile/Variable_OnAir_Projectiles");
  ASSET(ItemResDataBankVar, GetCurrentCurrentProjectileBank, "Variable/Projectile/Variable_Current_Projectile");
  // GetTankAIDefaultProjectile looks up its chosen name here.
  ASSET(ProjectileDatabase, GetProjectileDatabase, "Variable/Projectile/Database_Projectile");

  // Supplies the first part of GetAllActiveModifier, ahead of the factions' modifiers. The enemy's
  // list below isn't included there.
  ASSET(VariableModifiers, GetAllyActiveModifier, "Variable/Modifiers/Variable_Modifiers_Ally_Active");
  ASSET(VariableModifiers, GetEnemyActiveModifier, "Variable/Modifiers/Variable_Modifiers_Enemy_Active");
  // Its pairs are edited in place through Value(), and doing so raises no event.
  ASSET(VariableListStringInt, GetPlayedStageModifier, "Variable/Modifiers/Variable_Modifier_Played");

  ASSET(DifficultyVariable, GetDifficultyData, "Variable/Difficulty/Variable_Difficulty_Data");
  ASSET(DifficultyDistributionSettingVariable, GetDefaultDificultyDistributionSetting, "Variable/Difficulty/Variable_DifficultyDistributionSetting_Default");

  ASSET(GameplayQueryResult, GetEventLastResult, "Variable/GameplayEvent/Variable_GameplayEvent_LastResult");
  ASSET(FloatVariable, GetGameplayWinLoseAnimationDuration, "Variable/GameplayEvent/Gameplay_WinLose_AnimationDuration");

  ASSET(FloatVariable, GetCurrentConveyorBeltSpeed, "Variable/ConveyorBelt/Variable_ConveyorBeltSpeed");
  ASSET(FloatVariable, GetDefaultItemLoadDuration, "Variable/ConveyorBelt/Variable_TimeToLoad0SpeedItem");

  ASSET(InputMappingDatabase, GetInputMappingDatabase, "Variable/Input Mapping/Database_Input_Mapping");

  // Holds the characters in play, whereas GetPlayer finds the asset of one player by id.
  ASSET(CharacterSet, GetActiveGameCharacterSet, "Variable/Player/ActiveGameCharacterSet");
  ASSET(PlayerDataSet, GetActivePlayerDataSet, "Variable/Player/ActivePlayerDataSet");

  ASSET(StateDatabase, GetStateDatabase, "Variable/AI/Database_State");
  ASSET(PatternDatabase, GetPatternDatabase, "Variable/AI/Database_Pattern");
  ASSET(TankAIPattern, GetTankAIDefaultPattern, "Variable/AI/AI_DefaultPattern");
  ASSET(TankAIState, GetTankAIDefaultState, "Variable/AI/AI_DefaultState");

  // The biome database is stored under the name of map pieces, so a search for "Biome" among the
  // assets doesn't find it.
  ASSET(MapPieceDatabase, GetBiomeDatabase, "Variable/Global/Database_Map_Piece");
  ASSET(EngineDatabase, GetEngineDatabase, "Variable/Global/Database_Engine");

  ASSET(ActiveHeroData, GetCurrentHero, "Variable/Hero/Ally Hero");

  // The selected and the hovered tile are separate variables of the same type.
  ASSET(CellModelVariable, GetWorldEditorSelectedTile, "Variable/Editor/Variable_WorldEditor_SelectedGrid");
  ASSET(IntVariable, GetWorldEditorCurrentDecorationIndex, "Variable/Editor/Variable_WorldEditor_CurrentDecorationIdx");
  ASSET(CellModelVariable, GetWorldEditorHoveredTile, "Variable/Editor/Variable_WorldEditor_HoveredGrid");

  // Its subscribers hear of Add and Empty. Clear drops them, so Empty is the one to use for a
  // reset they should survive.
  ASSET(StringsVariable, GetAllRelics, "Variable/AllData/Variable_All_Relics");

  // The sets from here on lie in RuntimeSets, which none of the folder constants above covers.
  ASSET(GrabableAbsorberSet, GetGrabableAbsorberSetActive, "RuntimeSets/GrabableAbsorberSet_Active");
  ASSET(ConveyorBeltSet, GetAllConveyorBeltSet, "RuntimeSets/ConvBeltSet_All");
  // A set of its own beside the one with all belts. Membership in one says nothing about the
  // other.
  ASSET(ConveyorBeltSet, GetConveyorBeltSetOnHeld, "RuntimeSets/ConvBeltSet_Grabable_OnHeld");
  // Its Add goes through a helper that puts an object in once, so registering an object again is
  // harmless.
  ASSET(TankEnvironmentSet, GetTankEnvironmentSet, "RuntimeSets/TankEnvironmentSet");
  // clang-format on

 private:
  // Not a template, so the class check stays in the source file and including files needn't know
  // ExpectClass.
  static Ref<DataAsset> LoadExpecting(const std::string& path, const Class& kind);

  // clang-format off
  ASSET(StringsVariable, CutsceneNames, "Variable/World/Database_Cutscenes");
  ASSET(StringVariable, DefaultTrashName, "Variable/Tank Battle/Variable_Battle_Trash_Default");
  // An empty value means no override, and DefaultTrashName applies.
  ASSET(StringVariable, OverrideTrashName, "Variable/Tank Battle/Variable_Battle_Trash_Override");
  // clang-format on
};

}  // namespace gearlock
