#include "game/worldmap/generation/WorldMapPCGSetting.h"

namespace gearlock {

DESCRIBE(WorldMapPCGSetting) { FIELDS(minimumEnemyEncountered); }

}  // namespace gearlock
