#pragma once
#include "engine/math/Curve.h"
#include "game/core/Core.h"

namespace gearlock {

/// How tough and how rewarding opponents of one size are, by map section.
class TankClass : public DataAsset {
  ENGINE_CLASS(TankClass, DataAsset)

 public:
  int GetInitialHealth(int sectionIndex, bool isHard, bool isBoss) const;
  int GetMoney(int section) const;
  float AIBonusDifficulty() const { return _aiBonusDifficulty; }
  /// The first five sections as a table, for balancing.
  std::string ClassInfo() const;

 private:
  Curve _initialHealthPerSection;
  Curve _bonusHealthOnHardPerSection;
  float _aiBonusDifficulty = 0;
  Ref<TankClass> convertTo;  // no rule depends on it at present
  Curve _moneyRewardPerSection;
  float mobileReducePercentage = 0.5f;  // factor of both health curves
};

}  // namespace gearlock
