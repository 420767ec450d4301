#pragma once
#include "game/modifier/effects/ModifierEffectBranch.h"
#include "game/modifier/effects/ModifierEffectFloatValueGetter.h"

namespace gearlock {

/// Runs its effects while something holds.
class ModifierEffectCondition : public ModifierEffectBranch, public IModifierEffectBoolConditionHandler {
  ENGINE_CLASS(ModifierEffectCondition, ModifierEffectBranch)

 public:
  void GetAllModifier(Effects& all) override;
  void ClearValue(Data, Controller) override { _isCurrentlyConditionMet = false; }
  bool IsUsedAsBoolConditionHandler() const override { return _isUsedAsBoolConditionForUI; }
  void GetBoolConditionHandlerInfo(Data, Controller controller, bool& isActive) override {
    isActive = IsValid(controller);
  }

 protected:
  virtual bool IsValid(Controller) const { return true; }

  bool _isNot = false;  // the icon still shows whether it holds
  Effects _effectApplied;

 private:
  void Decide(Data data, Controller controller, const Run& run) override;

  bool _isValueChangeOnMet = false;  // they run when it comes to hold, and are removed when it ceases to
  bool _isUsedAsBoolConditionForUI = true;

  bool _isCurrentlyConditionMet = false;
};

/// Exactly `maxValidCount` shots are in flight.
class ModifierEffectConditionProjectileOnAirCount : public ModifierEffectCondition {
  ENGINE_CLASS(ModifierEffectConditionProjectileOnAirCount, ModifierEffectCondition)
  bool IsValid(Controller controller) const override;

  bool countOwnProjectile = true, countOpposingProjectiles = false;
  int minValidCount = 0;  // takes no part
  int maxValidCount = 0;
};

class ModifierEffectConditionTankHealthPercentage : public ModifierEffectCondition {
  ENGINE_CLASS(ModifierEffectConditionTankHealthPercentage, ModifierEffectCondition)
  bool IsValid(Controller controller) const override;

  bool isOwnTankHealth = true;
  float _minHealthPercentage = 0, _maxHealthPercentage = 0;  // shares of 1, both included
};

/// The value is a positive multiple of the factor.
class ModifierEffectConditionValueFactorOf : public ModifierEffectCondition {
  ENGINE_CLASS(ModifierEffectConditionValueFactorOf, ModifierEffectCondition)
  bool IsValid(Controller controller) const override;

  EffectValue value, factor;
};

class ModifierEffectConditionValueInRange : public ModifierEffectCondition {
  ENGINE_CLASS(ModifierEffectConditionValueInRange, ModifierEffectCondition)
  bool IsValid(Controller controller) const override;

  EffectValue value, minValidValue, maxValidValue;  // both included
};

}  // namespace gearlock
