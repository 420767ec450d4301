#include "game/tank/tiles/ConveyorChargingStationManager.h"

#include "engine/object/Describe.h"
#include "game/gameplay/grid/ItemGridPositionManager.h"
#include "game/replication/PlaceShared.h"
#include "game/session/Role.h"
#include "game/stage/StageMarkers.h"
#include "game/tank/belts/BeltSystemManagerSetting.h"

namespace gearlock {

DESCRIBE(ConveyorChargingStationManager) {
  description.Field("template", template_);
  FIELDS(numberOfStation);
  OPERATIONS(RandomizeStation);
}

using Grid = ItemGridPositionManager;

/// By what stands there, or by a machine in front.
static List<Vector2Int> HiddenCells() {
  List<Vector2Int> cells = Grid::GetAllEmptyTilePositions(false, true);
  cells.RemoveWhere([](const Vector2Int& cell) {
    const Vector2Int front = cell - Vector2Int(0, 1);
    return !Grid::IsPuttingConveyorInsideGrid(front) || !Grid::IsPosColliding(front);
  });
  for (const auto& thing : StageInvalidLandingPos::ActiveInvalidLandingPos())
    cells.Add(Grid::GetIntGridPositionAt(thing->Position()));
  return cells;
}

void ConveyorChargingStationManager::RandomizeStation() {
  if (!template_ || !BeltSystemManagerSetting::Instance()->convBeltIsRechargable || Role::IsClient()) return;
  for (const Vector3& cell : Grid::GetRandomEmptyTilePosition(numberOfStation, HiddenCells(), false, true))
    if (const Ref<SceneObject> station = PlaceShared(template_, &GetObject(), cell)) station->SetActive(true);
}

}  // namespace gearlock
