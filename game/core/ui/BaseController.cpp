/*
 * Describes the scenebound controller base, with no fields or operations.
 */
#include "game/core/ui/BaseController.h"

namespace gearlock {

DESCRIBE(BaseControllerScenebound) {}

}  // namespace gearlock
