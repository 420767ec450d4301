#include "game/stage/GameStagePortal.h"

#include "engine/object/Describe.h"

namespace gearlock {

DESCRIBE(GameStagePortal) { FIELDS(id, targetStageName, targetPortalId, portalActiveFlag); }

}  // namespace gearlock
