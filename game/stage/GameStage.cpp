#include "game/stage/GameStage.h"

#include "engine/object/Describe.h"
#include "engine/render/Light.h"
#include "game/core/events/TypedEvents.h"
#include "game/data/registry/GlobalConstant.h"
#include "game/stage/GameStageData.h"
#include "game/stage/GameStageManager.h"

namespace gearlock {

DESCRIBE(GameStage) {
  FIELDS(data);
  OPERATIONS(ActivateStage);
}

void GameStage::OnEnabled() {
  if (GameStageManager::instance) ActivateStage();
}

void GameStage::ActivateStage() {
  GameStageManager::SetCurrentActiveStage(this);
  if (data) Light::SetAmbient(data->ambientLight);
  RaiseIfSet(GlobalConstant::instance()->stageDataActivated, data);
  RaiseIfSet(GlobalConstant::instance()->stageActivated, this);
}

void GameStage::OnDisabled() {
  RaiseIfSet(GlobalConstant::instance()->stageDeactivated, this);
  RaiseIfSet(GlobalConstant::instance()->stageDataDeactivated, data);
  if (GameStageManager::currentActiveStage() == this) GameStageManager::SetCurrentActiveStage(nullptr);
}

}  // namespace gearlock
