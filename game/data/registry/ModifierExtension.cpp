/*
 * Forwards its lookups: a modifier's definition comes from the relic database, the sum from the
 * shared battle-effect variable.
 */
#include "game/data/registry/ModifierExtension.h"

#include "game/battle/effects/BattleEffectVariable.h"
#include "game/data/definitions/RelicDatabase.h"

namespace gearlock {

Ref<ModifierData> ModifierExtension::GetModifier(const std::string& ID) { return RelicDatabase::GetModifier(ID); }

double ModifierExtension::GetValueSum(const std::string& modifier) {
  return BattleEffectVariable::Get()->GetValueSum(modifier);
}

}  // namespace gearlock
