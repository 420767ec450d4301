#include "game/tank/tiles/ConveyorChargingStation.h"

#include "engine/object/Describe.h"
#include "game/data/registry/ChargingStationSet.h"

namespace gearlock {

DESCRIBE(ConveyorChargingStation) { FIELDS(activeStationSet); }

void ConveyorChargingStation::OnEnabled() {
  if (activeStationSet) activeStationSet->AddItem(this);
}

void ConveyorChargingStation::OnDisabled() {
  if (activeStationSet) activeStationSet->RemoveItem(this);
}

}  // namespace gearlock
