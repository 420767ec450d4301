/*
 * Describes the base action, which has no fields to list.
 */
#include "game/battle/ai/TankAIAction.h"

namespace gearlock {

DESCRIBE(TankAIAction) {}

}  // namespace gearlock
