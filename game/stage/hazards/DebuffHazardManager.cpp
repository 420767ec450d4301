#include "game/stage/hazards/DebuffHazardManager.h"

#include "engine/object/Describe.h"

namespace gearlock {

DESCRIBE(DebuffHazardManager) { OPERATIONS(DeactivateHazard); }

void DebuffHazardManager::DeactivateHazard() { Destroy(&GetObject()); }

}  // namespace gearlock
