#include "game/battle/flight/TankProjectileAction.h"

namespace gearlock {

DESCRIBE(TankProjectileAction) {}

}  // namespace gearlock
