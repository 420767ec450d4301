/*
 * Keeps a row of shared live projectiles and invokes onValueChange after each edit made here, with
 * the row already updated.
 */
#include "game/data/registry/ItemResInstanceDataBankVar.h"

#include "engine/object/Describe.h"
#include "game/gameplay/items/ItemResourceInstanceData.h"

namespace gearlock {

DESCRIBE(ItemResInstanceDataBankVar) {
  FIELDS(onValueChange);
  OPERATIONS(Clear);
}

void ItemResInstanceDataBankVar::AddNewProjectile(Shared<ItemResourceInstanceData> newProjectile) {
  _value.Add(std::move(newProjectile));
  onValueChange.Invoke();
}

void ItemResInstanceDataBankVar::RemoveAt(int idx) {
  // The index is passed on unchecked, so the caller must make sure it lies within the row.
  _value.RemoveAt(idx);
  onValueChange.Invoke();
}

void ItemResInstanceDataBankVar::RemoveProjectile(Shared<ItemResourceInstanceData> removedProjectile) {
  _value.Remove(removedProjectile);
  onValueChange.Invoke();
}

void ItemResInstanceDataBankVar::CreateNew(const List<Shared<ItemResourceInstanceData>>& newProjectiles) {
  // Replaces the whole row with a single event, not one per projectile.
  _value = newProjectiles;
  onValueChange.Invoke();
}

}  // namespace gearlock
