#include "game/battle/ai/TankAIState.h"

#include "engine/object/Describe.h"

namespace gearlock {

DESCRIBE(TankAIState) {
  FIELDS(OrderedAIPatterns, HealthThreshold, IsEnteringOnLowHealth, IsInterupting, IsAutoContinue);
}

}  // namespace gearlock
