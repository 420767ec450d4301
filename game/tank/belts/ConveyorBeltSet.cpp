/*
 * Answers questions about the belts in a set: random picks by condition, nearest and furthest, and
 * what lies on a cell. Queries filter the set anew on each call, so they follow the belts' present
 * state and position. The search for the next belt steps one cell along the output and compares
 * sides there.
 */
#include "game/tank/belts/ConveyorBeltSet.h"

#include "game/data/registry/GlobalConstant.h"
#include "game/data/registry/SetQueries.h"
#include "game/gameplay/grid/ItemGridPositionManager.h"

namespace gearlock {

DESCRIBE(ConveyorBeltSet) {}

namespace {

using Belt = Ref<PipeAssembler>;

// A belt that is merely warned still counts as fresh.
bool IsFresh(const PipeAssembler& belt) { return !belt.IsBreak() && !belt.IsCharging(); }
bool IsConnected(const PipeAssembler& belt) {
  return belt.ConnectionStatus() == ConnectibleConnectionStatus::connected;
}
bool IsFreshAndConnected(const PipeAssembler& belt) { return IsFresh(belt) && IsConnected(belt); }

List<Belt> OnCell(const List<Belt>& belts, Vector2Int cell) {
  return members::Where(belts, [&](const PipeAssembler& belt) {
    // Compares cells, not exact positions, so a belt that lies off its cell's centre is found as
    // well.
    return ItemGridPositionManager::GetIntGridPositionAt(belt.Position()) == cell;
  });
}

}  // namespace

List<Belt> ConveyorBeltSet::GetArray() { return members::Living(_items); }

Belt ConveyorBeltSet::GetRandomConveyor() { return members::PickOne(_items); }
Belt ConveyorBeltSet::GetRandomFreshConveyor() { return members::PickOne(members::Where(_items, IsFresh)); }
Belt ConveyorBeltSet::GetRandomConnectedConveyor() { return members::PickOne(members::Where(_items, IsConnected)); }
Belt ConveyorBeltSet::GetRandomBrokenConveyor() { return members::PickOne(GetAllBrokenConveyor(false)); }

Belt ConveyorBeltSet::GetRandomFreshConnectedConveyor() {
  return members::PickOne(members::Where(_items, IsFreshAndConnected));
}

List<Belt> ConveyorBeltSet::GetAllBrokenConveyor(bool isWarningCounted) {
  // A broken belt is listed in either case; the flag adds those that are warned but still run.
  return members::Where(
      _items, [&](const PipeAssembler& belt) { return belt.IsBreak() || (isWarningCounted && belt.IsWarning()); });
}

Belt ConveyorBeltSet::FindOnGridPosition(Vector2Int cell) {
  const List<Belt> found = OnCell(_items, cell);
  return found.IsEmpty() ? nullptr : found.First();
}

float ConveyorBeltSet::GetNearestCharacterDistanceFrom(Vector3 position) {
  return members::NearestDistance(_items, position);
}
Belt ConveyorBeltSet::GetNearestConveyorBelt(Vector3 position) { return members::Nearest(_items, position); }
Belt ConveyorBeltSet::GetFurthestConveyorBelt(Vector3 position) { return members::Furthest(_items, position); }

ConveyorSearchInfo ConveyorBeltSet::GetNextConveyorFrom(Belt belt) {
  const Vector3 forward = belt->CompConnectible()->connectibleState.OutwardDirection()->vectorDirection;
  // With an output towards (1, 0, 0) the place to look at is one grid size along x from the belt.
  return GetNextConveyor(belt->Position() + forward * GlobalConstant::instance()->gridSize, forward);
}

ConveyorSearchInfo ConveyorBeltSet::GetNextConveyor(Vector3 expectedPosition, Vector3 sourceForwardDir) {
  using enum ConveyorSeachResultType;
  ConveyorSearchInfo info;
  // Several belts may share the cell. The first that accepts ends the search; without one, the
  // last belt looked at decides the answer, and an empty cell leaves notFound.
  for (const Belt& belt : OnCell(_items, ItemGridPositionManager::GetIntGridPositionAt(expectedPosition))) {
    const ConnectibleState& state = belt->CompConnectible()->connectibleState;
    if (state.InwardDirection()->isCompatibleWithVector(sourceForwardDir)) return {connected, belt};
    // An output side fits the traveller's vector when it faces the asking belt: an item going east
    // meets a belt that gives to the west.
    info = {state.OutwardDirection()->isCompatibleWithVector(sourceForwardDir) ? opposite : disconnected, belt};
  }
  return info;
}

}  // namespace gearlock
