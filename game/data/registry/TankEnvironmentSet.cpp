/*
 * Answers questions about the tank's furniture by distance, by chance or by grid cell. The
 * distance and random queries pass the item list to the shared helpers in members, while the cell
 * queries filter it with a predicate. An object's cell is worked out from its current position at
 * each call and isn't stored, so a moved object is found at its new cell.
 */
#include "game/data/registry/TankEnvironmentSet.h"

#include "engine/object/Describe.h"
#include "game/data/registry/SetQueries.h"
#include "game/gameplay/grid/ItemGridPositionManager.h"
#include "game/tank/environment/TankEnvironmentObject.h"

namespace gearlock {

namespace {

// Both cell filters go through this conversion, so they agree on which cell an object stands on.
Vector2Int CellOf(const TankEnvironmentObject& object) {
  return ItemGridPositionManager::GetIntGridPositionAt(object.Position());
}

}  // namespace

DESCRIBE(TankEnvironmentSet) {}

void TankEnvironmentSet::Add(Ref<TankEnvironmentObject> object) { members::AddOnce(items, object); }

float TankEnvironmentSet::GetNearestItemDistanceFrom(const Vector3& initialPosition) const {
  return members::NearestDistance(items, initialPosition);
}

Ref<TankEnvironmentObject> TankEnvironmentSet::GetNearestObject(const Vector3& initialPosition) const {
  return members::Nearest(items, initialPosition);
}

Ref<TankEnvironmentObject> TankEnvironmentSet::GetFurthestObject(const Vector3& initialPosition) const {
  return members::Furthest(items, initialPosition);
}

Ref<TankEnvironmentObject> TankEnvironmentSet::GetRandomObject() const { return members::PickOne(items); }

List<Ref<TankEnvironmentObject>> TankEnvironmentSet::GetRandomObject(int num) const {
  return members::PickSeveral(items, num);
}

List<Ref<TankEnvironmentObject>> TankEnvironmentSet::GetAllAccessibleObject() const {
  return members::Where(items, [](const TankEnvironmentObject& object) {
    return ItemGridPositionManager::IsTileAccesibleByPlayer(CellOf(object));
  });
}

List<Ref<TankEnvironmentObject>> TankEnvironmentSet::GetObjectsAtTile(const Vector2Int& tilePosition) const {
  return members::Where(items, [&](const TankEnvironmentObject& object) { return CellOf(object) == tilePosition; });
}

void TankEnvironmentSet::ClearFootprint(const Vector3& corner, const Vector2Int& size) const {
  const Vector2Int first = ItemGridPositionManager::GetIntGridPositionAt(corner);
  // With first at (4, 7) and a size of 2 by 1, the cells (4, 7) and (5, 7) are cleared. A size of
  // zero or less on either axis clears nothing. GetObjectsAtTile returns a list of its own, so the
  // loop doesn't walk items while objects are being destroyed.
  for (int x = 0; x < size.x; ++x)
    for (int y = 0; y < size.y; ++y)
      for (const Ref<TankEnvironmentObject>& object : GetObjectsAtTile({first.x + x, first.y + y}))
        Destroy(&object->GetObject());
}

}  // namespace gearlock
