#include "game/replication/MachineControllerNetwork.h"

namespace gearlock {

DESCRIBE(MachineControllerNetwork) {}

}  // namespace gearlock
