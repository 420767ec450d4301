#include "game/tank/tiles/ConveyorChargingStationManager.h"

#include "engine/object/Describe.h"
#include "game/gameplay/grid/ItemGridPositionManager.h"
#include "game/tank/belts/BeltSystemManagerSetting.h"

namespace gearlock {

DESCRIBE(ConveyorChargingStationManager) {
  description.Field("template", template_);
  FIELDS(numberOfStation);
  OPERATIONS(RandomizeStation);
}

void ConveyorChargingStationManager::RandomizeStation() {
  if (!template_ || !BeltSystemManagerSetting::Instance()->convBeltIsRechargable) return;
  for (const Vector3& cell : ItemGridPositionManager::GetRandomEmptyTilePosition(numberOfStation, {}, false, true))
    Copy(template_, {.parent = &GetObject(), .position = cell, .rotation = Quaternion(), .active = true});
}

}  // namespace gearlock
