#include "game/stage/StageCheckpoint.h"

namespace gearlock {

DESCRIBE(StageCheckpoint) { FIELDS(ID); }

}  // namespace gearlock
