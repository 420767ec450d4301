#pragma once
#include "game/modifier/effects/ConditionEffects.h"

namespace gearlock {

class ItemResourceColor;
class ItemResourceData;
class TankBuff;

/// Passes a shot on to its effects when it is of a certain kind.
class ModifierEffectOnProjectileSelector : public ModifierEffectCondition {
  ENGINE_CLASS(ModifierEffectOnProjectileSelector, ModifierEffectCondition)

 public:
  void ExecuteEffectOnProjectile(Shot itemData, Data data, Controller controller) override;

 protected:
  virtual bool Selects(const ItemResourceData&, Controller) const { return true; }
};

class ModifierEffectOnProjectileSelectorColor : public ModifierEffectOnProjectileSelector {
  ENGINE_CLASS(ModifierEffectOnProjectileSelectorColor, ModifierEffectOnProjectileSelector)
  bool Selects(const ItemResourceData& kind, Controller) const override;

  Ref<ItemResourceColor> _color;
};

class ModifierEffectOnProjectileSelectorHasDebuff : public ModifierEffectOnProjectileSelector {
  ENGINE_CLASS(ModifierEffectOnProjectileSelectorHasDebuff, ModifierEffectOnProjectileSelector)
  bool Selects(const ItemResourceData& kind, Controller) const override;

  bool isSpecificDebuff = false;  // else any
  Ref<TankBuff> checkedBuff;
};

class ModifierEffectOnProjectileSelectorTrash : public ModifierEffectOnProjectileSelector {
  ENGINE_CLASS(ModifierEffectOnProjectileSelectorTrash, ModifierEffectOnProjectileSelector)
  bool Selects(const ItemResourceData& kind, Controller controller) const override;
};

class ModifierEffectOnProjectileSelectorUpgradeable : public ModifierEffectOnProjectileSelector {
  ENGINE_CLASS(ModifierEffectOnProjectileSelectorUpgradeable, ModifierEffectOnProjectileSelector)
  bool Selects(const ItemResourceData& kind, Controller) const override;
};

}  // namespace gearlock
