/*
 * Decides whether a scripted event may run and which actions it brings. Within a group, each
 * requirement that has a getter must hold, so an empty group passes. Matching packs the verdict,
 * the actions and the priority into one answer for the caller to compare.
 */
#include "game/core/rules/GameplayEvent.h"

#include "game/core/rules/GameplayEventAction.h"
#include "game/core/util/Pairs.h"

namespace gearlock {

DESCRIBE(GameplayEvent) {
  FIELDS(ListRequirements, Priority, Replayability, Actions);
  OPERATIONS(TryMatch);
}

bool GameplayEvent::IsMatch(const List<RequirementGroup>& listRequirements) {
  return listRequirements.IsEmpty() ||
         listRequirements.Any([](const RequirementGroup& group) { return IsMatch(group); });
}

bool GameplayEvent::IsMatch(const List<ListRequirement>& listRequirements) {
  return listRequirements.IsEmpty() ||
         listRequirements.Any([](const ListRequirement& group) { return IsMatch(group.requirements); });
}

bool GameplayEvent::IsMatch(const RequirementGroup& requirements) {
  for (const GameplayEventRequirements& requirement : requirements) {
    if (!requirement.ValueGetter) continue;
    // Set right before the read: a getter shared by two requirements would otherwise measure with
    // the other's argument.
    requirement.ValueGetter->SetTemporaryValue(requirement.AdditionalGetterInfo);
    // With Min 2 and Max 5, a value of 5 passes; with _isNot set, the same value fails the whole
    // group.
    if (!requirement.Compare(requirement.ValueGetter->GetValue().y)) return false;
  }
  return true;
}

// The actions are gathered even when the rule fails, so a finale may be made by a query that the
// event doesn't win.
GameplayQueryAnswer GameplayEvent::Matching() { return {this, GetAction(), IsMatch(ListRequirements), Priority}; }

void GameplayEvent::TryMatch() const { Logger::Log(IsMatch(ListRequirements) ? "True" : "False"); }

DESCRIBE(GameplayEventWithFinale) { FIELDS(Log); }

List<Ref<GameplayEventAction>> GameplayEventWithFinale::GetAction() {
  // A copy, so that the finale isn't appended to the event's own list again at each call.
  List<Ref<GameplayEventAction>> actions = Actions;
  if (!_finale) _finale = MakeFinale();
  if (_finale) actions.Add(_finale)->Log = Log;
  return actions;
}

DESCRIBE(GameplayEventCutscene) { FIELDS(CutscenePlayed); }

Ref<GameplayEventAction> GameplayEventCutscene::MakeFinale() const {
  if (CutscenePlayed.empty()) return {};
  return GameplayEventActionStartCutscene::InstantiateCutscenePlayerAction(CutscenePlayed);
}

DESCRIBE(GameplayEventMerchant) { FIELDS(NPC_ID); }

Ref<GameplayEventAction> GameplayEventMerchant::MakeFinale() const {
  if (NPC_ID.empty()) return {};
  const auto action = AssetStore::Create<GameplayEventActionMerchant>();
  action->NPC_ID = NPC_ID;
  return action;
}

DESCRIBE(VariableGameplayEvents) { FIELDS(_gameEvents); }

}  // namespace gearlock
