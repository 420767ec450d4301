/*
 * Keeps the item views and finds them by distance or list order; the distance queries are left to
 * the shared helpers in members.
 */
#include "game/data/registry/ItemResourceSet.h"

#include "engine/object/Describe.h"
#include "game/data/registry/SetQueries.h"
#include "game/gameplay/items/ItemResourceView.h"

namespace gearlock {

DESCRIBE(ItemResourceSet) {}

void ItemResourceSet::Add(Ref<ItemResourceView> item) { members::AddOnce(items, item); }

float ItemResourceSet::GetNearestItemDistanceFrom(const Vector3& initialPosition) const {
  return members::NearestDistance(items, initialPosition);
}

Ref<ItemResourceView> ItemResourceSet::GetNearestItemResource(const Vector3& initialPosition) const {
  return members::Nearest(items, initialPosition);
}

Ref<ItemResourceView> ItemResourceSet::GetFurthestItemResource(const Vector3& initialPosition) const {
  return members::Furthest(items, initialPosition);
}

// Goes by list order, not by distance, and skips empty references.
Ref<ItemResourceView> ItemResourceSet::GetFirstItemOnSet() const {
  for (const Ref<ItemResourceView>& item : items)
    if (item) return item;
  // Reached when the set is empty or holds only empty references, so callers must check the
  // result.
  return {};
}

}  // namespace gearlock
