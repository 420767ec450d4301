#include "game/gameplay/grab/GrabableType.h"

#include "engine/object/Describe.h"

namespace gearlock {

DESCRIBE(GrabableType) {}

}  // namespace gearlock
