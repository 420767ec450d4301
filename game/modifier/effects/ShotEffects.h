#pragma once
#include "game/modifier/ModifierEffect.h"
#include "game/modifier/effects/ModifierEffectFloatValueGetter.h"

namespace gearlock {

class ItemResourceData;
class StackableEffectorAdditionMultiplicationPair;
class TankProjectileAction;

/// Counts each time it is added to a shot. Equal ones are one asset, so that shots leave none behind.
Ref<StackableEffectorAdditionMultiplicationPair> ShotEffector(float addition, float multiplication);

// A shot's number is (base + all additions) × all multiplications.

class ModifierEffectOnProjectileDamageEffector : public ModifierEffect {
  ENGINE_CLASS(ModifierEffectOnProjectileDamageEffector, ModifierEffect)
  void ExecuteEffectOnProjectile(Shot itemData, Data data, Controller controller) override;

  EffectValue _additionDamageGetter, _multiplyDamageGetter{1};
};

class ModifierEffectOnProjectileDurabilityEffector : public ModifierEffect {
  ENGINE_CLASS(ModifierEffectOnProjectileDurabilityEffector, ModifierEffect)
  void ExecuteEffectOnProjectile(Shot itemData, Data data, Controller controller) override;

  EffectValue _additionDurabilityGetter, _multiplyDurabilityGetter{1};
};

class ModifierEffectOnProjectileSpeedEffector : public ModifierEffect {
  ENGINE_CLASS(ModifierEffectOnProjectileSpeedEffector, ModifierEffect)
  void ExecuteEffectOnProjectile(Shot itemData, Data data, Controller controller) override;

  EffectValue _additionSpeedGetter, _multiplySpeedGetter{1};
};

class ModifierEffectOnProjectileApplyTPA : public ModifierEffect {
  ENGINE_CLASS(ModifierEffectOnProjectileApplyTPA, ModifierEffect)
  void ExecuteEffectOnProjectile(Shot itemData, Data data, Controller controller) override;

  Ref<TankProjectileAction> _tankProjectileAction;
};

/// The own tank fires once more. That shot is a shot like any other, and may bring further ones.
class ModifierEffectBonusShot : public ModifierEffect {
  ENGINE_CLASS(ModifierEffectBonusShot, ModifierEffect)
  void ExecuteEffect(Data data, Controller controller) override;
  void ExecuteEffectOnProjectile(Shot itemData, Data data, Controller controller) override;
  int RandomLane() const;

  bool isShotOnSameLane = false;                      // as the shot that brought it
  bool isShotDirectionOverride = false;               // chance picks the lane
  float shotOnTopChance = 0.5f;                       // of lane 1, which is the lower one
  Ref<ItemResourceData> overrideBonusShotProjectile;  // else what that shot began as
};

/// Destroys a shot when the players have more than `_limit` in flight.
class ModifierEffectLimitShot : public ModifierEffect {
  ENGINE_CLASS(ModifierEffectLimitShot, ModifierEffect)
  void ExecuteEffectOnProjectile(Shot itemData, Data data, Controller controller) override;

  int _limit = 0;
};

/// The nth trash shot gets the addition and the multiplier n times, on damage, durability and speed.
class ModifierEffectEmpowerTrashAmmo : public ModifierEffect {
  ENGINE_CLASS(ModifierEffectEmpowerTrashAmmo, ModifierEffect)
  void ExecuteEffectOnProjectile(Shot itemData, Data data, Controller controller) override;
  void ClearValue(Data, Controller) override { _stackCount = 0; }

  float _multiplier = 0.1f, _addition = 0.1f;
  bool _hasMaxStack = false;
  int _maxStackCount = 1;

  int _stackCount = 0;
};

// These two do nothing.
class ModifierEffectShotAddDebuff : public ModifierEffect {
  ENGINE_CLASS(ModifierEffectShotAddDebuff, ModifierEffect)
};

class ModifierEffectProjectileTypeAddDamage : public ModifierEffect {
  ENGINE_CLASS(ModifierEffectProjectileTypeAddDamage, ModifierEffect)
};

}  // namespace gearlock
