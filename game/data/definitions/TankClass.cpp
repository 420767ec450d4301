#include "game/data/definitions/TankClass.h"

#include "game/character/Crew.h"

namespace gearlock {

DESCRIBE(TankClass) {
  FIELDS(_initialHealthPerSection, _bonusHealthOnHardPerSection, _healthFactorPerPlayer, _aiBonusDifficulty, convertTo,
         _moneyRewardPerSection, mobileReducePercentage);
}

int TankClass::GetInitialHealth(int sectionIndex, bool isHard, bool isBoss) const {
  const float crew = _healthFactorPerPlayer.Evaluate(static_cast<float>(CrewSize()));
  const auto health = [&](const Curve& curve) {
    return RoundToInt(curve.Evaluate(static_cast<float>(sectionIndex)) * mobileReducePercentage * crew);
  };
  return health(_initialHealthPerSection) + (isHard || isBoss ? health(_bonusHealthOnHardPerSection) : 0);
}

int TankClass::GetMoney(int section) const {
  return RoundToInt(_moneyRewardPerSection.Evaluate(static_cast<float>(section)));
}

std::string TankClass::ClassInfo() const {
  std::string normal, hard, money;
  const auto cell = [](int number) { return (number == 0 ? "" : std::to_string(number)) + " "; };
  for (int section = 0; section < 5; ++section) {
    normal += cell(GetInitialHealth(section, false, false));
    hard += cell(GetInitialHealth(section, true, false));
    money += cell(GetMoney(section));
  }
  return fmt::format("Health Normal : {}\nHealth Hard    : {}\n\nMoney           : {}", normal, hard, money);
}

}  // namespace gearlock
