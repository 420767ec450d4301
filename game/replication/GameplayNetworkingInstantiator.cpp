#include "game/replication/GameplayNetworkingInstantiator.h"

namespace gearlock {

DESCRIBE(GameplayNetworkingInstantiator) {}

}  // namespace gearlock
