#pragma once
#include "game/core/Core.h"

namespace gearlock {

class GrabableComponent;

/// Things that can be picked up.
class GrabableSet : public DataAsset {
  ENGINE_CLASS(GrabableSet, DataAsset)

 public:
  List<Ref<GrabableComponent>> items;

  void Add(Ref<GrabableComponent> grabable);
  void Remove(Ref<GrabableComponent> grabable) { items.Remove(grabable); }

  // Of all members, belts or not.
  Ref<GrabableComponent> GetNearestConveyorBelt(const Vector3& initialPosition) const;
  Ref<GrabableComponent> GetFurthestConveyorBelt(const Vector3& initialPosition) const;
  Ref<GrabableComponent> GetRandomGrabable() const;
  List<Ref<GrabableComponent>> GetArray() const;
};

}  // namespace gearlock
