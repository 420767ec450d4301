#include "game/stage/GameStageManager.h"

#include "engine/object/Describe.h"
#include "game/stage/GameStage.h"
#include "game/stage/GameStageData.h"
#include "game/stage/StageDataVariable.h"

namespace gearlock {

DESCRIBE(GameStageManager) { FIELDS(currentStage, currentStageData); }

void GameStageManager::OnWake() {
  instance = this;
  if (!currentStage) currentStage = StageVariable::GetCurrentStageVariable();
  if (!currentStageData) currentStageData = StageDataVariable::Get();
}

Ref<GameStage> GameStageManager::currentActiveStage() { return instance ? instance->currentStage->Value() : nullptr; }

void GameStageManager::SetCurrentActiveStage(Ref<GameStage> stage) {
  if (!instance) return;
  if (stage) instance->currentStageData->SetCurrentGameStageData(stage->data);
  instance->currentStage->SetValue(stage);
}

Ref<GameStage> GameStageManager::ChangeStageTo(const Ref<GameStage>& stageTemplate, bool overrideSame) {
  const Ref<GameStage> standing = currentActiveStage();
  if (standing && standing->Name() == stageTemplate->Name() && !overrideSame) {
    LogInfo("Change To Same Stage");
    return standing;
  }
  if (standing) DestroyNow(&standing->GetObject());
  const Ref<GameStage> stage = Copy(stageTemplate, {.active = false});
  stage->GetObject().SetName(stageTemplate->Name());
  stage->SetActive(true);
  return stage;
}

Ref<SceneObject> GameStageManager::ActiveStageObject() {
  const Ref<GameStage> stage = currentActiveStage();
  return stage ? &stage->GetObject() : nullptr;
}

}  // namespace gearlock
