/*
 * Answers matchup questions from two lists kept by the attacking type. Asked from the defending
 * side, it looks itself up in the attacker's lists, so a matchup is entered once, with the
 * attacker.
 */
#include "game/gameplay/items/ProjectileType.h"

namespace gearlock {

DESCRIBE(ItemResourceColor) { FIELDS(TintColor); }

DESCRIBE(ProjectileType) {
  FIELDS(strongAttackingTarget, weakAttackingTarget, ItemColor, ingridient, primaryIngridient, secondaryIngridients);
}

bool ProjectileType::IsSuperEffectiveAttacking(Ref<ProjectileType> targetType) const {
  return strongAttackingTarget.Contains(targetType);
}

bool ProjectileType::IsNotEffectiveAttacking(Ref<ProjectileType> targetType) const {
  return weakAttackingTarget.Contains(targetType);
}

// Without a source type there is no resistance.
bool ProjectileType::IsResistingAttackedFrom(Ref<ProjectileType> sourceType) const {
  return sourceType && sourceType->weakAttackingTarget.Contains(this);
}

bool ProjectileType::IsWeakAttackedFrom(Ref<ProjectileType> sourceType) const {
  return sourceType && sourceType->strongAttackingTarget.Contains(this);
}

}  // namespace gearlock
