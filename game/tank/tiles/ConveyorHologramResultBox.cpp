#include "game/tank/tiles/ConveyorHologramResultBox.h"

namespace gearlock {

DESCRIBE(ConveyorHologramResultBox) {}

}  // namespace gearlock
