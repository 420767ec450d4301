#pragma once
#include "game/modifier/ModifierEffect.h"

namespace gearlock {

/// Changes a shot's damage, speed and durability at once. Its descendants scale all six numbers, the multipliers too:
/// a scale of 0 leaves a shot that does no harm and stands still.
class ModifierEffectPowerUpShot : public ModifierEffect {
  ENGINE_CLASS(ModifierEffectPowerUpShot, ModifierEffect)

 public:
  void ExecuteEffectOnProjectile(Shot itemData, Data data, Controller controller) override;

 private:
  /// Asked once a shot.
  virtual int NextScale() { return 1; }

  float _multiplyDamage = 1, _multiplyDurrability = 1, _multiplySpeed = 1;
  int _additionDamage = 0, _additionDurability = 0;
  float _additionSpeed = 0;
};

/// By the scrap on the floor.
class ModifierEffectPowerShotByScrap : public ModifierEffectPowerUpShot {
  ENGINE_CLASS(ModifierEffectPowerShotByScrap, ModifierEffectPowerUpShot)
  int NextScale() override;
};

class ModifierEffectPowerUpShotByMoney : public ModifierEffectPowerUpShot {
  ENGINE_CLASS(ModifierEffectPowerUpShotByMoney, ModifierEffectPowerUpShot)
  int NextScale() override;

  int _powerUpEveryCoins = 10;
};

/// The nth shot by n.
class ModifierEffectPowerUpOvertime : public ModifierEffectPowerUpShot {
  ENGINE_CLASS(ModifierEffectPowerUpOvertime, ModifierEffectPowerUpShot)
  int NextScale() override { return ++_stacks; }
  void ClearValue(Data, Controller) override { _stacks = 0; }

  int _stacks = 0;
};

// Other names for the plain power-up. What they speak of is said with a condition around them.
#define PLAIN_POWER_UP(Name)                      \
  class Name : public ModifierEffectPowerUpShot { \
    ENGINE_CLASS(Name, ModifierEffectPowerUpShot) \
  }
PLAIN_POWER_UP(ModifierEffectFirstShot);
PLAIN_POWER_UP(ModifierEffectPowerShotByKillMonster);
PLAIN_POWER_UP(ModifierEffectPowerShotByMonsterCount);
PLAIN_POWER_UP(ModifierEffectPowerShotByPercentage);
PLAIN_POWER_UP(ModifierEffectPowerShotOnDebuff);
PLAIN_POWER_UP(ModifierEffectPowerUpShotByHealth);
PLAIN_POWER_UP(ModifierEffectPowerUpShotHealthFull);
PLAIN_POWER_UP(ModifierEffectTrashPowerShotByMonsterCount);
#undef PLAIN_POWER_UP

}  // namespace gearlock
