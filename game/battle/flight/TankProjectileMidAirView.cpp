#include "game/battle/flight/TankProjectileMidAirView.h"

namespace gearlock {

DESCRIBE(TankProjectileMidAirView) {}

}  // namespace gearlock
