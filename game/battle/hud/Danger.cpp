#include "game/battle/hud/Danger.h"

#include "engine/object/Describe.h"

namespace gearlock {

DESCRIBE(Danger) {}

}  // namespace gearlock
