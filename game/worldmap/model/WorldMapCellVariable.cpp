#include "game/worldmap/model/WorldMapCellVariable.h"

#include "engine/object/Describe.h"

namespace gearlock {

DESCRIBE(WorldMapCellVariable) { OPERATIONS(Clear); }

}  // namespace gearlock
