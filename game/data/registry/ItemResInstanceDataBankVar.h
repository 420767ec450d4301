#pragma once
#include "game/core/Core.h"

namespace gearlock {

class ItemResourceInstanceData;

/// Live projectiles in a row, such as a dispenser's queue.
class ItemResInstanceDataBankVar : public DataAsset {
  ENGINE_CLASS(ItemResInstanceDataBankVar, DataAsset)

 public:
  WiredEvent<> onValueChange;

  const List<Shared<ItemResourceInstanceData>>& Value() const { return _value; }

  void AddNewProjectile(Shared<ItemResourceInstanceData> newProjectile);
  void RemoveAt(int idx);
  void RemoveProjectile(Shared<ItemResourceInstanceData> removedProjectile);
  void CreateNew(const List<Shared<ItemResourceInstanceData>>& newProjectiles);
  /// Notifies nobody.
  void Clear() { _value.Clear(); }

 private:
  List<Shared<ItemResourceInstanceData>> _value;
};

}  // namespace gearlock
