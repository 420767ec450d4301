/*
 * Carries out what a chosen event does, mainly by raising channels that others listen to. Execute
 * runs the Act of the concrete kind and then logs if asked. The cutscene and modifier actions look
 * up an unset channel in the registry and keep it, whereas the random cutscene raises nothing
 * without one. The merchant puts itself off while a cutscene plays.
 */
#include "game/core/rules/GameplayEventAction.h"

#include "engine/data/Text.h"
#include "game/core/AssetPath.h"
#include "game/core/events/TypedEvents.h"
#include "game/core/util/GlobalFunction.h"
#include "game/core/util/RandomItem.h"
#include "game/data/registry/CutsceneExtension.h"
#include "game/data/registry/VariableGetter.h"

namespace gearlock {
namespace {

struct ActionPaths {
  ASSET(GameEventMerchant, GetMerchantOpen, "EventTrigger/UI/Merchant/Trigger_Merchant_Open");
  ASSET(GameEvent, GetMapEventExecuted, "EventTrigger/WorldMap Event/Trigger_World_Event_Base_Executed");
};

}  // namespace

DESCRIBE(GameplayEventAction) {
  FIELDS(Log);
  OPERATIONS(Execute);
}

void GameplayEventAction::Execute(const std::string& eventName) {
  Act();
  // Written once Act has returned, which for a merchant may only mean that the opening was put
  // off.
  if (Log) Logger::Log(FormatPattern("{0} Event Action executed from {1} event", Name(), eventName));
}

DESCRIBE(GameplayEventActionStartCutscene) {
  FIELDS(_cutsceneCommandTrigger, _cutsceneName);
  description.Names("cutscene", "_cutsceneName", _cutsceneName);
}

Ref<GameplayEventActionStartCutscene> GameplayEventActionStartCutscene::InstantiateCutscenePlayerAction(
    const std::string& newCutsceneName) {
  const auto action = AssetStore::Create<GameplayEventActionStartCutscene>();
  action->_cutsceneName = newCutsceneName;
  return action;
}

void GameplayEventActionStartCutscene::Act() {
  if (!_cutsceneCommandTrigger) _cutsceneCommandTrigger = VariableGetter::GetPlayCutsceneTrigger();
  _cutsceneCommandTrigger->Raise(_cutsceneName);
}

DESCRIBE(GameplayEventActionRandomCutscene) {
  FIELDS(cutsceneCommandTrigger, cutsceneName);
  description.Names("cutscene", "cutsceneName", cutsceneName);
}

void GameplayEventActionRandomCutscene::Act() {
  if (cutsceneName.IsEmpty()) return;
  // Filtered as a copy, because the configured list is needed whole for the next round.
  List<std::string> unplayed = cutsceneName;
  unplayed.RemoveWhere([](const std::string& name) { return playedCutscenes->Contains(name); });
  // With A and B listed and nothing played, the first call may pick A, and the second then has
  // only B. The third finds none left, clears the record and draws from both, so B can come twice
  // in a row.
  if (unplayed.IsEmpty() || playedCutscenes->Count() >= cutsceneName.Count()) {
    playedCutscenes->Clear();
    unplayed = cutsceneName;
  }
  const std::string chosen = RandomItem(unplayed);
  // Recorded before the raise, and also when there is no channel to raise.
  playedCutscenes->Add(chosen);
  if (cutsceneCommandTrigger) cutsceneCommandTrigger->Raise(chosen);
}

DESCRIBE(GameplayEventActionSetModifier) {
  FIELDS(_modifierName, _active, _activateModifierEvent, _disableModifierEvent);
  description.Names("modifier", "_modifierName", _modifierName);
}

void GameplayEventActionSetModifier::Act() {
  // Both channels are resolved whichever one is used, so a later change of _active finds its
  // channel ready.
  if (!_activateModifierEvent) _activateModifierEvent = VariableGetter::GetAddModifierTrigger();
  if (!_disableModifierEvent) _disableModifierEvent = VariableGetter::GetRemoveModifierTrigger();
  (_active ? _activateModifierEvent : _disableModifierEvent)->Raise(_modifierName);
}

DESCRIBE(GameplayEventActionMerchant) { FIELDS(NPC_ID); }

void GameplayEventActionMerchant::Act() {
  // First comes what another action of the event tells.
  if (CutsceneExtension::IsCutscenePlaying()) {
    // Act checks anew at each try, so the shop stays shut for as long as the cutscene runs.
    GlobalFunction::StartCoroutineWaitAFrame({this, &Self::Act});
    return;
  }
  // The map event is reported as executed from the callback, not when the shop is asked to open.
  ActionPaths::GetMerchantOpen()->Raise(NPC_ID, [] { ActionPaths::GetMapEventExecuted()->Raise(); });
}

}  // namespace gearlock
