// What rules can ask about. Only content names these classes, so they have no header.
#include "game/character/Crew.h"
#include "game/core/observable/Variables.h"
#include "game/core/rules/GameplayEventController.h"
#include "game/core/util/HashCode.h"
#include "game/data/definitions/MissionSingle.h"
#include "game/data/definitions/NPCData.h"
#include "game/data/definitions/TankBattleHistory.h"
#include "game/data/definitions/WorldEventDatabase.h"
#include "game/data/registry/GameplayExtension.h"
#include "game/data/registry/GlobalConstant.h"
#include "game/data/registry/ItemResDataBankVar.h"
#include "game/data/registry/ModifierExtension.h"
#include "game/data/registry/PlayerDataSet.h"
#include "game/data/registry/QuestJournalVariable.h"
#include "game/data/registry/SaveGameExtension.h"
#include "game/data/registry/StringsVariable.h"
#include "game/data/registry/VariableGetter.h"
#include "game/data/save/GameResultData.h"
#include "game/data/save/SaveGameFactionPowerVariable.h"
#include "game/data/save/SaveGameFlagVariable.h"
#include "game/data/save/SaveGameProgression.h"
#include "game/data/save/SaveGameShopVariable.h"
#include "game/data/save/SaveGameStringsVariable.h"
#include "game/gameplay/items/ItemResourceData.h"
#include "game/modifier/ModifierData.h"
#include "game/modifier/VariableModifiers.h"
#include "game/session/Role.h"
#include "game/stage/GameStageData.h"
#include "game/stage/StageDataVariable.h"
#include "game/worldmap/model/WorldMapECellType.h"

// A getter with no, one or two fields. The body of its `Measure` follows.
#define GETTER(Name) GETTER_CLASS(Name, )
// The field's name goes to the member and to FIELDS alike, so the two cannot drift apart. The
// braces give it an empty start: a bool is false, a number zero.
#define GETTER_1(Name, Type, field) GETTER_CLASS(Name, Type field{};, field)
#define GETTER_2(Name, TypeA, a, TypeB, b) GETTER_CLASS(Name, TypeA a{}; TypeB b{};, a, b)
// One that asks about the current mission, and logs that mission's id when it is tried.
#define MISSION_GETTER(Name) \
  GETTER_CLASS(              \
      Name, void TryExecute() override { LogCurrentMission(); })
// Ends with the head of Measure, so that the braces written after the macro become its body.
// `members` is a single macro argument and can hold no bare comma; MISSION_GETTER uses the same
// slot for a method. The field names are the variadic rest, and __VA_OPT__ leaves out the FIELDS
// call when there are none.
#define GETTER_CLASS(Name, members, ...)              \
  class Name : public GameplayEventValueGetter {      \
    ENGINE_CLASS(Name, GameplayEventValueGetter)      \
    double Measure() override;                        \
    members                                           \
  };                                                  \
  DESCRIBE(Name) { __VA_OPT__(FIELDS(__VA_ARGS__);) } \
  double Name::Measure()

namespace gearlock {
namespace {

/// The asset that content gave the getter, else the game's own.
template <class T, class Find>
Ref<T> Or(const Ref<T>& given, const Find& find) {
  // `find` is called only when nothing was given, so a getter with an asset of its own does not
  // look up the fallback.
  return given ? given : find();
}

// Null both when no mission is current and when the current one holds no data, so callers have a
// single case to test.
Shared<MissionData> CurrentMission() {
  const Ref<MissionSingle> current = VariableGetter::GetCurrentMission();
  return current ? current->Mission : nullptr;
}

void LogCurrentMission() {
  if (const Shared<MissionData> mission = CurrentMission()) Logger::Log(mission->MissionID());
}

/// The place of the world event under way among all of them; negative while there is none.
int WorldEventState(const Ref<IntVariable>& given, const std::string& folder) {
  // The fallback needs an asset of this name in the folder, because its value is read straight
  // away.
  return Or(given, [&] { return AssetStore::Load<IntVariable>(folder + "/Variable_State_WorldEventState"); })->Value();
}

}  // namespace

// Any variable.

GETTER_1(GameplayEventGetBool, Ref<BoolVariable>, _boolVariable) { return _boolVariable && _boolVariable->Value(); }

// An unset variable reads as 0, the same as a variable that holds 0.
GETTER_1(GameplayEventGetInt, Ref<IntVariable>, _intVariable) { return _intVariable ? _intVariable->Value() : 0; }

// Measure returns a number, so a text is answered by its hash. 0 stands for an unset variable.
GETTER_1(GameplayEventGetString, Ref<StringVariable>, _stringVariable) {
  return _stringVariable ? HashCode::GetDoubleHashCode(_stringVariable->Value()) : 0;
}

// TemporaryValue serves as the asset's path here. The answer -1 means that nothing was loaded,
// which keeps it apart from the 0 of an empty list.
GETTER(GameplayEventGetStringsCount) {
  const auto strings = AssetStore::Load<StringsVariable>(TemporaryValue());
  return strings ? strings->Values.Count() : -1;
}

// Leaves one entry out of the count. With 5 unlocked and _leftOut among them the result is 5 - 1 =
// 4; if it is not among them, 5 - 0 = 5.
GETTER_2(GameplayEventGetSaveStringCount, Ref<SaveGameStringsVariable>, _targetSaveData, std::string, _leftOut) {
  return _targetSaveData->UnlockedData.Count() - _targetSaveData->IsUnlocked(_leftOut);
}

// What lasts between runs.

GETTER_1(GameplayEventGetAllTimeLose, Ref<IntVariable>, _allTimeLoseVariable) {
  // A variable set by content wins over the saved total, even when its value is 0.
  return _allTimeLoseVariable ? _allTimeLoseVariable->Value() : SaveGameProgression::Get()->Data().AllTimeLose;
}

GETTER_1(GameplayEventGetAllTimeWin, Ref<IntVariable>, _allTimeWinVariable) {
  return _allTimeWinVariable ? _allTimeWinVariable->Value() : SaveGameProgression::Get()->Data().AllTimeWin;
}

GETTER(GameplayEventGetFlag) { return SaveGameExtension::GetGameFlags()->GetFlag(TemporaryValue()); }

GETTER(GameplayEventGetMissionCompleted) {
  return SaveGameExtension::GetCompletedMission()->IsUnlocked(TemporaryValue());
}

GETTER(GameplayEventGetTutorialCompleted) {
  return SaveGameExtension::GetCompletedTutorial()->IsUnlocked(TemporaryValue());
}

GETTER(GameplayEventGetResearchItemCount) { return SaveGameShopVariable::Get()->Values.Count(); }

// Looks up the power of the faction that TemporaryValue names. With IsMilestoneIndex set, that
// power is turned into its milestone before it is returned.
GETTER_1(GameplayEventGetFactionPower, bool, IsMilestoneIndex) {
  const Ref<SaveGameFactionPowerVariable> powers = SaveGameFactionPowerVariable::Get();
  const int power = powers->GetFactionPower(TemporaryValue());
  return IsMilestoneIndex ? double{powers->GetMilestoneFromFactionPower(power)} : power;
}

// Answers yes or no as 1 or 0: whether the faction named by TemporaryValue leads, not which one
// does.
GETTER(GameplayEventGetLeadingFactionID) {
  return SaveGameFactionPowerVariable::Get()->GetLeadingFactionID() == TemporaryValue();
}

// Unlocks count once they can be used in this playthrough.

GETTER_2(GameplayEventGetIsBiomeUnlocked, std::string, _biomeName, Ref<SaveGameStringsVariable>, _unlockedBiome) {
  // This getter and the next three ask with Exist, where completed missions and tutorials are
  // asked with IsUnlocked. They look for the name in their own field, not for TemporaryValue.
  return Or(_unlockedBiome, SaveGameExtension::GetUnlockedBiomes)->Exist(_biomeName);
}

GETTER_2(GameplayEventGetIsHeroUnlocked, std::string, _heroName, Ref<SaveGameStringsVariable>, _unlockedHero) {
  return Or(_unlockedHero, SaveGameExtension::GetUnlockedHeroes)->Exist(_heroName);
}

GETTER_2(GameplayEventGetIsNPCUnlocked, std::string, _npcName, Ref<SaveGameStringsVariable>, _unlockedNpc) {
  return Or(_unlockedNpc, SaveGameExtension::GetUnlockedNPCs)->Exist(_npcName);
}

GETTER_2(GameplayEventGetIsRelicUnlocked, std::string, _modifierName, Ref<SaveGameStringsVariable>, _unlockedModifier) {
  return Or(_unlockedModifier, SaveGameExtension::GetUnlockedRelics)->Exist(_modifierName);
}

// The run.

GETTER_1(GameplayEventGetPlaytroughWin, Ref<IntVariable>, _playthroughWinVariable) {
  return Or(_playthroughWinVariable, GameResultData::PlaythroughWinTimes)->Value();
}

GETTER_1(GameplayEventGetNumberOfActivePlayer, Ref<PlayerDataSet>, ActivePlayerSet) {
  // In a session each device's set has only its own player.
  return Role::IsConnected() ? CrewSize() : ActivePlayerSet->ActivePlayerCount();
}

GETTER_1(GameplayEventGetCurrentHero, Ref<ActiveHeroData>, _currentHero) {
  // The ID is hashed as in GameplayEventGetString, and 0 means that no hero is active.
  const Ref<NPCData> hero = Or(_currentHero, VariableGetter::GetCurrentHero)->ActiveHeroVariable;
  return hero ? HashCode::GetDoubleHashCode(hero->ID()) : 0;
}

MISSION_GETTER(GameplayEventGetCurrentMission) {
  const Shared<MissionData> mission = CurrentMission();
  return mission && mission->MissionID() == TemporaryValue();
}

// Either the mission or its hero may be missing, and both cases give 0. The order of the tests
// matters, since each one guards the dereference after it.
MISSION_GETTER(GameplayEventGetCurrentMissionGiverID) {
  const Shared<MissionData> mission = CurrentMission();
  return mission && mission->Hero() && mission->Hero()->ID() == TemporaryValue();
}

GETTER(GameplayEventGetQuestStatus) {
  // There is no journal before the main menu has been up.
  const Ref<QuestJournal> journal = QuestJournalVariable::Get()->Value();
  const Ref<Quest> quest = journal ? journal->FindQuest(TemporaryValue()) : nullptr;
  // -1 covers both a missing journal and a quest that the journal does not hold. Otherwise the
  // answer is the number of the quest's state.
  return quest ? static_cast<int>(quest->State()) : -1;
}

// A variable set by content replaces the saved record and does not add to it: a tank that only the
// save lists is then reported as not defeated.
GETTER_2(GameplayEventGetHaveDefeatedEnemy, std::string, TankName, Ref<StringsVariable>, _defeatedTanksVariable) {
  if (_defeatedTanksVariable) return _defeatedTanksVariable->Exist(TankName);
  return SaveGameProgression::Get()->Data().DefeatedTanks.Contains(TankName);
}

GETTER_1(GameplayEventGetIsEventAlreadyHappenned, Ref<StringsVariable>, _excecutedEventVariable) {
  return Or(_excecutedEventVariable, GameplayEventController::GetExecutedEvents)->Exist(TemporaryValue());
}

// Entries of the bank can be null, so each is tested before its name is compared.
GETTER_1(GameplayEventGetIsHaveProjectile, Ref<ItemResDataBankVar>, _playerProjectiles) {
  const auto isAsked = [&](const Ref<ItemResourceData>& held) { return held && held->Name() == TemporaryValue(); };
  return Or(_playerProjectiles, VariableGetter::GetCurrentCurrentProjectileBank)->Value().Any(isAsked);
}

// Either set is enough. The factions' modifiers are asked only when the ally's do not include the
// one named.
GETTER(GameplayEventGetIsModifierActive) {
  return VariableGetter::GetAllyActiveModifier()->IsModifierActive(TemporaryValue()) ||
         ModifierExtension::GetActiveFactionModifiers()->IsModifierActive(TemporaryValue());
}

// Adds up both sets without comparing them, so a modifier active in both counts twice. Two layout
// changes in the ally's set and one in the factions' give 3; null entries add nothing.
GETTER(GameplayEventGetLayoutModifierCount) {
  int count = 0;
  for (const auto& active : {VariableGetter::GetAllyActiveModifier(), ModifierExtension::GetActiveFactionModifiers()})
    for (const Ref<ModifierData>& modifier : active->Modifiers()) count += modifier && modifier->IsChangeLayout;
  return count;
}

// Gives 0 while there is no current stage, whatever name is asked about.
GETTER(GameplayEventGetIsCurrentStage) {
  const Ref<GameStageData> stage = StageDataVariable::Get()->CurrentGameStageData();
  return stage && stage->Name() == TemporaryValue();
}

// The world map.

GETTER_2(GameplayEventGetCurrentWorldTile, WorldMapECellType, TileType, Ref<IntVariable>, _currentWorldTileType) {
  // Compared by number, so the variable must hold the integer value of a WorldMapECellType.
  return Or(_currentWorldTileType, VariableGetter::GetCurrentWorldMapTileType)->Value() == static_cast<int>(TileType);
}

GETTER(GameplayEventGetIsCurrentBiome) { return VariableGetter::GetCurrentBiomeID()->Value() == TemporaryValue(); }
GETTER(GameplayEventGetWorldState) { return GlobalConstant::instance()->worldState.Contains(TemporaryValue()); }

// The first event has place 0, so 0 must count as being in an event.
GETTER_1(GameplayEventIsInWorldEvent, Ref<IntVariable>, _worldState) {
  return WorldEventState(_worldState, State_Variable_Path) >= 0;
}

// The state is an index into the list of events, checked at both ends before use. With three
// events, 0 to 2 give the hash of that event's text, while -1 and 3 give 0.
GETTER_2(GameplayEventIsGetWorldEventState, Ref<IntVariable>, _worldState, Ref<WorldEventDatabase>, _databaseEvent) {
  const int state = WorldEventState(_worldState, State_Variable_Path);
  const List<std::string>& events = Or(_databaseEvent, VariableGetter::GetWorldEventDatabase)->AllEvents();
  return state >= 0 && state < events.Count() ? HashCode::GetDoubleHashCode(events[state]) : 0;
}

// The battle.

GETTER(GameplayEventAllyContainDebuff) {
  return GameplayExtension::GetAllyBuff()->Values.Any(
      [&](const std::string& buff) { return buff.find(TemporaryValue()) != std::string::npos; });
}

GETTER_2(GameplayEventGetIsTankHealthPercentage, Ref<IntVariable>, CurrentTankHealthVariable, Ref<IntVariable>,
         MaxTankHealthVariable) {
  // The cast has to come before the division: 45 of 60 gives 0.75 * 100 = 75, where a division of
  // integers would give 0. Both variables must be set, and the maximum must not be 0.
  return static_cast<double>(CurrentTankHealthVariable->Value()) / MaxTankHealthVariable->Value() * 100;
}

// Each flag adds its own side's count. With 4 enemy and 3 ally shots, both flags give 7, isAlly
// alone gives 3, and neither gives 0.
GETTER_2(GameplayEventGetTankBattleProjectileShotCount, bool, isEnemy, bool, isAlly) {
  return (isEnemy ? TankBattleHistory::GetEnemyProjectileShotHistory()->Values.Count() : 0) +
         (isAlly ? TankBattleHistory::GetAllyProjectileShotHistory()->Values.Count() : 0);
}

}  // namespace gearlock
