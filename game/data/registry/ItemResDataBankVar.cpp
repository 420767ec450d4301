/*
 * Keeps the projectiles owned in a run and tells listeners about each gain, upgrade and loss. The
 * specific chain runs first and OnChange after it, both once the list is up to date.
 */
#include "game/data/registry/ItemResDataBankVar.h"

#include "engine/object/Describe.h"
#include "game/battle/effects/BattleEffectVariable.h"
#include "game/core/events/TypedEvents.h"
#include "game/data/registry/QueuePopUpExtension.h"
#include "game/gameplay/items/ItemResourceData.h"

namespace gearlock {

DESCRIBE(ItemResDataBankVar) {
  FIELDS(_value);
  OPERATIONS(AddNewProjectile, UpgradeProjectile, RemoveProjectile, Clear);
}

void ItemResDataBankVar::AddNewProjectile(Ref<ItemResourceData> newProjectile) {
  if (BattleEffectVariable::Get()->GetBoolValue("Projectile Always Upgrade") && newProjectile->upgradableInto) {
    // Goes up a single step, even if the upgrade has one of its own. The bank and OnAdd then see
    // only the upgraded kind, and the pop-up is raised before it is in the bank.
    newProjectile = newProjectile->upgradableInto;
    QueuePopUpExtension::GetPopUpUpgradeEvent()->Raise(newProjectile);
  }
  _value.Add(newProjectile);
  OnAdd(newProjectile);
  OnChange();
}

void ItemResDataBankVar::UpgradeProjectile(Ref<ItemResourceData> projectile) {
  const Ref<ItemResourceData> upgrade = projectile->upgradableInto;
  const int index = _value.IndexOf(projectile);
  // Without an upgrade or an owned entry, the bank stays as it is and nobody is notified.
  if (!upgrade || index < 0) {
    Logger::Log(projectile->Name() + " FAIL upgraded!");
    return;
  }
  Logger::Log(projectile->Name() + " successfully upgraded!");
  // Replaced in place, so the order of the bank is kept.
  _value[index] = upgrade;
  OnUpgraded(upgrade);
  OnChange();
  QueuePopUpExtension::GetPopUpUpgradeEvent()->Raise(upgrade);
}

void ItemResDataBankVar::RemoveProjectile(Ref<ItemResourceData> removedProjectile) {
  _value.Remove(removedProjectile);
  OnRemove(removedProjectile);
  OnChange();
}

}  // namespace gearlock
