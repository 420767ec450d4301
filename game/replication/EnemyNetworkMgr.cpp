/*
 * Pairs enemies on the host with network objects that follow them. On spawn it loads the mirror
 * templates, then goes through the living enemies already managed; others can come in through the
 * same public call. The template is picked by the enemy's name, and a new mirror is bound to its
 * enemy right after it is spawned.
 */
#include "game/replication/EnemyNetworkMgr.h"

#include "engine/object/CopyName.h"
#include "game/data/registry/SetQueries.h"
#include "game/enemy/EnemyBehaviour.h"
#include "game/enemy/EnemyBehaviourManager.h"
#include "game/enemy/states/EnemyState.h"
#include "game/replication/SpawnForHost.h"
#include "game/replication/mirrors/ViewMirror.h"

namespace gearlock {

namespace {
constexpr std::string_view kMirrors = "Network/Enemies";
}

DESCRIBE(EnemyNetworkMgr) { FIELDS(AllEnemyStates); }

void EnemyNetworkMgr::OnSpawned() {
  Instance = this;
  // Loaded before the loop, since SpawnEnemy returns at once while the list is empty.
  EnemyPrefab = AssetStore::LoadFolder<SceneObject>(kMirrors);
  // A stage's own enemies may have been there first.
  for (const Ref<EnemyBehaviour>& enemy : EnemyBehaviourManager::ManagedEnemies())
    if (enemy->isAlive) SpawnEnemy(enemy->Name(), enemy->GetGameObject());
}

void EnemyNetworkMgr::SpawnEnemy(const std::string& enemy_name, Ref<SceneObject> objToListen) {
  if (!HasStateAuthority() || EnemyPrefab.IsEmpty()) return;
  // Mirrors that are gone are dropped first, so the search below asks only those still there.
  _mirrors = members::Living(_mirrors);
  if (_mirrors.Any([&](const Ref<ViewMirror>& mirror) { return mirror->ListensTo(objToListen); })) return;

  Ref<SceneObject> mirrorTemplate = members::Named(EnemyPrefab, OriginalName(enemy_name));
  if (!mirrorTemplate) mirrorTemplate = EnemyPrefab.First();
  const Ref<ViewMirror> mirror = SpawnForHost<ViewMirror>(mirrorTemplate, Runner()->LocalPlayer());
  if (!mirror) return Logger::Log("SpawnEnemy Failed: " + mirrorTemplate->Name());
  _mirrors.Add(mirror)->InitForHost(objToListen);
  Logger::Log("SpawnEnemy onCompleted: " + mirrorTemplate->Name());
}

bool EnemyNetworkMgr::HasMirror(const std::string& kind) {
  return static_cast<bool>(AssetStore::Load<SceneObject>(std::string(kMirrors) + "/" + kind));
}

Ref<EnemyState> EnemyNetworkMgr::GetEnemyState(const std::string& name) const {
  return members::Named(AllEnemyStates, name);
}

}  // namespace gearlock
