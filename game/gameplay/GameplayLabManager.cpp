/*
 * Sets up the camera's target group and activates the first stage found, after clearing the
 * current one; without a stage, just the camera is set up.
 */
#include "game/gameplay/GameplayLabManager.h"

#include "game/battle/camera/CameraManager.h"
#include "game/gameplay/GameplayManager.h"
#include "game/stage/GameStage.h"
#include "game/stage/GameStageManager.h"

namespace gearlock {

DESCRIBE(GameplayLabManager) {}

void GameplayLabManager::OnStart() {
  GameplayManager::Instance()->cameraManager->SetupTargetGroup();
  if (const Ref<GameStage> stage = SceneManager::FindFirst<GameStage>()) {
    GameStageManager::SetCurrentActiveStage(nullptr);
    stage->ActivateStage();
  }
}

}  // namespace gearlock
