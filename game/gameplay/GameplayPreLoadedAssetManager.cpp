#include "game/gameplay/GameplayPreLoadedAssetManager.h"

#include "game/core/pool/GlobalPool.h"
#include "game/data/registry/GlobalConstant.h"
#include "game/presentation/effects/VFXSpawner.h"

namespace gearlock {

DESCRIBE(GameplayPreLoadedAssetManager) { FIELDS(_preloadedVFXSpawnerData, _initialItemResourceViewPooled); }

void GameplayPreLoadedAssetManager::OnEnabled() {
  for (const std::string& path : _preloadedVFXSpawnerData) VFXSpawner::TryGetVFXResourceByPath(path);
  StartRoutine(FillPool());
}

Routine GameplayPreLoadedAssetManager::FillPool() {
  // A pool of the same scene is known only from its start on.
  co_await Until([] { return static_cast<bool>(GlobalPool::Instance); });
  // The pool outlasts the scene, with what earlier battles have left in it.
  const Ref<SceneObject> projectile = GlobalConstant::instance()->projectilePrefabOnTank;
  if (projectile && !GlobalPool::Instance->GetObject(projectile->Name()))
    GlobalPool::Instance->CreateNewPool(projectile, _initialItemResourceViewPooled);
}

}  // namespace gearlock
