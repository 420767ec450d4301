#include "game/data/definitions/DifficultySettingData.h"

#include "engine/object/Describe.h"
#include "game/story/text/GameTextManager.h"

namespace gearlock {

DESCRIBE(DifficultySettingData) {
  FIELDS(_textID, DifficultyValue, BulletMovementSpeedMultiplier, EnemyPrepareConveyorTimeMultiplier,
         EnemyDownTimeMultiplier, MonsterHealthMultiplier, MonsterMovementSpeedMultiplier,
         IntraTankInteractionTimeMultiplier, ConveyorBeltSpeedMultiplier, SpecialBeltBonusDurability,
         WeightLimitExtraWarningTick);
}

std::string DifficultySettingData::DifficultyName() const { return GameTextManager::GetTextValue(_textID); }

}  // namespace gearlock
