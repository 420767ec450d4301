/*
 * Effects that change int variables named by their assets, such as a health value, when a modifier
 * runs or a shot is made ready. The first family adds, sets or multiplies, and two of its members
 * take their change back on removal. The healing effects share one frame, in which a virtual Heal
 * does the arithmetic, while the row heal counts shots by colour. Unset variables are skipped, and
 * sums are clamped only where a maximum is given.
 */
#include "game/modifier/effects/VariableEffects.h"

#include "engine/object/Describe.h"
#include "game/core/events/GameEvent.h"
#include "game/core/observable/Variables.h"
#include "game/gameplay/items/ItemResourceInstanceData.h"
#include "game/gameplay/items/ProjectileType.h"
#include "game/modifier/ModifierController.h"

namespace gearlock {

namespace {

/// Within 0 and the maximum, if there is one.
void AddTo(IntVariable& variable, int amount, const Ref<IntVariable>& maximum = {}) {
  const int sum = ToInt(static_cast<double>(variable.Value()) + amount);
  // Without a maximum there is no lower limit either: 3 and an amount of -5 give -2, but 0 with a
  // maximum.
  variable.SetValue(maximum ? Clamp(sum, 0, maximum->Value()) : sum);
}

}  // namespace

DESCRIBE(ModifierEffectIntFunction) { FIELDS(_value, _intVariable, _modifierTrigger); }

void ModifierEffectIntFunction::ExecuteEffect(Data data, Controller controller) {
  RaiseIfSet(_modifierTrigger);
  controller->OnModEffectActivated(data);
}

void ModifierEffectIntFunction::MultiplyVariable(float factor) const {
  if (_intVariable) _intVariable->SetValue(RoundToInt(factor * static_cast<float>(_intVariable->Value())));
}

// Rounding can keep this from restoring the old value: 25 times 0.5 is 12.5, rounded to 12, and 12
// / 0.5 is 24.
void ModifierEffectIntFunction::DivideVariable(float factor) const {
  if (_intVariable && factor != 0)
    _intVariable->SetValue(RoundToInt(static_cast<float>(_intVariable->Value()) / factor));
}

DESCRIBE(ModifierEffectAddInt) {}

void ModifierEffectAddInt::ExecuteEffect(Data data, Controller controller) {
  if (_intVariable) AddTo(*_intVariable, RoundToInt(_value));
  controller->OnModEffectActivated(data);
}

DESCRIBE(ModifierEffectSetInt) {}

void ModifierEffectSetInt::ExecuteEffect(Data data, Controller controller) {
  if (_intVariable) _intVariable->SetValue(RoundToInt(_value));
  controller->OnModEffectActivated(data);
}

DESCRIBE(ModifierEffectSetIntByPercentage) {}

void ModifierEffectSetIntByPercentage::ExecuteEffect(Data data, Controller controller) {
  MultiplyVariable(_value);
  controller->OnModEffectActivated(data);
  controller->TrackAppliedEffect(data, this);
}

DESCRIBE(ModifierEffectSetIntByPercentageAccumulate) {}

void ModifierEffectSetIntByPercentageAccumulate::ExecuteEffect(Data data, Controller controller) {
  const int before = _intVariable ? _intVariable->Value() : 0;
  MultiplyVariable(_value);
  // Records the change after rounding, so that the sum matches what the variable really went
  // through. From 10 with a factor of 1.5 the runs give 15 and 22, and _change is 5 + 7 = 12. If 4
  // more come in, removal leaves 26 - 12 = 14.
  if (_intVariable) _change += _intVariable->Value() - before;
  controller->OnModEffectActivated(data);
  controller->TrackAppliedEffect(data, this);
}

/// No share of what has come in since.
void ModifierEffectSetIntByPercentageAccumulate::ClearValue(Data, Controller) {
  // Set to 0 at once, so that a removal after a clear does not subtract the same change again.
  const int change = std::exchange(_change, 0);
  if (_intVariable) AddTo(*_intVariable, -change);
}

DESCRIBE(ModifierEffectHeal) { FIELDS(_healValue, _healthVariable, _healthMaxVariable, _modifierTrigger); }

void ModifierEffectHeal::ExecuteEffect(Data data, Controller controller) {
  // Heal overrides rely on this check and use the variable without one of their own.
  if (!_healthVariable) return;
  Heal();
  controller->OnModEffectActivated(data);
  RaiseIfSet(_modifierTrigger);
}

void ModifierEffectHeal::Heal() { AddTo(*_healthVariable, RoundToInt(_healValue), _healthMaxVariable); }

DESCRIBE(ModifierEffectHealByPrecentage) {}

void ModifierEffectHealByPrecentage::Heal() {
  if (!_healthMaxVariable) return;
  const int max = _healthMaxVariable->Value();
  // The share is added before rounding: 0.25 of a maximum of 80 on top of 70 is 90, which is then
  // cut to 80.
  const float healed = _healValue * static_cast<float>(max) + static_cast<float>(_healthVariable->Value());
  _healthVariable->SetValue(Clamp(RoundToInt(healed), 0, max));
}

DESCRIBE(ModifierEffectAddIntOnKillMonster) {}
DESCRIBE(ModifierEffectAddIntPercentageOnKillMonster) {}

DESCRIBE(ModifierEffectProjectileRowHeal) {
  FIELDS(_healValue, _healthVariable, _healthMaxVariable, _rowNeeded, _modifierTrigger);
}

void ModifierEffectProjectileRowHeal::ExecuteEffectOnProjectile(Shot itemData, Data, Controller) {
  if (!_healthVariable || _healthVariable->Value() < 1) return;  // shots still leave a wreck
  const Ref<ItemResourceColor> color = itemData->currentData->ItemColor();
  // A shot of another colour starts a new row at 1. With three needed, red, red, blue, blue, blue
  // counts 1, 2, 1, 2, 3 and heals at the fifth shot.
  _rowCount = color == _lastItemType ? _rowCount + 1 : 1;
  _lastItemType = color;
  if (_rowCount != _rowNeeded) return;
  // The next shot of this colour counts as 1 again, so a long row heals once for every _rowNeeded
  // shots.
  _rowCount = 0;
  AddTo(*_healthVariable, _healValue, _healthMaxVariable);
  RaiseIfSet(_modifierTrigger);
}

}  // namespace gearlock
