#include "game/battle/ai/TankAIController.h"

namespace gearlock {

DESCRIBE(TankAIController) {
  FIELDS(_isEnemy);
  OPERATIONS(ChangeTarget);
}

}  // namespace gearlock
