#include "game/battle/flight/TankProjectileState.h"

#include "game/battle/flight/TankProjectileAction.h"

namespace gearlock {

DESCRIBE(TankProjectileState) { FIELDS(actions, transitions); }

}  // namespace gearlock
