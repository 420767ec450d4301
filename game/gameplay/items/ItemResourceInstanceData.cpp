/*
 * Holds the changing numbers of one live projectile. currentData supplies the base of each number,
 * effectors alter it, and the results are stored in fields for others to read. ChangeTo replaces
 * the base and resets the numbers without effectors; OnDataChange works the effectors in again, so
 * it has to follow where they should still count.
 */
#include "game/gameplay/items/ItemResourceInstanceData.h"

#include "game/character/Crew.h"

namespace gearlock {

DESCRIBE(ItemResourceInstanceData) {}
DESCRIBE(ItemResourceModel) {}

ItemResourceInstanceData::ItemResourceInstanceData(Ref<ItemResourceData> data) : initialData(data) { ChangeTo(data); }

// Starts from the source's initialData, so upgrades, effectors and lost durability are not carried
// over.
ItemResourceInstanceData::ItemResourceInstanceData(const Shared<ItemResourceInstanceData>& source)
    : ItemResourceInstanceData(source->initialData) {}

void ItemResourceInstanceData::ChangeTo(Ref<ItemResourceData> newData) {
  currentData = newData->MakeWorkingCopy();
  UpdateData();
}

void ItemResourceInstanceData::UpdateData() {
  Damage = currentData->Damage();
  Durability = MaxDurability = currentData->MidAirDamage();
  Speed = currentData->AirSpeed();
  Debuffs = currentData->debuffs;
  IsDivineShield = false;
  onDamageChanged();
}

void ItemResourceInstanceData::OnDataChange() {
  UpdateSpeed();
  UpdateDamage();
  UpdateDurability();
}

// The sum is made in double because an int sum could overflow. The result stops at 0 but is not
// capped at MaxDurability.
void ItemResourceInstanceData::AddCurrentDurability(int addedDurability) {
  Durability = std::max(0, ToInt(static_cast<double>(Durability) + addedDurability));
  onDurabilityChanged();
}

void ItemResourceInstanceData::AddDamageEffector(Effector effector) {
  _damageEffector.AddEffector(effector);
  UpdateDamage();
  onDamageChanged();
}

void ItemResourceInstanceData::AddDurabilityEffector(Effector effector) {
  if (!_hasUpdatedDurability) UpdateDurability();  // the first effector builds on the kind's durability alone
  _durabilityEffector.AddEffector(effector);
  UpdateDurability();
}

void ItemResourceInstanceData::AddSpeedEffector(Effector effector) {
  _speedEffector.AddEffector(effector);
  UpdateSpeed();
}

void ItemResourceInstanceData::RemoveSpeedEffector(Effector effector) {
  _speedEffector.RemoveEffector(effector);
  UpdateSpeed();
}

void ItemResourceInstanceData::UpdateDamage() {
  Damage = ToInt(ApplyEffectors(static_cast<float>(currentData->Damage()), _damageEffector.AppliedEffects()));
}

void ItemResourceInstanceData::UpdateSpeed() {
  Speed = std::max(1e-5f, ApplyEffectors(currentData->AirSpeed(), _speedEffector.AppliedEffects()));
}

// A higher maximum also raises the current value by the difference; a lower one only trims what
// exceeds it. With 6 of 10 left, a new maximum of 14 gives 10 of 14, and a later one of 8 gives 8
// of 8.
void ItemResourceInstanceData::UpdateDurability() {
  _hasUpdatedDurability = true;
  const auto base = static_cast<float>(currentData->MidAirDamage());
  const int most = std::max(1, ToInt(ApplyEffectors(base, _durabilityEffector.AppliedEffects())));
  if (most > MaxDurability)
    AddCurrentDurability(most - MaxDurability);
  else if (most < Durability)
    AddCurrentDurability(most - Durability);
  // Set last, since the comparisons above need the old maximum.
  MaxDurability = most;
}

void ItemResourceInstanceData::ApplyTankProjectileAction(Ref<TankProjectileAction> action) {
  // Queued before the listeners are told, so that they find the action when they take the list.
  _delayedProjectileActions.Add(action);
  _onAddingProjectileAction();
}

void ItemResourceInstanceData::ApplyVFXSpawnData(Shared<VFXSpawnerData> vfxData) {
  _delayedVFXSpawn.Add(std::move(vfxData));
  _onAddingVFXData();
}

void ItemResourceInstanceData::SetupEvent(Notice onFired, Notice onTransformedIntoEnemy, Notice onEnemyDie) {
  _onFired = std::move(onFired);
  _onTransformedIntoEnemy = std::move(onTransformedIntoEnemy);
  _onEnemyDie = std::move(onEnemyDie);
}

void ItemResourceInstanceData::Merged() {
  Fired();
  if (CrewSize() >= 2) EnemyKilled();
}

}  // namespace gearlock
