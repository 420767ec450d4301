#include "game/tank/tiles/Trampoline.h"

#include "engine/object/Describe.h"

namespace gearlock {

DESCRIBE(Trampoline) {}

}  // namespace gearlock
