#include "game/tank/belts/ConnectibleSet.h"

#include "game/data/registry/SetQueries.h"
#include "game/gameplay/grid/ItemGridPositionManager.h"

namespace gearlock {

DESCRIBE(ConnectibleSet) {}

List<Ref<ConnectibleObject>> ConnectibleSet::GetConnectiblesOnGridPos(Vector2Int cell) {
  return members::Where(_items, [&](const ConnectibleObject& piece) { return piece.Cell() == cell; });
}

List<Ref<ConnectibleObject>> ConnectibleSet::GetConnectiblesOnPos(Vector3 position) {
  return GetConnectiblesOnGridPos(ItemGridPositionManager::GetIntGridPositionAt(position));
}

bool ConnectibleSet::IsGap(Vector2Int cell) {
  return _items.Any([&](const Ref<ConnectibleObject>& source) {
    return source && source->isPowerSource && source->GapAhead() == cell;
  });
}

std::optional<Vector2Int> ConnectibleSet::GapBeside(Vector2Int cell) {
  for (const Ref<ConnectibleObject>& source : _items) {
    const std::optional<Vector2Int> gap = source && source->isPowerSource ? source->GapAhead() : std::nullopt;
    if (gap && std::abs(gap->x - cell.x) + std::abs(gap->y - cell.y) == 1) return gap;
  }
  return {};
}

bool ConnectibleSet::HasLineOn(Vector2Int cell) {
  return GetConnectiblesOnGridPos(cell).Any([](const Ref<ConnectibleObject>& piece) {
    return piece->ConnectionStatus() == ConnectibleConnectionStatus::connected;
  });
}

bool ConnectibleSet::Suits(Vector2Int cell, const ConnectibleState& state) {
  return Suits(cell, state.InwardDirection(), &ConnectibleState::outwardDirections) &&
         Suits(cell, state.OutwardDirection(), &ConnectibleState::inwardDirections);
}

bool ConnectibleSet::Suits(Vector2Int cell, const Ref<ConnectibleDirection>& side,
                           ConnectibleDirections ConnectibleState::*ends) {
  bool isAwaited = false;
  for (const Ref<ConnectibleObject>& piece : members::Living(_items))
    for (const Ref<ConnectibleDirection>& end : piece->connectibleState.*ends) {
      if (piece->CellTowards(end) != cell) continue;
      if (end->compatibleDirections == side) return true;
      isAwaited = true;
    }
  return !isAwaited;
}

}  // namespace gearlock
