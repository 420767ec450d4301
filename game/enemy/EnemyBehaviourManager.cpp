#include "game/enemy/EnemyBehaviourManager.h"

namespace gearlock {

DESCRIBE(EnemyBehaviourManager) {}

}  // namespace gearlock
