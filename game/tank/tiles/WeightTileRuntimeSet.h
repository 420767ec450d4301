#pragma once
#include "game/core/Core.h"

namespace gearlock {

class WeightLimitTile;

/// The weight-limit tiles that are enabled.
class WeightTileRuntimeSet : public DataAsset {
  ENGINE_CLASS(WeightTileRuntimeSet, DataAsset)

 public:
  void Add(Ref<WeightLimitTile> tile);
  void Remove(Ref<WeightLimitTile> tile);
  void GroupingUpdate() { onValueChange(); }

  int GetItemCount() const { return items.Count(); }
  // None where there is none.
  Ref<WeightLimitTile> GetItem(int index) const;
  Ref<WeightLimitTile> GetNearestWeightLimitTileFromPosition(const Vector3& position) const;
  Ref<WeightLimitTile> GetWeightTileOnPosition(const Vector3& position) const;
  /// Eight places, clockwise from the north.
  List<Ref<WeightLimitTile>> GetNearbyWeightTile(const Vector2Int& cell) const;

  Chain<void()> onValueChange;

 private:
  Ref<WeightLimitTile> TileOn(const Vector2Int& cell) const;

  List<Ref<WeightLimitTile>> items;
};

}  // namespace gearlock
