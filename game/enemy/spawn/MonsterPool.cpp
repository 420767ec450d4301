/*
 * Keeps ready-made enemies inactive under _poolParent and lends them out by template name. Pool
 * fills it ahead from the projectile bank and the active modifiers. FetchPooledMonster takes a
 * free one through GetMonster or grows the pool; FetchFromPool moves it under _activeParent and
 * listens for its death, which leads back to ReturnToPool. The lists in _monsterPool hold lent
 * enemies too, since the parent alone marks which are free.
 */
#include "game/enemy/spawn/MonsterPool.h"

#include "engine/object/ContentFaults.h"
#include "game/core/util/TransformExtension.h"
#include "game/data/registry/GlobalConstant.h"
#include "game/data/registry/ItemResDataBankVar.h"
#include "game/data/registry/VariableGetter.h"
#include "game/enemy/EnemyBehaviour.h"
#include "game/gameplay/items/ItemResourceData.h"
#include "game/modifier/ModifierData.h"
#include "game/modifier/VariableModifiers.h"
#include "game/modifier/effects/MonsterEffects.h"
#include "game/session/Role.h"

namespace gearlock {

DESCRIBE(MonsterPool) {
  FIELDS(_playerCurrentItemBank, _poolParent, _activeParent);
  OPERATIONS(Pool, CreateNewPool, ReturnAllToPool, DestroyPool);
}

static const NameKind boarders("boarder", [](std::string_view id) {
  return AssetStore::Load<EnemyBehaviour>("Enemy/" + std::string(id)) != nullptr;
});

static List<std::string> BoardersThatModifiersSend() {
  List<std::string> names;
  for (const auto& side : {VariableGetter::GetAllyActiveModifier(), VariableGetter::GetEnemyActiveModifier()}) {
    if (!side) continue;
    for (const Ref<ModifierData>& modifier : side->Modifiers())
      for (const Ref<ModifierEffect>& effect : modifier->GetAllModifierEffects())
        if (const auto sender = effect.As<ModifierEffectSpawnMonster>()) names.Add(sender->SpawnedEnemy());
  }
  return names;
}

void MonsterPool::Pool() {
  if (Role::IsClient()) return;  // its boarders are mirrors
  if (!_playerCurrentItemBank) _playerCurrentItemBank = VariableGetter::GetCurrentCurrentProjectileBank();
  List<std::string> names = BoardersThatModifiersSend();
  for (const Ref<ItemResourceData>& projectile : _playerCurrentItemBank->Value())
    names.Add(projectile->SpawnedEnemyName);
  // Names can be empty or come up several times; a name that already has a list is passed over.
  for (const std::string& name : names)
    if (!name.empty() && !_monsterPool.Contains(name)) CreateNewPool(name);
}

void MonsterPool::CreateNewPool(const std::string& monsterName) {
  for (int i = 0; i < GlobalConstant::instance()->enemyPoolSize; ++i) AddToPool(monsterName);
}

void MonsterPool::AddToPool(const std::string& monsterName) {
  // The list is made even when no template loads. It then stays empty, so GetMonster finds nothing
  // and CompletePool adds nothing.
  List<Ref<EnemyBehaviour>>& enemies = _monsterPool.GetOrAdd(monsterName);
  if (const auto source = AssetStore::Load<EnemyBehaviour>("Enemy/" + monsterName))
    enemies.Add(Copy(source, {.parent = _poolParent, .active = false}));
}

/// Play has begun: one a frame. Several that are fetched in one frame share a pool.
Routine MonsterPool::CompletePool(std::string monsterName) {
  // At least 1, because the loop divides by it. The loop fills up to the next multiple: with a
  // size of 5 and all five lent, a fetch makes the sixth and this adds four more. Two such fetches
  // in one frame make seven, and their two routines together stop at ten.
  const int size = std::max(GlobalConstant::instance()->enemyPoolSize, 1);
  co_await NextFrame();
  for (; _monsterPool.Get(monsterName).Count() % size != 0; co_await NextFrame()) AddToPool(monsterName);
}

Ref<EnemyBehaviour> MonsterPool::FetchPooledMonster(const std::string& monsterName) {
  if (const Ref<EnemyBehaviour> enemy = GetMonster(monsterName)) return enemy;
  AddToPool(monsterName);
  StartRoutine(CompletePool(monsterName));
  return GetMonster(monsterName);
}

Ref<EnemyBehaviour> MonsterPool::GetMonster(const std::string& monsterName) {
  for (const Ref<EnemyBehaviour>& enemy : _monsterPool.Get(monsterName)) {
    if (!enemy || enemy->GetObject().Parent() != _poolParent) continue;
    FetchFromPool(enemy);
    return enemy;
  }
  return {};
}

void MonsterPool::FetchFromPool(Ref<EnemyBehaviour> enemy) {
  enemy->OnDie += {this, &Self::HandleEnemyKilled};
  enemy->GetObject().SetParent(_activeParent);
  enemy->SetActive(true);
}

void MonsterPool::ReturnToPool(Ref<EnemyBehaviour> enemy) {
  if (!enemy) return;
  // Matches the subscription in FetchFromPool; without it an enemy lent again could be handled
  // twice on its death.
  enemy->OnDie -= {this, &Self::HandleEnemyKilled};
  enemy->GetObject().SetParent(_poolParent);
  enemy->SetActive(false);
}

void MonsterPool::ReturnAllToPool() {
  for (const Ref<SceneObject>& tagged : SceneManager::FindAllByTag("Enemy")) {
    const Ref<EnemyBehaviour> enemy = tagged ? tagged->Find<EnemyBehaviour>() : nullptr;
    if (enemy) enemy->CleanScript();
    ReturnToPool(enemy);
  }
}

void MonsterPool::DestroyPool(bool pooldes) {
  // Stopped first, so that no CompletePool goes on adding to a pool that is being emptied.
  StopAllRoutines();
  if (pooldes) DestroyChildren(_poolParent);
  DestroyChildren(_activeParent);
  _monsterPool.Clear();
}

}  // namespace gearlock
