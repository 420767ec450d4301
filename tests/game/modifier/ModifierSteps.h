/*
 * Gives tests short static calls that reach the running game through its global variables, events
 * and triggers. Modifiers come and go by raising an ID on a trigger, while shots are built from
 * item data and raised on an event. Nothing is stored here, so a game must exist before a call and
 * whatever a call changes stays changed for the next one.
 */
#pragma once
#include <gtest/gtest.h>

#include "game/core/events/TypedEvents.h"
#include "game/core/observable/Variables.h"
#include "game/data/definitions/TankData.h"
#include "game/data/registry/VariableGetter.h"
#include "game/gameplay/items/ItemResourceInstanceData.h"
#include "game/modifier/ModifierController.h"
#include "game/modifier/ModifierData.h"
#include "game/modifier/VariableModifiers.h"
#include "tests/support/TestGame.h"

namespace gearlock {

/// What tests of modifiers do to the current game.
struct ModifierSteps {
  using Shot = Shared<ItemResourceInstanceData>;

  static Ref<ModifierController> Ally() { return ModifierController::TryGetActiveController(false); }
  static Ref<ModifierController> Enemy() { return ModifierController::TryGetActiveController(true); }
  static void Add(const std::string& id) { VariableGetter::GetAddModifierTrigger()->Raise(id); }
  static void Remove(const std::string& id) { VariableGetter::GetRemoveModifierTrigger()->Raise(id); }
  /// The players' own, in the order of the alphabet.
  static std::string Held() {
    // Sorting makes the text independent of the order in which modifiers were added. Each ID is
    // followed by a space, so B and then A give "A B " with the space at the end.
    List<std::string> ids;
    for (const Ref<ModifierData>& modifier : VariableGetter::GetAllyActiveModifier()->Modifiers())
      ids.Add(modifier->ID());
    std::ranges::sort(ids);
    std::string text;
    for (const std::string& id : ids) text += id + " ";
    return text;
  }

  static Ref<ItemResourceData> Kind(const std::string& id) { return LoadData<ItemResourceData>("Projectiles/" + id); }
  static Shot NewShot(const std::string& id) { return Make<ItemResourceInstanceData>(Kind(id)); }
  // Returns the very shot that was raised, so the caller can read its Damage, Speed or Durability
  // after the listeners have changed them.
  static Shot Fire(const std::string& id,
                   const Ref<GameEventTankShoot>& channel = VariableGetter::GetEventAllyShoot()) {
    const Shot shot = NewShot(id);
    channel->Raise(shot);
    return shot;
  }
  static void Raise(const std::string& name) {
    VariableGetter::GetEventTrigger("Gameplay/Trigger_Gameplay_" + name)->Raise();
  }

  static IntVariable& Health() { return *TankData::GetTankHealth(false); }
  static IntVariable& MaxHealth() { return *TankData::GetTankMaxHealth(false); }
  static IntVariable& Armor() { return *TankData::GetTankArmor(false); }
  static IntVariable& EnemyHealth() { return *TankData::GetTankHealth(true); }
  static IntVariable& Money() { return *VariableGetter::GetCurrentMoneyVariable(); }
};

}  // namespace gearlock
