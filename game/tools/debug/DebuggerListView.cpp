/*
 * Fills the drop-downs of the debug panels and carries out what is chosen in them. When enabled, a
 * panel gathers names and passes them to SetList; Apply reads the option back through Chosen,
 * stores it in the panel's data asset and updates the shown text. Since the options are sorted, a
 * choice travels as text and not as an index into the source list. The modifier panel stores no
 * choice and acts through Add and Remove instead.
 */
#include "game/tools/debug/DebuggerListView.h"

#include "engine/ui/DropDown.h"
#include "game/core/events/TypedEvents.h"
#include "game/data/definitions/HeroVariable.h"
#include "game/data/definitions/MissionSingle.h"
#include "game/data/definitions/TankVariable.h"
#include "game/data/registry/VariableGetter.h"
#include "game/modifier/ModifierData.h"
#include "game/modifier/ModifierRelay.h"
#include "game/presentation/text/GameTextManager.h"
#include "game/replication/WorldMapTankBehaviorRPC.h"
#include "game/stage/choice/StageCandidateVariable.h"
#include "game/tools/ToolWidgets.h"

namespace gearlock {

DESCRIBE(DebuggerEnemyData) {}
DESCRIBE(DebuggerHeroData) {}
DESCRIBE(DebuggerStringData) {}

DESCRIBE(DebuggerListView) {
  FIELDS(_currentActive, _dropdown);
  REQUIRED(_dropdown);
  OPERATIONS(Apply);
}

void DebuggerListView::SetList(List<std::string> names) {
  // Read before the options are replaced, because Chosen takes its text from the drop-down.
  const std::string chosen = Chosen();
  names.Sort();
  // Inserted after sorting, so that it is option 0, which Chosen relies on.
  names.Insert(0, kNone);
  SetOptions(*_dropdown, names);
  // A name that is gone gives a negative index, which max turns into 0, the "None" option.
  _dropdown->SetValueWithoutNotice(std::max(0, names.IndexOf(chosen)));
}

void DebuggerListView::SetCurrentActive(const std::string& text) {
  if (_currentActive) _currentActive->SetText(text.empty() ? kNone : text);
}

std::string DebuggerListView::Chosen() const { return _dropdown->Value() < 1 ? "" : _dropdown->ValueText(); }

DESCRIBE(DebuggerEnemyListView) {
  FIELDS(_data, _listEnemy);
  REQUIRED(_data);
}

void DebuggerEnemyListView::OnEnabled() {
  SetList(NamesOf(_listEnemy));
  // The text shows the stored choice, not the drop-down's, so the two can differ until Apply runs.
  SetCurrentActive(_data->CurrentSelected());
}

void DebuggerEnemyListView::Apply() {
  _data->SetCurrentSelected(Chosen());
  SetCurrentActive(Chosen());
}

DESCRIBE(DebuggerHeroListView) {
  FIELDS(_data, _listHeroes);
  REQUIRED(_data);
}

void DebuggerHeroListView::OnEnabled() {
  SetList(_listHeroes ? NamesOf(_listHeroes->HeroVariableList) : List<std::string>());
  ShowChoice();
}

void DebuggerHeroListView::Apply() {
  // "None" is stored as null without asking for a hero.
  _data->SetCurrentSelected(Chosen().empty() ? nullptr : VariableGetter::GetHero(Chosen()));
  ShowChoice();
}

void DebuggerHeroListView::ShowChoice() {
  // Read back from the data asset, so the panel shows what the lookup gave rather than the text
  // that was picked.
  const Ref<NPCData> hero = _data->CurrentSelected();
  SetCurrentActive(hero ? hero->HeroName() : "");
}

DESCRIBE(DebuggerMissionListView) {
  FIELDS(_data);
  REQUIRED(_data);
}

void DebuggerMissionListView::OnEnabled() {
  _allMissions = AssetStore::LoadFolder<MissionSingle>("Missions");
  SetList(NamesOf(_allMissions));
  SetCurrentActive(_data->CurrentSelected());
}

void DebuggerMissionListView::Apply() {
  const std::string name = Chosen();
  _data->SetCurrentSelected(name);
  // The drop-down is sorted and has "None" in front, so its index does not fit _allMissions; the
  // name is looked up again in load order. For "None" the name is empty, the lookup fails and the
  // current mission stays as it was.
  if (const int index = NamesOf(_allMissions).IndexOf(name); index >= 0)
    VariableGetter::GetCurrentMission()->SetMissionData(_allMissions[index]->Mission);
  SetCurrentActive(name);
  // Raised last, when the data asset and the shown text already hold the new choice.
  OnValueChange(name.empty() ? kNone : name);
}

DESCRIBE(DebuggerStageListView) {
  FIELDS(_data, _listStage);
  REQUIRED(_data);
}

void DebuggerStageListView::OnEnabled() {
  List<std::string> names;
  if (_listStage)
    for (const StageCandidateData& candidate : _listStage->Arena)
      if (!names.Contains(candidate.StageName)) names.Add(candidate.StageName);
  SetList(names);
  SetCurrentActive(_data->CurrentSelected());
}

// Records and announces the choice, but unlike the mission panel sets no game variable itself.
void DebuggerStageListView::Apply() {
  const std::string name = Chosen();
  _data->SetCurrentSelected(name);
  SetCurrentActive(name);
  OnValueChange(name.empty() ? kNone : name);
}

DESCRIBE(DebuggerAddModifierView) {
  FIELDS(_addModifierTrigger, _removeModifierTrigger);
  OPERATIONS(Add, Remove);
}

// Raises the event on this machine first, then sends the same id through the relay if OnHost gives
// one. Without a relay only the local event is raised.
void DebuggerAddModifierView::Grant(const std::string& id, Ref<GameEventString> channel) {
  (channel ? channel : VariableGetter::GetAddModifierTrigger())->Raise(id);
  if (const auto relay = WorldMapTankBehaviorRPC::OnHost<ModifierRelay>()) relay->RPC_SendModifier(id);
}

void DebuggerAddModifierView::Revoke(const std::string& id, Ref<GameEventString> channel) {
  (channel ? channel : VariableGetter::GetRemoveModifierTrigger())->Raise(id);
  if (const auto relay = WorldMapTankBehaviorRPC::OnHost<ModifierRelay>()) relay->RPC_RemoveModifier(id);
}

void DebuggerAddModifierView::OnEnabled() {
  _listCanUseModifier.Clear();
  List<std::string> labels;
  for (const Ref<ModifierData>& modifier : AssetStore::LoadFolder<ModifierData>(DataPath("Variable/Modifiers/Type"))) {
    // The two kinds are tested differently: a Mod must be draftable, even if hidden, while a
    // Machine must only not be hidden.
    const bool isRelic = modifier->Type() == ModifierType::Mod && modifier->IsDraftable;
    const bool isMachine = modifier->Type() == ModifierType::Machine && !modifier->IsHidden();
    if (!isRelic && !isMachine) continue;
    _listCanUseModifier.Add(modifier);
    // Without a game text for its raw name a modifier is listed by Name(), which is why findIndex
    // compares both.
    labels.Add(GameTextManager::HasText(modifier->RawName()) ? modifier->ModifierName() : modifier->Name());
  }
  SetList(labels);
}

// Returns an id, not an index. Should two modifiers share a label, the one loaded first is found.
std::string DebuggerAddModifierView::findIndex(const std::string& text) const {
  for (const Ref<ModifierData>& modifier : _listCanUseModifier)
    if (modifier->Name() == text || modifier->ModifierName() == text) return modifier->Name();
  return {};
}

void DebuggerAddModifierView::Add() {
  const std::string id = findIndex(Chosen());
  if (id.empty()) return;
  LogInfo("SendModifier: " + id);
  Grant(id, _addModifierTrigger);
}

void DebuggerAddModifierView::Remove() {
  const std::string id = findIndex(Chosen());
  if (id.empty()) return;
  LogInfo("RemoveModifier: " + id);
  Revoke(id, _removeModifierTrigger);
}

}  // namespace gearlock
