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

std::optional<Vector2Int> ConnectibleSet::GapBeside(Vector2Int cell) {
  const auto isInLine = [](const Ref<ConnectibleObject>& piece) {
    return piece->ConnectionStatus() == ConnectibleConnectionStatus::connected;
  };
  if (!GetConnectiblesOnGridPos(cell).Any(isInLine)) return {};
  for (const Ref<ConnectibleObject>& source : _items) {
    if (!source || !source->isPowerSource) continue;
    Ref<ConnectibleObject> last = source;
    for (int left = _items.Count(); left > 0 && !last->isPowerConsumer; --left) {
      const ConnectibleObject::Line next = last->GetNextConnectedConnectibles();
      if (next.IsEmpty()) break;
      last = next.First();
    }
    if (last->isPowerConsumer || last->outwardDirections().IsEmpty()) continue;
    const Vector2Int end = last->CellTowards(last->connectibleState.OutwardDirection());
    const Vector2Int way = end - cell;
    if (std::abs(way.x) + std::abs(way.y) == 1 && GetConnectiblesOnGridPos(end).IsEmpty()) return end;
  }
  return {};
}

}  // namespace gearlock
