/*
 * Describes heroes, rates their starting projectiles and deals out their treasures. The rating is
 * computed afresh at each call, while the treasure picker is kept between calls.
 */
#include "game/data/definitions/HeroVariable.h"

#include "game/data/definitions/TankVariable.h"
#include "game/data/registry/FactionExtension.h"
#include "game/gameplay/items/ItemResourceData.h"
#include "game/modifier/ModifierData.h"

namespace gearlock {

DESCRIBE(HeroVariable) {
  FIELDS(HeroName, HeroTank, StartingModifiers, TreasurePossibilities, HeroColor, _factionAllignment, _portraitName);
  REQUIRED(HeroTank);
}

DESCRIBE(HeroList) { FIELDS(HeroVariableList); }

Ref<FactionData> HeroVariable::factionAllignment() const { return FactionExtension::GetFaction(_factionAllignment); }

float HeroVariable::GetHeroAverageProjectileValue() const {
  float value = 0, seconds = 0;
  for (const Ref<ItemResourceData>& projectile : HeroTank->PlayerStartingProjectiles) {
    if (!projectile) continue;
    value += projectile->GetProjectileValue();
    seconds += projectile->GetProjectileLoadTime();
  }
  // Divides the totals, so slow projectiles weigh more: values 10 and 20 with load times of 2 and
  // 3 seconds give 30 / 5 = 6. No load time at all gives 0.
  return seconds > 0 ? value / seconds : 0;
}

std::string HeroVariable::GetRandomTreasure() {
  // Built once, since a new picker would forget what has already come.
  if (!_randomTreasure) _randomTreasure.emplace(TreasurePossibilities);
  return _randomTreasure->RandomPick().Value;
}

}  // namespace gearlock
