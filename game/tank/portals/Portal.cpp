#include "game/tank/portals/Portal.h"

#include "engine/object/Describe.h"

namespace gearlock {

DESCRIBE(Portal) {}

}  // namespace gearlock
