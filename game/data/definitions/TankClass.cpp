/*
 * Evaluates authored curves at a map section and rounds the results to whole health and money.
 */
#include "game/data/definitions/TankClass.h"

#include "engine/object/Describe.h"

namespace gearlock {

DESCRIBE(TankClass) {
  FIELDS(_initialHealthPerSection, _bonusHealthOnHardPerSection, _aiBonusDifficulty, convertTo, _moneyRewardPerSection,
         mobileReducePercentage);
}

int TankClass::GetInitialHealth(int sectionIndex, bool isHard, bool isBoss) const {
  const auto health = [&](const Curve& curve) {
    // Each curve is scaled and rounded alone: 30.6 and 10.6 at factor 0.5 give 15 + 5 = 20, not
    // the 21 of a rounded sum.
    return RoundToInt(curve.Evaluate(static_cast<float>(sectionIndex)) * mobileReducePercentage);
  };
  // A boss on hard gets the bonus once, not twice.
  return health(_initialHealthPerSection) + (isHard || isBoss ? health(_bonusHealthOnHardPerSection) : 0);
}

int TankClass::GetMoney(int section) const {
  return RoundToInt(_moneyRewardPerSection.Evaluate(static_cast<float>(section)));
}

std::string TankClass::ClassInfo() const {
  std::string normal, hard, money;
  // A zero leaves just the space, so a row can show fewer than five numbers.
  const auto cell = [](int number) { return (number == 0 ? "" : std::to_string(number)) + " "; };
  for (int section = 0; section < 5; ++section) {
    normal += cell(GetInitialHealth(section, false, false));
    hard += cell(GetInitialHealth(section, true, false));
    money += cell(GetMoney(section));
  }
  return fmt::format("Health Normal : {}\nHealth Hard    : {}\n\nMoney           : {}", normal, hard, money);
}

}  // namespace gearlock
