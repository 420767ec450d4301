/*
 * Keeps a list of item views and offers searches over it by distance from a given point.
 */
#pragma once
#include "game/core/Core.h"

namespace gearlock {

class ItemResourceView;

/// Projectiles on the tank's floor and belts.
class ItemResourceSet : public DataAsset {
  ENGINE_CLASS(ItemResourceSet, DataAsset)

 public:
  // Public, so the list can also change without a call to Add or Remove.
  List<Ref<ItemResourceView>> items;

  void Add(Ref<ItemResourceView> item);
  void Remove(Ref<ItemResourceView> item) { items.Remove(item); }

  float GetNearestItemDistanceFrom(const Vector3& initialPosition) const;
  Ref<ItemResourceView> GetNearestItemResource(const Vector3& initialPosition) const;
  Ref<ItemResourceView> GetFurthestItemResource(const Vector3& initialPosition) const;
  Ref<ItemResourceView> GetFirstItemOnSet() const;
};

}  // namespace gearlock
