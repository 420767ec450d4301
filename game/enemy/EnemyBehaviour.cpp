#include "game/enemy/EnemyBehaviour.h"

#include "game/gameplay/items/ItemResourceInstanceData.h"

namespace gearlock {

DESCRIBE(EnemyBehaviour) {}

void EnemyBehaviour::SetEnemyItem(Shared<ItemResourceInstanceData> item) {
  _enemyItem = item;
  item->TransormIntoEnemy();
}

}  // namespace gearlock
