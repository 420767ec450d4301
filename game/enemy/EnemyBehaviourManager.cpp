#include "game/enemy/EnemyBehaviourManager.h"

#include "game/core/pool/MonsterPool.h"
#include "game/enemy/EnemyBehaviour.h"
#include "game/gameplay/grid/ItemGridPositionManager.h"
#include "game/session/Role.h"

namespace gearlock {

DESCRIBE(EnemyBehaviourManager) {}

Ref<EnemyBehaviour> EnemyBehaviourManager::SpawnEnemyWithRandomPosition(const std::string& monsterName, Vector3) {
  if (Role::IsClient() || !instance || !instance->IsEnabled() || !MonsterPool::Instance) return {};
  Vector3 tile;
  if (!ItemGridPositionManager::GetRandomEmptyTilePosition(tile, false, false, true)) return {};
  const Ref<EnemyBehaviour> enemy = MonsterPool::Instance->FetchPooledMonster(monsterName);
  if (enemy) enemy->SetPosition(tile);
  return enemy;
}

}  // namespace gearlock
