#include "game/session/lobby/RoomNetworkHandler.h"

#include "engine/net/Describe.h"

namespace gearlock {

DESCRIBE(RoomNetworkHandler) {}

}  // namespace gearlock
