/*
 * Holds connectible pieces and answers which of them lie on a cell. Several may share one, so the
 * answer is a list, empty for a free cell.
 */
#pragma once
#include "game/core/observable/RuntimeSet.h"
#include "game/tank/belts/ConnectibleObject.h"

namespace gearlock {

class ConnectibleSet : public RuntimeSet<Ref<ConnectibleObject>> {
  ENGINE_CLASS(ConnectibleSet, RuntimeSet)

 public:
  /// All pieces that lie on the floor.
  ASSET(ConnectibleSet, ActiveSet, "RuntimeSets/ConnectibleSet_Active");

  List<Ref<ConnectibleObject>> GetConnectiblesOnGridPos(Vector2Int cell);
  List<Ref<ConnectibleObject>> GetConnectiblesOnPos(Vector3 position);
};

}  // namespace gearlock
