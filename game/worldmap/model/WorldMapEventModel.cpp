/*
 * Carries an event of a map cell from arrival to completion, with scripted actions around it. The
 * base class records which event is running and notifies its listeners; the derived ones first
 * play the actions of their mission section and call the base from the completion callback, so
 * listeners hear of it only once the actions are done. Without section data or actions they go
 * straight to the base. The section has to be set before setup or execution, or its actions are
 * passed over.
 */
#include "game/worldmap/model/WorldMapEventModel.h"

#include "game/core/observable/Variables.h"
#include "game/core/util/GlobalFunction.h"
#include "game/data/definitions/MissionBiome.h"
#include "game/data/definitions/MissionData.h"
#include "game/data/definitions/NPCData.h"
#include "game/data/registry/VariableGetter.h"
#include "game/modifier/ModifierRelay.h"
#include "game/worldmap/decoration/WorldMapDecorationManager.h"
#include "game/worldmap/model/WorldMapExtension.h"

namespace gearlock {

void WorldMapEventModel::Execute() {
  _hasExecuted = true;
  // Recorded before the listeners are called, so they can already look up the running event.
  LastWorldMapEventExecuted = Shared<WorldMapEventModel>(this);
  OnExecuted();
}

void WorldMapEventModel::Animate() {
  _needAnimated = false;
  OnAnimated();
}

void WorldMapEventModel::EventCompleted(Callback<void()> onFinish) {
  // Clearing the record below may release the last other reference to this event, which is still
  // needed for its listeners.
  const Shared<WorldMapEventModel> kept(this);
  LastWorldMapEventExecuted = Shared<WorldMapEventModel>();
  // A listener takes over the duty of calling onFinish; with none it is called here.
  if (OnEventCompleted)
    OnEventCompleted(onFinish);
  else
    onFinish();
}

void WorldMapEventModel::SetState(int state) { WorldMapExtension::GetWorldEventState()->SetValue(state); }

// Scripted scenes

void WorldMapActionModel::SetupTargetSection(int sectionIndex) {
  _sectionData = MissionData::Current().GetMissionSectionData(sectionIndex);
}

const MissionItem* WorldMapActionModel::GetEventMissionItemData() const {
  if (!_sectionData) return nullptr;
  // Only sectionEnding gets the closing scene; every other type gets the opening one.
  return _actionType == WorldMapActionType::sectionEnding ? &_sectionData->SectionEndCutscene()
                                                          : &_sectionData->SectionOpeningCutscene();
}

void WorldMapActionModel::ExecuteInitialFunctionOnWorldMap(Vector2Int pivot) {
  const MissionItem* item = GetEventMissionItemData();
  // The flag is tested last, so it is used up only when there is a setup to run. The first
  // exchange returns false and enters the phase, later ones return true and skip it.
  if (item && item->IsSetupExist() && !std::exchange(_isSetUp, true)) item->EnterSetupPhase(pivot);
}

void WorldMapActionModel::Execute() {
  const MissionItem* item = GetEventMissionItemData();
  if (!item || !item->IsActionExist()) return WorldMapEventModel::Execute();
  // Names the base class explicitly, as a plain Execute() would enter this override again.
  item->EnterArrivePhase(Coordinates().Vec2Coord(), {this, [this] { WorldMapEventModel::Execute(); }});
}

// Enemies

bool WorldMapEnemyEventModel::IsShowIntro() const {
  // The lookup counts sections from one lower than the variable does: a value of 3 asks for
  // section 2.
  return _isBoss && MissionData::Current().IsHasMissionIntro(VariableGetter::GetCurrentSectionID()->Value() - 1);
}

void WorldMapEnemyEventModel::SetDrop(int projectileCount, int modCount, bool isMachine) {
  DropProjectileCount = projectileCount;
  DropModCount = modCount;
  IsDropMachine = isMachine;
}

void WorldMapEnemyEventModel::SetSection(int sectionIndex) {
  _sectionData = MissionData::Current().GetMissionSectionData(sectionIndex);
}

// Gives none for an empty set of actions as well as for a missing section, so callers need a
// single test.
const WorldmapEnemyEncounterAction* WorldMapEnemyEventModel::Actions() const {
  if (!_sectionData) return nullptr;
  const WorldmapEnemyEncounterAction& actions =
      _isBoss ? _sectionData->BossEventAction() : _sectionData->EnemyEventAction();
  return actions.IsEmpty() ? nullptr : &actions;
}

// The setup is placed one hex west of the pivot: (8, 2) becomes (7, 2).
void WorldMapEnemyEventModel::ExecuteInitialFunctionOnWorldMap(Vector2Int pivot) {
  // Once: at a later return to the map it would put up again what the battle has torn down.
  if (Actions() && !std::exchange(_isSetUp, true)) Actions()->OnWorldmapSetupExecuted({pivot.x - 1, pivot.y});
}

void WorldMapEnemyEventModel::Execute() {
  // Switched on before the actions, and also when there are none; EventCompleted switches it off
  // again.
  if (!_levelModifierApplied.empty()) ModifierRelay::SetLevelModifier(_levelModifierApplied, true);
  if (!Actions()) return WorldMapEventModel::Execute();
  Actions()->OnPreBattleExecuted(Pivot(), {this, [this] { WorldMapEventModel::Execute(); }});
}

void WorldMapEnemyEventModel::EventCompleted(Callback<void()> onFinish) {
  WorldMapDecorationManager::Instance()->InstantiateDecoration("Deco_TankRemain", Coordinates().Vec2Coord());
  if (!_levelModifierApplied.empty()) ModifierRelay::SetLevelModifier(_levelModifierApplied, false);
  if (!Actions()) return WorldMapEventModel::EventCompleted(onFinish);
  const Callback<void()> complete(this, [this, onFinish] { WorldMapEventModel::EventCompleted(onFinish); });
  // The actions are looked up again after the wait without a test, so the section and the boss
  // flag must not change in between.
  GlobalFunction::StartCoroutineWaitASecond(
      {this, [this, complete] { Actions()->OnAfterBattleExecuted(Pivot(), complete); }});
}

// Characters

void WorldMapNPCEventModel::SetNPC(Ref<NPCData> npc) {
  // None is accepted: the id is then empty and the character counts as undiscovered.
  _npcData = npc;
  if (npc) npc->PreloadAllValidDialogue();
}

std::string WorldMapNPCEventModel::NPCId() const { return _npcData ? _npcData->ID() : std::string(); }

bool WorldMapNPCEventModel::IsDiscovered() const { return _npcData && _npcData->IsDiscovered(); }

WorldMapMechanicEventModel::WorldMapMechanicEventModel(int eventState, HexCoordinates coordinates)
    : WorldMapNPCEventModel(eventState, coordinates) {
  // Goes through SetNPC so that the dialogue is preloaded too.
  SetNPC(NPCData::Get("NPC_Mechanic"));
}

// The mission's item

const MissionItem& WorldMapGetMissionItemModel::MissionEndItem() const { return MissionData::Current().MissionItem(); }

// Keeps no flag, so the setup phase is entered on each call.
void WorldMapGetMissionItemModel::ExecuteInitialFunctionOnWorldMap(Vector2Int pivot) {
  MissionEndItem().EnterSetupPhase(pivot);
}

}  // namespace gearlock
