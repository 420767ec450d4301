#pragma once
#include "game/core/Core.h"

namespace gearlock {

class TankEnvironmentObject;

/// The furniture of the tank's interior.
class TankEnvironmentSet : public DataAsset {
  ENGINE_CLASS(TankEnvironmentSet, DataAsset)

 public:
  List<Ref<TankEnvironmentObject>> items;

  void Add(Ref<TankEnvironmentObject> object);
  void Remove(Ref<TankEnvironmentObject> object) { items.Remove(object); }

  int ItemCount() const { return items.Count(); }
  float GetNearestItemDistanceFrom(const Vector3& initialPosition) const;
  Ref<TankEnvironmentObject> GetNearestObject(const Vector3& initialPosition) const;
  Ref<TankEnvironmentObject> GetFurthestObject(const Vector3& initialPosition) const;
  Ref<TankEnvironmentObject> GetRandomObject() const;
  /// Different ones, as many as there are at most.
  List<Ref<TankEnvironmentObject>> GetRandomObject(int num) const;
  /// Those on cells that a player can reach.
  List<Ref<TankEnvironmentObject>> GetAllAccessibleObject() const;
  List<Ref<TankEnvironmentObject>> GetObjectsAtTile(const Vector2Int& tilePosition) const;
  /// Destroys those on the cells from the one at `corner` towards +x and +z.
  void ClearFootprint(const Vector3& corner, const Vector2Int& size) const;
};

}  // namespace gearlock
