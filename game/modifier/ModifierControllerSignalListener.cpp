/*
 * Holds the effect listeners registered for one signal and runs their effects when it fires. Each
 * registration pairs a modifier with a listener, and both are handed on when effects run or are
 * undone. The controller picks the execute method that fits the subject: none, a projectile or a
 * monster. Removals all go through Drop, which also has the dropped listeners undo themselves.
 */
#include "game/modifier/ModifierControllerSignalListener.h"

#include "game/gameplay/items/ItemResourceInstanceData.h"
#include "game/modifier/ModifierData.h"
#include "game/modifier/effects/ListenerEffects.h"

namespace gearlock {

// The same pair may be registered repeatedly; each entry runs on every signal and counts as one
// stack.
void ModifierControllerSignalListener::RegisterEffectListener(Ref<ModifierData> effectOwner,
                                                              Ref<ModifierEffectListener> effect) {
  _listeners.Add({effectOwner, effect});
}

// They go before they are told: a listener that is told unregisters itself, which must find nothing.
template <class Predicate>
void ModifierControllerSignalListener::Drop(Predicate isDropped) {
  // The copy still has the entries after they have left the list. The predicate is asked again for
  // each of them, so it must give the same answer both times.
  const List<Registration> before = _listeners;
  _listeners.RemoveWhere(isDropped);
  for (const Registration& entry : before)
    if (isDropped(entry)) entry.listener->ExecuteEffectRemoved(entry.modifier, _controller);
}

// Drops every equal entry, not just one: a pair registered three times is undone three times.
void ModifierControllerSignalListener::UnregisteEffectListener(Ref<ModifierData> effectOwner,
                                                               Ref<ModifierEffectListener> effect) {
  Drop([&](const Registration& entry) { return entry == Registration{effectOwner, effect}; });
}

void ModifierControllerSignalListener::RemoveAllEffectListener(Ref<ModifierData> removedMod) {
  Drop([&](const Registration& entry) { return entry.modifier == removedMod; });
}

void ModifierControllerSignalListener::Reset() {
  Drop([](const Registration&) { return true; });
}

// The controller calls this at the start of a battle as well as at its end.
void ModifierControllerSignalListener::RemoveBattleOnlyListener() {
  Drop([](const Registration& entry) { return entry.listener->IsClearOnBattleEnd(); });
}

int ModifierControllerSignalListener::GetEffectRegisteredCountFromModifier(Ref<ModifierData> mod,
                                                                           Ref<ModifierEffectListener> effect) const {
  return static_cast<int>(std::count(_listeners.begin(), _listeners.end(), Registration{mod, effect}));
}

void ModifierControllerSignalListener::ExecuteEffect() {
  for (const auto& [modifier, listener] : Listeners()) {
    listener->OnSignalTriggered(modifier, _controller);
    ModifierEffect::RunAll(listener->EffectAppliedOnSignal(), &ModifierEffect::ExecuteEffect, modifier, _controller);
  }
}

void ModifierControllerSignalListener::ExecuteEffectOnProjectile(Shared<ItemResourceInstanceData> itemData) {
  for (const auto& [modifier, listener] : Listeners()) {
    listener->OnSignalTriggered(modifier, _controller);
    ModifierEffect::RunAll(listener->EffectAppliedOnSignal(), &ModifierEffect::ExecuteEffectOnProjectile, itemData,
                           modifier, _controller);
  }
}

void ModifierControllerSignalListener::ExecuteEffectOnMonster(Ref<EnemyBehaviour> enemyBehavior) {
  for (const auto& [modifier, listener] : Listeners())
    ModifierEffect::RunAll(listener->EffectAppliedOnSignal(), &ModifierEffect::ExecuteEffectOnMonster, enemyBehavior,
                           modifier, _controller);
}

}  // namespace gearlock
