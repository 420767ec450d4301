#include "game/enemy/EnemyBehaviour.h"

#include "engine/navigation/NavMeshAgent.h"
#include "engine/physics/Collider.h"
#include "game/gameplay/items/ItemResourceInstanceData.h"

namespace gearlock {

DESCRIBE(EnemyBehaviour) {}

void EnemyBehaviour::SetEnemyItem(Shared<ItemResourceInstanceData> item) {
  _enemyItem = item;
  item->TransormIntoEnemy();
}

void EnemyBehaviour::CleanScript() {
  if (const auto agent = Find<NavMeshAgent>()) agent->SetEnabled(true);
  if (const auto collider = Find<Collider>()) collider->SetEnabled(false);
}

}  // namespace gearlock
