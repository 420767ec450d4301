/*
 * Keeps the list of weight-limit tiles and finds them by index, by nearest position or by grid
 * cell. Cell lookups work out each tile's cell from its position at the time of the call, so
 * nothing needs updating when a tile moves. Add and Remove raise onValueChange only if the list
 * really changed.
 */
#include "game/tank/tiles/WeightTileRuntimeSet.h"

#include "engine/object/Describe.h"
#include "game/data/registry/SetQueries.h"
#include "game/gameplay/grid/ItemGridPositionManager.h"
#include "game/tank/tiles/WeightLimitTile.h"

namespace gearlock {

DESCRIBE(WeightTileRuntimeSet) {}

void WeightTileRuntimeSet::Add(Ref<WeightLimitTile> tile) {
  if (members::AddOnce(items, tile)) onValueChange();
}

void WeightTileRuntimeSet::Remove(Ref<WeightLimitTile> tile) {
  if (items.Remove(tile)) onValueChange();
}

Ref<WeightLimitTile> WeightTileRuntimeSet::GetItem(int index) const {
  return index >= 0 && index < items.Count() ? items[index] : nullptr;
}

Ref<WeightLimitTile> WeightTileRuntimeSet::GetNearestWeightLimitTileFromPosition(const Vector3& position) const {
  return members::Nearest(items, position);
}

// Scans in list order, so the first tile wins if two share a cell. GetItem's range check turns a
// failed search into null.
Ref<WeightLimitTile> WeightTileRuntimeSet::TileOn(const Vector2Int& cell) const {
  return GetItem(items.FindIndex([&](const Ref<WeightLimitTile>& tile) {
    return tile && ItemGridPositionManager::GetIntGridPositionAt(tile->Position()) == cell;
  }));
}

Ref<WeightLimitTile> WeightTileRuntimeSet::GetWeightTileOnPosition(const Vector3& position) const {
  return TileOn(ItemGridPositionManager::GetIntGridPositionAt(position));
}

// Empty cells stay in the result as null, so an index stands for a direction: 0 is north, 2 east,
// 4 south, 6 west.
List<Ref<WeightLimitTile>> WeightTileRuntimeSet::GetNearbyWeightTile(const Vector2Int& cell) const {
  constexpr Vector2Int kSteps[] = {{0, 1}, {1, 1}, {1, 0}, {1, -1}, {0, -1}, {-1, -1}, {-1, 0}, {-1, 1}};
  List<Ref<WeightLimitTile>> around;
  for (const Vector2Int& step : kSteps) around.Add(TileOn(cell + step));
  return around;
}

}  // namespace gearlock
