#include "game/replication/HealthTankNetworkController.h"

namespace gearlock {

DESCRIBE(HealthTankNetworkController) {}

}  // namespace gearlock
