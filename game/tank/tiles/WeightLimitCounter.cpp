#include "game/tank/tiles/WeightLimitCounter.h"

#include "engine/object/Describe.h"

namespace gearlock {

DESCRIBE(WeightLimitCounter) {}

}  // namespace gearlock
