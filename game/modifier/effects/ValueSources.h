#pragma once
#include "game/modifier/effects/ModifierEffectFloatValueGetter.h"

namespace gearlock {

class BoolVariable;
class TankBuff;

/// The shots in flight of a controller's own side, the opposing one, or both.
int CountShotsInFlight(const ModifierController& controller, bool own, bool opposing);

// clang-format off
#define VALUE_SOURCE(Name, ...)                           \
  class Name : public ModifierEffectFloatValueGetter {    \
    ENGINE_CLASS(Name, ModifierEffectFloatValueGetter)    \
    float GetValue(Controller controller) const override; \
    __VA_ARGS__                                           \
  }

// These are the players'; the enemy has no combo and 100 coins.
VALUE_SOURCE(ModifierEffectFloatValueCraftComboCount);
VALUE_SOURCE(ModifierEffectFloatValueMoneyOwned);

// On the players' floor, whoever asks.
VALUE_SOURCE(ModifierEffectFloatValueMonsterCount);
VALUE_SOURCE(ModifierEffectFloatValueScrapCount);

VALUE_SOURCE(ModifierEffectFloatValueConveyorBeltCount,
  bool beltOnSelf = true;
  bool countBroken = true;   // else all
  bool countWarning = true;  // those about to break count as broken
);

VALUE_SOURCE(ModifierEffectFloatValueProjectileOnAirCount,
  bool countOwnProjectile = true;
  bool countOpposingProjectiles = false;
);

VALUE_SOURCE(ModifierEffectFloatValueTankArmor,
  bool isGetOwnTankArmor = true;
);

VALUE_SOURCE(ModifierEffectFloatValueTankHealth,
  bool isGetOwnTankHealth = true;
  bool getAbsoluteValue = false;  // else a share of the maximum
  bool isCalculateMissing = false;
);

/// 1 while the players aim that way, else 0.
VALUE_SOURCE(ModifierEffectTankAimDirectionGetter,
  bool isUpEqual1 = false;
  Ref<BoolVariable> isTankAimUpVariable;
);

/// The buff's stack.
VALUE_SOURCE(ModifierEffectTankHasDebuff,
  bool isTargetSelf = true;
  Ref<TankBuff> tankBuffApplied;
);

#undef VALUE_SOURCE
// clang-format on

/// The battle effects of one name. No effect can hold it.
class ModifierEffectFloatValueBuffDebuff : public DataAsset {
  ENGINE_CLASS(ModifierEffectFloatValueBuffDebuff, DataAsset)

 public:
  float GetValue(Ref<ModifierController> controller) const;
  std::string InfoBox() const;

 private:
  std::string EffectName(bool ofPlayers) const;

  bool _isValueFromSelf = true;
  bool isValueMultiplied = false;  // else summed
  std::string _variableName;       // {0} stands for "Ally" or "Enemy"
};

}  // namespace gearlock
