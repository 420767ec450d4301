#pragma once
#include "game/modifier/ModifierEffect.h"

namespace gearlock {

class IntVariable;
class ItemResourceColor;

/// Raises its trigger. Its descendants write to a variable instead; they round halves to even.
class ModifierEffectIntFunction : public ModifierEffect {
  ENGINE_CLASS(ModifierEffectIntFunction, ModifierEffect)

 public:
  void ExecuteEffect(Data data, Controller controller) override;

 protected:
  void MultiplyVariable(float factor) const;
  /// Nothing undoes a factor of 0.
  void DivideVariable(float factor) const;

  float _value = 0;
  Ref<IntVariable> _intVariable;
  Ref<GameEvent> _modifierTrigger;
};

class ModifierEffectAddInt : public ModifierEffectIntFunction {
  ENGINE_CLASS(ModifierEffectAddInt, ModifierEffectIntFunction)
  void ExecuteEffect(Data data, Controller controller) override;
};

class ModifierEffectSetInt : public ModifierEffectIntFunction {
  ENGINE_CLASS(ModifierEffectSetInt, ModifierEffectIntFunction)
  void ExecuteEffect(Data data, Controller controller) override;
};

/// Multiplies by the value; its removal divides once.
class ModifierEffectSetIntByPercentage : public ModifierEffectIntFunction {
  ENGINE_CLASS(ModifierEffectSetIntByPercentage, ModifierEffectIntFunction)
  void ExecuteEffect(Data data, Controller controller) override;
  void ExecuteEffectRemoved(Data, Controller) override { DivideVariable(_value); }
};

/// Its removal undoes all its runs.
class ModifierEffectSetIntByPercentageAccumulate : public ModifierEffectSetIntByPercentage {
  ENGINE_CLASS(ModifierEffectSetIntByPercentageAccumulate, ModifierEffectSetIntByPercentage)
  void ExecuteEffect(Data data, Controller controller) override;
  void ExecuteEffectRemoved(Data data, Controller controller) override { ClearValue(data, controller); }
  void ClearValue(Data data, Controller controller) override;

  int _change = 0;  // by all runs
};

class ModifierEffectHeal : public ModifierEffect {
  ENGINE_CLASS(ModifierEffectHeal, ModifierEffect)

 public:
  void ExecuteEffect(Data data, Controller controller) override;

 protected:
  virtual void Heal();

  float _healValue = 0;
  Ref<IntVariable> _healthVariable, _healthMaxVariable;  // without a maximum nothing limits it
  Ref<GameEvent> _modifierTrigger;
};

/// The value is a share of the maximum.
class ModifierEffectHealByPrecentage : public ModifierEffectHeal {
  ENGINE_CLASS(ModifierEffectHealByPrecentage, ModifierEffectHeal)
  void Heal() override;
};

// These two act as their bases.
class ModifierEffectAddIntOnKillMonster : public ModifierEffectHeal {
  ENGINE_CLASS(ModifierEffectAddIntOnKillMonster, ModifierEffectHeal)
};

class ModifierEffectAddIntPercentageOnKillMonster : public ModifierEffectHealByPrecentage {
  ENGINE_CLASS(ModifierEffectAddIntPercentageOnKillMonster, ModifierEffectHealByPrecentage)
};

/// Heals after a row of shots of one colour.
class ModifierEffectProjectileRowHeal : public ModifierEffect {
  ENGINE_CLASS(ModifierEffectProjectileRowHeal, ModifierEffect)
  void ExecuteEffectOnProjectile(Shot itemData, Data data, Controller controller) override;
  void ClearValue(Data, Controller) override { _rowCount = 0; }

  int _healValue = 0;
  Ref<IntVariable> _healthVariable, _healthMaxVariable;
  int _rowNeeded = 0;
  Ref<GameEvent> _modifierTrigger;

  Ref<ItemResourceColor> _lastItemType;
  int _rowCount = 0;
};

}  // namespace gearlock
