/*
 * Effects that add a computed amount to the armour, health or maximum health of a tank, the own or
 * the opposing one by isTargetOwnTank. The host evaluates the amount through its getter, limits
 * the result and writes it to the variable that the controller hands out. Harm to health may go
 * out as damage events instead, and then the variable is not written here.
 */
#include "game/modifier/effects/TankValueEffects.h"

#include "engine/object/Describe.h"
#include "game/core/events/TypedEvents.h"
#include "game/core/observable/Variables.h"
#include "game/modifier/ModifierController.h"
#include "game/session/Role.h"

// Guests are shown the host's values. What they changed themselves would be taken back a moment later, with the sight
// and sound of armour that breaks.

namespace gearlock {

namespace {

// Adds as double, because the sum of two large ints could overflow before ToInt sees it.
int Plus(const IntVariable& variable, int amount) { return ToInt(static_cast<double>(variable.Value()) + amount); }

}  // namespace

DESCRIBE(ModifierEffectTankArmorAdd) { FIELDS(isTargetOwnTank, _armorAdded); }

void ModifierEffectTankArmorAdd::ExecuteEffect(Data data, Controller controller) {
  if (Role::IsClient()) return controller->OnModEffectActivated(data);
  const Ref<IntVariable> armor = controller->TankArmor(isTargetOwnTank);
  armor->SetValue(std::max(0, Plus(*armor, _armorAdded.GetWholeValue(controller))));
  controller->OnModEffectActivated(data);
}

DESCRIBE(ModifierEffectTankHealthAdd) {
  FIELDS(isTargetOwnTank, _healthAdded, _allyDamageEvent, _allyDamageEventNormal, _enemyDamageEvent,
         _enemyDamageEventNormal);
}

void ModifierEffectTankHealthAdd::ExecuteEffect(Data data, Controller controller) {
  if (Role::IsClient()) return controller->OnModEffectActivated(data);
  const Ref<IntVariable> health = controller->TankHealth(isTargetOwnTank);
  int change = _healthAdded.GetWholeValue(controller);
  // Harm to the own tank stops at 1 health: with 30 health, a change of -50 becomes 1 - 30 = -29.
  if (isTargetOwnTank && change < 0 && Plus(*health, change) <= 0) change = 1 - health->Value();

  const bool onPlayers = controller->IsPlayersSide(isTargetOwnTank);
  const Ref<GameEventInt> any = onPlayers ? _allyDamageEvent : _enemyDamageEvent;
  const Ref<GameEventInt> normal = onPlayers ? _allyDamageEventNormal : _enemyDamageEventNormal;
  // Without both events, or for a gain, the variable is written directly, but only if the tank
  // still has health.
  if (change < 0 && any && normal) {
    // Negated as double, since the lowest int has no positive counterpart.
    const int damage = ToInt(-static_cast<double>(change));
    any->Raise(damage);
    normal->Raise(damage);
  } else if (health->Value() >= 1) {
    health->SetValue(Clamp(Plus(*health, change), 0, controller->TankMaxHealth(isTargetOwnTank)->Value()));
  }
  controller->OnModEffectActivated(data);
}

DESCRIBE(ModifierEffectTankMaxHealthAdd) { FIELDS(isTargetOwnTank, _maxHealthAdded); }

int ModifierEffectTankMaxHealthAdd::HealthAdded() const {
  float added = 0;
  _maxHealthAdded.TryGetStaticValue(added);
  return ToInt(added);
}

void ModifierEffectTankMaxHealthAdd::ExecuteEffect(Data, Controller controller) {
  if (Role::IsClient()) return;
  const Ref<IntVariable> health = controller->TankHealth(isTargetOwnTank);
  const Ref<IntVariable> max = controller->TankMaxHealth(isTargetOwnTank);
  const int change = _maxHealthAdded.GetWholeValue(controller);
  // The maximum comes first, as health is then clamped to the new one. With 80 of 100, a change of
  // +20 gives 100 of 120, and -50 gives 50 of 50.
  max->SetValue(std::max(1, Plus(*max, change)));
  // An opposing tank at 0 health stays at 0 when its maximum shrinks. Since the maximum is at
  // least 1, the range of the clamp is never empty.
  const int least = change >= 1 || isTargetOwnTank ? 1 : 0;
  health->SetValue(Clamp(Plus(*health, std::max(0, change)), least, max->Value()));
}

}  // namespace gearlock
