#include "game/modifier/effects/PowerUpEffects.h"

#include "engine/object/Describe.h"
#include "game/core/observable/Variables.h"
#include "game/data/definitions/MoneyRegulator.h"
#include "game/data/registry/ProjectileScrapSet.h"
#include "game/gameplay/items/ItemResourceInstanceData.h"
#include "game/modifier/ModifierController.h"
#include "game/modifier/effects/ShotEffects.h"

namespace gearlock {

DESCRIBE(ModifierEffectPowerUpShot) {
  FIELDS(_multiplyDamage, _multiplyDurrability, _multiplySpeed, _additionDamage, _additionDurability, _additionSpeed);
}

void ModifierEffectPowerUpShot::ExecuteEffectOnProjectile(Shot itemData, Data, Controller) {
  const auto scale = static_cast<float>(NextScale());
  const auto scaled = [&](float addition, float factor) { return ShotEffector(addition * scale, factor * scale); };
  itemData->AddDamageEffector(scaled(static_cast<float>(_additionDamage), _multiplyDamage));
  itemData->AddSpeedEffector(scaled(_additionSpeed, _multiplySpeed));
  itemData->AddDurabilityEffector(scaled(static_cast<float>(_additionDurability), _multiplyDurrability));
}

DESCRIBE(ModifierEffectPowerShotByScrap) {}

int ModifierEffectPowerShotByScrap::NextScale() { return ProjectileScrapSet::Variable()->ScrapCount(); }

DESCRIBE(ModifierEffectPowerUpShotByMoney) { FIELDS(_powerUpEveryCoins); }

int ModifierEffectPowerUpShotByMoney::NextScale() {
  return _powerUpEveryCoins == 0 ? 0 : MoneyRegulator::GetMoneyVariable()->Value() / _powerUpEveryCoins;
}

DESCRIBE(ModifierEffectPowerUpOvertime) {}
DESCRIBE(ModifierEffectFirstShot) {}
DESCRIBE(ModifierEffectPowerShotByKillMonster) {}
DESCRIBE(ModifierEffectPowerShotByMonsterCount) {}
DESCRIBE(ModifierEffectPowerShotByPercentage) {}
DESCRIBE(ModifierEffectPowerShotOnDebuff) {}
DESCRIBE(ModifierEffectPowerUpShotByHealth) {}
DESCRIBE(ModifierEffectPowerUpShotHealthFull) {}
DESCRIBE(ModifierEffectTrashPowerShotByMonsterCount) {}

}  // namespace gearlock
