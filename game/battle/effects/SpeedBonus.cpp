/*
 * Gathers the speed effects of the battle into one SpeedBonus, read afresh at each call.
 */
#include "game/battle/effects/SpeedBonus.h"

#include "game/battle/effects/BattleEffectVariable.h"

namespace gearlock {

SpeedBonus SpeedBonus::OfEffects() {
  const BattleEffectVariable& effects = *BattleEffectVariable::Get();
  const auto sum = [&](std::string_view name) { return static_cast<float>(effects.GetValueSum(name)); };
  // The values fill the fields by position, so their order must match the header's: the percentage
  // comes before the addition. Sums are neutral at 0, the product at 1.
  return {sum("Player Speed Addition On Carry"), sum("Player Speed Addition On Carry Percentage"),
          sum("Player Speed Addition Percentage"), sum("Player Speed Addition"),
          static_cast<float>(effects.GetValueProduct("Player Speed Multiplier"))};
}

}  // namespace gearlock
