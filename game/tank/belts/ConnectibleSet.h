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
  /// A line from a dispenser runs out there.
  bool IsGap(Vector2Int cell);
  /// Where a line from a dispenser runs out next to this cell, if there is such a place.
  std::optional<Vector2Int> GapBeside(Vector2Int cell);
  bool HasLineOn(Vector2Int cell);
  /// False when neighbours of the cell have ends there, but none on this side of it.
  bool Suits(Vector2Int cell, const Ref<ConnectibleDirection>& side, ConnectibleDirections ConnectibleState::*ends);
  /// A belt that is turned like this would go on with the line there.
  bool Suits(Vector2Int cell, const ConnectibleState& state);
};

}  // namespace gearlock
