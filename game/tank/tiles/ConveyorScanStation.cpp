#include "game/tank/tiles/ConveyorScanStation.h"

#include "engine/object/Describe.h"

namespace gearlock {

DESCRIBE(ConveyorScanStation) {}

}  // namespace gearlock
