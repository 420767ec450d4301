#pragma once
#include "game/gameplay/grid/ItemGridPositionManager.h"

namespace gearlock {

/// The centre of a cell of the floor.
inline Vector3 Cell(int x, int y) { return ItemGridPositionManager::GetWorldPositionByGrid({x, y}); }
inline Vector2Int CellOf(const Vector3& position) { return ItemGridPositionManager::GetIntGridPositionAt(position); }
inline Vector2Int CellOf(const Component& thing) { return CellOf(thing.Position()); }
inline Vector2Int CellOf(const Ref<Component>& thing) { return CellOf(*thing); }

}  // namespace gearlock
