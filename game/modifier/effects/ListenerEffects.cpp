/*
 * Makes effects that wait: a run registers the effect with a signal of the controller, and a
 * removal takes it off again. Subclasses choose the signal in SignalOn, where null means that
 * there is nothing to listen to. Registering and unregistering each ask SignalOn anew, so it has
 * to give the same answer both times for the same controller, or the registration stays behind.
 * After either step the modifier's icon is brought up to date.
 */
#include "game/modifier/effects/ListenerEffects.h"

#include "engine/object/Describe.h"
#include "game/core/events/GameEvent.h"
#include "game/core/observable/Variables.h"
#include "game/modifier/ModifierController.h"

namespace gearlock {

using Signal = ModifierController::Signal;

DESCRIBE(ModifierEffectListener) {
  FIELDS(isAutoDestroy, usageLimit, effectAppliedOnSignal, _isClearOnBattleEnd, _isUsedAsStackInfo);
}

Signal ModifierEffectListener::SignalOn(ModifierController&) { return nullptr; }

void ModifierEffectListener::ExecuteEffect(Data data, Controller controller) {
  // The count belongs to the effect, not to a single registration. Listeners that don't count anew
  // carry it on from run to run until ClearValue.
  if (CountsAnewWhenRun()) usageCounter = 0;
  if (const Signal signal = SignalOn(*controller)) {
    signal->RegisterEffectListener(data, this);
    UpdateEffectConditionInfo(data, controller);
  }
  // Tracked even when there was no signal; the removal then returns early without touching
  // anything.
  controller->TrackAppliedEffect(data, this);
}

void ModifierEffectListener::ExecuteEffectRemoved(Data data, Controller controller) {
  const Signal signal = SignalOn(*controller);
  if (!signal) return;
  signal->UnregisteEffectListener(data, this);
  UpdateEffectConditionInfo(data, controller);
}

// With isAutoDestroy and a usageLimit of 3, two signals are only counted and the third takes the
// listener off; a limit of 1 or less does so at the first. The removal is a virtual call, so a
// subclass's own clean-up runs too.
void ModifierEffectListener::OnSignalTriggered(Data data, Controller controller) {
  ++usageCounter;
  if (isAutoDestroy && usageCounter >= usageLimit) ExecuteEffectRemoved(data, controller);
}

void ModifierEffectListener::GetStackHandlerInfo(Data data, Controller controller, int& current) {
  current = controller->GetEventListenerStackCountFromMod(data, this);
}

// Has to come after the registration changed, since it reads the count afresh. Going from 2 to 1
// leaves the modifier in effect, and 0 ends that.
void ModifierEffectListener::UpdateEffectConditionInfo(Data data, Controller controller) {
  const int stack = controller->GetEventListenerStackCountFromMod(data, this);
  controller->OnModUpdateInEffect(data, stack > 0);
  if (_isUsedAsStackInfo) controller->OnModUpdateStack(data, stack);
}

DESCRIBE(ModifierEffectListenerOnTankShoot) { FIELDS(addEffectToSelf); }

Signal ModifierEffectListenerOnTankShoot::SignalOn(ModifierController& controller) {
  return addEffectToSelf ? controller.ListenerOnOwnTankShoot : controller.ListenerOnOpposingTankShoot;
}

DESCRIBE(ModifierEffectListenerOnTankGetShot) { FIELDS(addEffectToSelf); }

Signal ModifierEffectListenerOnTankGetShot::SignalOn(ModifierController& controller) {
  return addEffectToSelf ? controller.ListenerOnOwnTankGetShot : controller.ListenerOnOpposingTankGetShoot;
}

DESCRIBE(ModifierEffectAddListenerOnMonster) { FIELDS(monsterOnOwnTank, onAnyMonsterEvent, eventType); }

Signal ModifierEffectAddListenerOnMonster::SignalOn(ModifierController& controller) {
  // onAnyMonsterEvent skips the test of sides, so a controller of either side may listen.
  // Otherwise only one for which monsterOnOwnTank comes out as the players' side gets a signal.
  if (!onAnyMonsterEvent && !controller.IsPlayersSide(monsterOnOwnTank)) return nullptr;
  return eventType == ModifierEffectAddListenerOnMonsterType::killed ? controller.ListenerOnMonsterKilled
                                                                     : controller.ListenerOnMonsterSpawned;
}

DESCRIBE(ModifierEffectAddListenerOnScrap) { FIELDS(scrapOnOwnTank); }

Signal ModifierEffectAddListenerOnScrap::SignalOn(ModifierController& controller) {
  return controller.IsPlayersSide(scrapOnOwnTank) ? controller.ListenerOnScrapSpawned : nullptr;
}

DESCRIBE(ModifierEffectAddListenerGeneric) { FIELDS(_isEventOnSelf, _onEnemyEvent, _onPlayerEvent); }

Signal ModifierEffectAddListenerGeneric::SignalOn(ModifierController& controller) {
  // An event left unset for the side that is meant gives no signal, so the effect doesn't listen
  // there.
  const Ref<GameEvent> event = controller.IsPlayersSide(_isEventOnSelf) ? _onPlayerEvent : _onEnemyEvent;
  return event ? controller.ListenerGeneric(event) : nullptr;
}

DESCRIBE(ModifierEffectAddListenerValueChanged) { FIELDS(_isEventOnSelf, _onEnemyValue, _onPlayerValue); }

// Ties the variable to a private event before the base class registers on that event's signal. A
// write to the variable then raises the event, and the event reaches the listener.
void ModifierEffectAddListenerValueChanged::ExecuteEffect(Data data, Controller controller) {
  if (const Ref<IntVariable> variable = VariableOn(*controller))
    variable->SetOnValueChange({ChangeTriggerOn(*controller).Get(), &GameEvent::Raise});
  Super::ExecuteEffect(data, controller);
}

void ModifierEffectAddListenerValueChanged::ExecuteEffectRemoved(Data data, Controller controller) {
  // The callback has to name the same event as the one that was set, which holds because
  // ChangeTriggerOn keeps the events it makes.
  if (const Ref<IntVariable> variable = VariableOn(*controller))
    variable->UnsetOnValueChange({ChangeTriggerOn(*controller).Get(), &GameEvent::Raise});
  Super::ExecuteEffectRemoved(data, controller);
}

Signal ModifierEffectAddListenerValueChanged::SignalOn(ModifierController& controller) {
  // The variable is checked first, so a side without one doesn't get a trigger made for it.
  return VariableOn(controller) ? controller.ListenerGeneric(ChangeTriggerOn(controller)) : nullptr;
}

Ref<IntVariable> ModifierEffectAddListenerValueChanged::VariableOn(const ModifierController& controller) const {
  return controller.IsPlayersSide(_isEventOnSelf) ? _onPlayerValue : _onEnemyValue;
}

// Makes the event when it is first needed and returns the same one from then on, with one kept for
// each side. A new event at each call would leave the removal nothing to match.
Ref<GameEvent> ModifierEffectAddListenerValueChanged::ChangeTriggerOn(const ModifierController& controller) {
  Ref<GameEvent>& trigger =
      controller.IsPlayersSide(_isEventOnSelf) ? _playerValueChangeTrigger : _enemyValueChangeTrigger;
  if (!trigger) trigger = AssetStore::Create<GameEvent>();
  return trigger;
}

}  // namespace gearlock
