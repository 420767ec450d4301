#pragma once
#include "game/core/Core.h"

namespace gearlock {

/// One of the difficulties that the settings offer.
class DifficultySettingData : public DataAsset {
  ENGINE_CLASS(DifficultySettingData, DataAsset)

 public:
  int DifficultyValue = 0;  // its key in the saved settings; the keys run from 0 without gaps
  float BulletMovementSpeedMultiplier = 1;
  float EnemyPrepareConveyorTimeMultiplier = 1;
  float EnemyDownTimeMultiplier = 1;
  float MonsterHealthMultiplier = 1;
  float MonsterMovementSpeedMultiplier = 1;
  float IntraTankInteractionTimeMultiplier = 1;
  float ConveyorBeltSpeedMultiplier = 1;
  int SpecialBeltBonusDurability = 0;
  int WeightLimitExtraWarningTick = 0;

  std::string DifficultyName() const;

 private:
  void OnLoaded() override;

  std::string _textID;
};

}  // namespace gearlock
