#pragma once
#include "game/modifier/ModifierEffect.h"
#include "game/modifier/effects/ModifierEffectFloatValueGetter.h"

namespace gearlock {

class GameEventInt;

class ModifierEffectTankArmorAdd : public ModifierEffect {
  ENGINE_CLASS(ModifierEffectTankArmorAdd, ModifierEffect)
  void ExecuteEffect(Data data, Controller controller) override;

  bool isTargetOwnTank = true;
  EffectValue _armorAdded;
};

/// Never destroys the own tank, and never revives one.
class ModifierEffectTankHealthAdd : public ModifierEffect {
  ENGINE_CLASS(ModifierEffectTankHealthAdd, ModifierEffect)
  void ExecuteEffect(Data data, Controller controller) override;

  bool isTargetOwnTank = true;
  EffectValue _healthAdded;
  // With both of a side, harm to it goes through them like any other damage.
  Ref<GameEventInt> _allyDamageEvent, _allyDamageEventNormal, _enemyDamageEvent, _enemyDamageEventNormal;
};

/// A gain heals as much.
class ModifierEffectTankMaxHealthAdd : public ModifierEffect {
  ENGINE_CLASS(ModifierEffectTankMaxHealthAdd, ModifierEffect)

 public:
  /// 0 when it depends on the game.
  int HealthAdded() const;

 private:
  void ExecuteEffect(Data data, Controller controller) override;

  bool isTargetOwnTank = true;
  EffectValue _maxHealthAdded;
};

}  // namespace gearlock
