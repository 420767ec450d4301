#include "game/modifier/effects/ProjectileSelectors.h"

#include "engine/object/Describe.h"
#include "game/battle/buffs/TankBuff.h"
#include "game/gameplay/items/ItemResourceInstanceData.h"
#include "game/gameplay/items/ProjectileType.h"
#include "game/modifier/ModifierController.h"

namespace gearlock {

DESCRIBE(ModifierEffectOnProjectileSelector) {}

void ModifierEffectOnProjectileSelector::ExecuteEffectOnProjectile(Shot itemData, Data data, Controller controller) {
  if (Selects(*itemData->currentData, controller) != _isNot)
    RunAll(_effectApplied, &ModifierEffect::ExecuteEffectOnProjectile, itemData, data, controller);
}

DESCRIBE(ModifierEffectOnProjectileSelectorColor) { FIELDS(_color); }

bool ModifierEffectOnProjectileSelectorColor::Selects(const ItemResourceData& kind, Controller) const {
  return kind.ItemColor() == _color;
}

DESCRIBE(ModifierEffectOnProjectileSelectorHasDebuff) { FIELDS(isSpecificDebuff, checkedBuff); }

bool ModifierEffectOnProjectileSelectorHasDebuff::Selects(const ItemResourceData& kind, Controller) const {
  return isSpecificDebuff ? kind.debuffs.Contains(checkedBuff) : !kind.debuffs.IsEmpty();
}

DESCRIBE(ModifierEffectOnProjectileSelectorTrash) {}

bool ModifierEffectOnProjectileSelectorTrash::Selects(const ItemResourceData& kind, Controller controller) const {
  return kind.GetID() == controller->OwnFallbackProjectileID();
}

DESCRIBE(ModifierEffectOnProjectileSelectorUpgradeable) {}

bool ModifierEffectOnProjectileSelectorUpgradeable::Selects(const ItemResourceData& kind, Controller) const {
  return static_cast<bool>(kind.upgradableInto);
}

}  // namespace gearlock
