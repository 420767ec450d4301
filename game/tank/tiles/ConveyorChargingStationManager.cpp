#include "game/tank/tiles/ConveyorChargingStationManager.h"

#include "engine/object/Describe.h"
#include "game/gameplay/grid/ItemGridPositionManager.h"
#include "game/replication/PlaceShared.h"
#include "game/session/Role.h"
#include "game/tank/belts/BeltSystemManagerSetting.h"

namespace gearlock {

DESCRIBE(ConveyorChargingStationManager) {
  description.Field("template", template_);
  FIELDS(numberOfStation);
  OPERATIONS(RandomizeStation);
}

void ConveyorChargingStationManager::RandomizeStation() {
  if (!template_ || !BeltSystemManagerSetting::Instance()->convBeltIsRechargable || Role::IsClient()) return;
  for (const Vector3& cell :
       ItemGridPositionManager::GetRandomEmptyTilePosition(numberOfStation, {.allowOnGrabable = true}))
    if (const Ref<SceneObject> station = PlaceShared(template_, &GetObject(), cell)) station->SetActive(true);
}

}  // namespace gearlock
