/*
 * Describes a difficulty level, rejects values out of range once it is loaded, and looks up its
 * name.
 */
#include "game/data/definitions/DifficultySettingData.h"

#include "engine/object/Describe.h"
#include "game/presentation/text/GameTextManager.h"

namespace gearlock {

DESCRIBE(DifficultySettingData) {
  FIELDS(_textID, DifficultyValue, BulletMovementSpeedMultiplier, EnemyPrepareConveyorTimeMultiplier,
         EnemyDownTimeMultiplier, MonsterHealthMultiplier, MonsterMovementSpeedMultiplier,
         IntraTankInteractionTimeMultiplier, ConveyorBeltSpeedMultiplier, SpecialBeltBonusDurability,
         WeightLimitExtraWarningTick);
  TEXT_IDS(_textID);
}

void DifficultySettingData::OnLoaded() {
  // The smallest multiplier stands for all seven, so a single 0 is enough to throw, while exactly
  // 0.01f passes. A new multiplier has to join this list to be checked.
  if (std::min({BulletMovementSpeedMultiplier, EnemyPrepareConveyorTimeMultiplier, EnemyDownTimeMultiplier,
                MonsterHealthMultiplier, MonsterMovementSpeedMultiplier, IntraTankInteractionTimeMultiplier,
                ConveyorBeltSpeedMultiplier}) < 0.01f)
    throw std::runtime_error("a difficulty's multipliers are at least 0.01");
  // Unlike the multipliers, these may be 0, which adds nothing.
  if (SpecialBeltBonusDurability < 0 || WeightLimitExtraWarningTick < 0)
    throw std::runtime_error("a difficulty's bonuses are at least 0");
}

std::string DifficultySettingData::DifficultyName() const { return GameTextManager::GetTextValue(_textID); }

}  // namespace gearlock
