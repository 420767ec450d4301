/*
 * Tests a condition each time it is run and passes the run on to the effects inside when the test
 * succeeds. The base class does the deciding and remembers the last outcome, while the subclasses
 * only supply IsValid. Nothing is watched between runs, so a change is noticed at the next one.
 */
#include "game/modifier/effects/ConditionEffects.h"

#include "engine/object/Describe.h"
#include "game/core/observable/Variables.h"
#include "game/modifier/ModifierController.h"
#include "game/modifier/effects/ValueSources.h"

namespace gearlock {

DESCRIBE(ModifierEffectCondition) { FIELDS(_isNot, _effectApplied, _isValueChangeOnMet, _isUsedAsBoolConditionForUI); }

// With _isValueChangeOnMet, outcomes of no, yes, yes, no do nothing, run the effects, do nothing,
// then remove them. Without it each met run executes them and nothing is removed here.
void ModifierEffectCondition::Decide(Data data, Controller controller, const Run& run) {
  const bool isMet = IsValid(controller) != _isNot;
  // The exchange stands left of && so that the outcome is stored even when the flag is off.
  const bool areApplied = std::exchange(_isCurrentlyConditionMet, isMet) && _isValueChangeOnMet;
  if (isMet && !areApplied) run(_effectApplied);
  if (!isMet && areApplied) RunAll(_effectApplied, &ModifierEffect::ExecuteEffectRemoved, data, controller);
  // Asked again after the effects have run, so the icon shows what they may have changed.
  if (_isUsedAsBoolConditionForUI) controller->OnModUpdateInEffect(data, IsValid(controller));
}

void ModifierEffectCondition::GetAllModifier(Effects& all) {
  all.Add(this);
  Flatten(_effectApplied, all);
}

DESCRIBE(ModifierEffectConditionProjectileOnAirCount) {
  FIELDS(countOwnProjectile, countOpposingProjectiles, minValidCount, maxValidCount);
}

bool ModifierEffectConditionProjectileOnAirCount::IsValid(Controller controller) const {
  return CountShotsInFlight(*controller, countOwnProjectile, countOpposingProjectiles) == maxValidCount;
}

DESCRIBE(ModifierEffectConditionTankHealthPercentage) {
  FIELDS(isOwnTankHealth, _minHealthPercentage, _maxHealthPercentage);
}

bool ModifierEffectConditionTankHealthPercentage::IsValid(Controller controller) const {
  const auto max = static_cast<float>(controller->TankMaxHealth(isOwnTankHealth)->Value());
  // A maximum below 1 gives a share of 0 instead of a division by zero; 50 of 200 gives 0.25.
  const float share = max < 1 ? 0 : static_cast<float>(controller->TankHealth(isOwnTankHealth)->Value()) / max;
  return _minHealthPercentage <= share && share <= _maxHealthPercentage;
}

DESCRIBE(ModifierEffectConditionValueFactorOf) { FIELDS(value, factor); }

bool ModifierEffectConditionValueFactorOf::IsValid(Controller controller) const {
  const int number = value.GetWholeValue(controller), divisor = factor.GetWholeValue(controller);
  // 6 passes with a factor of 3, but 0 doesn't. The divisor is tested before the remainder, which
  // is undefined for zero.
  return number > 0 && divisor != 0 && number % divisor == 0;
}

DESCRIBE(ModifierEffectConditionValueInRange) { FIELDS(value, minValidValue, maxValidValue); }

bool ModifierEffectConditionValueInRange::IsValid(Controller controller) const {
  const float number = value.GetValue(controller);
  return number <= maxValidValue.GetValue(controller) && number >= minValidValue.GetValue(controller);
}

}  // namespace gearlock
