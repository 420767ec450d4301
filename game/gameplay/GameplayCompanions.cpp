/*
 * Holds three independent helpers of the gameplay scene, each set going by its own engine
 * callback: one activates a stage for trying out, one loads effects and creates a projectile pool,
 * one blinks a camera.
 */
#include "game/gameplay/GameplayCompanions.h"

#include "engine/object/Describe.h"
#include "engine/render/Camera.h"
#include "engine/render/VirtualCamera.h"
#include "game/core/pool/GlobalPool.h"
#include "game/data/registry/GlobalConstant.h"
#include "game/gameplay/GameplayManager.h"
#include "game/presentation/camera/CameraManager.h"
#include "game/presentation/effects/VFXSpawner.h"
#include "game/stage/GameStage.h"
#include "game/stage/GameStageManager.h"

namespace gearlock {

DESCRIBE(GameplayLabManager) {}

void GameplayLabManager::OnStart() {
  GameplayManager::Instance()->cameraManager->SetupTargetGroup();
  if (const Ref<GameStage> stage = SceneManager::FindFirst<GameStage>()) {
    // Cleared first, so that ActivateStage runs with no current stage set.
    GameStageManager::SetCurrentActiveStage(nullptr);
    stage->ActivateStage();
  }
}

DESCRIBE(GameplayPreLoadedAssetManager) { FIELDS(_preloadedVFXSpawnerData, _initialItemResourceViewPooled); }

void GameplayPreLoadedAssetManager::OnEnabled() {
  // The result is dropped, as the call is made for its loading alone.
  for (const std::string& path : _preloadedVFXSpawnerData) VFXSpawner::TryGetVFXResourceByPath(path);
  StartRoutine(FillPool());
}

Routine GameplayPreLoadedAssetManager::FillPool() {
  // A pool of the same scene is known only from its start on.
  co_await Until([] { return static_cast<bool>(GlobalPool::Instance); });
  GlobalPool::Instance->CreateNewPool(GlobalConstant::instance()->projectilePrefabOnTank,
                                      _initialItemResourceViewPooled);
}

DESCRIBE(CameraActivate) {}

// The camera is on from 0 to 0.01 seconds, off until about 0.51, then on for good. The brain stays
// off through both waits and returns with the camera.
Routine CameraActivate::Activate() {
  const Ref<Camera> camera = Find<Camera>();
  const Ref<CameraBrain> brain = Find<CameraBrain>();
  camera->SetEnabled(true);
  brain->SetEnabled(false);
  co_await Seconds(0.01f);
  camera->SetEnabled(false);
  co_await Seconds(0.5f);
  camera->SetEnabled(true);
  brain->SetEnabled(true);
}

}  // namespace gearlock
