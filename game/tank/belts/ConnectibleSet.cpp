/*
 * Finds pieces by scanning the set and working out each cell from the piece's present position, so
 * a moved piece needs no index updated; world positions are first turned into cells.
 */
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

}  // namespace gearlock
