/*
 * Finds the reactive floor tiles under a position, and lets a tile prompt a grounded belt on its
 * own cell to look for tiles.
 */
#include "game/tank/tiles/TileEffector.h"

#include "engine/object/Describe.h"
#include "engine/physics/Physics.h"
#include "game/data/registry/GlobalConstant.h"
#include "game/gameplay/grid/ItemGridPositionManager.h"
#include "game/tank/belts/ConveyorBeltSet.h"

namespace gearlock {

DESCRIBE(TileEffector) {}

List<Ref<TileEffector>> TileEffector::Below(const Vector3& position) {
  List<Ref<TileEffector>> tiles;
  // Starts 1.5 above the position and runs 2 down, so it reaches 0.5 below; taking all hits keeps
  // other colliders from hiding a tile.
  for (const CastHit& hit : Physics::RayCastAll(position + Vector3::Up() * 1.5f, Vector3::Down(), 2))
    if (const Ref<TileEffector> tile = hit.collider->Find<TileEffector>()) tiles.Add(tile);
  return tiles;
}

void TileEffector::WelcomeRestingBelts() const {
  const Vector2Int cell = ItemGridPositionManager::GetIntGridPositionAt(Position());
  if (const auto belt = GlobalConstant::instance()->conveyorBeltSetGrabableGrounded->FindOnGridPosition(cell))
    belt->CheckAndAddTileEffector();
}

}  // namespace gearlock
