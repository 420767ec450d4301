#pragma once
#include "game/core/Core.h"

namespace gearlock {

class ItemResourceData;

/// The projectiles owned in a run, in the order in which they were gained.
class ItemResDataBankVar : public DataAsset {
  ENGINE_CLASS(ItemResDataBankVar, DataAsset)

 public:
  Chain<void(Ref<ItemResourceData>)> OnAdd, OnRemove, OnUpgraded;
  Chain<void()> OnChange;

  const List<Ref<ItemResourceData>>& Value() const { return _value; }

  void AddNewProjectile(Ref<ItemResourceData> newProjectile);
  /// Puts its upgrade in the place of the first entry of that kind.
  void UpgradeProjectile(Ref<ItemResourceData> projectile);
  /// Notifies also when the bank held none.
  void RemoveProjectile(Ref<ItemResourceData> removedProjectile);

  // These notify nobody.
  void CreateNew(const List<Ref<ItemResourceData>>& newProjectiles) { _value = newProjectiles; }
  void Clear() { _value.Clear(); }

 private:
  List<Ref<ItemResourceData>> _value;
};

}  // namespace gearlock
