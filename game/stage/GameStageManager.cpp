#include "game/stage/GameStageManager.h"

#include "engine/object/Describe.h"
#include "game/stage/GameStage.h"
#include "game/stage/StageDataVariable.h"

namespace gearlock {

DESCRIBE(GameStageManager) {
  FIELDS(currentStage, currentStageData);
  OPERATIONS(OnBossDefeated);
}

void GameStageManager::OnWake() {
  if (instance && !instance->IsBeingDestroyed()) return Destroy(&GetObject());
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
  return GameStage::Build(stageTemplate, nullptr);
}

void GameStageManager::OnBossDefeated() {
  if (const Ref<GameStage> stage = currentActiveStage()) stage->ClearNPCList();
}

Ref<SceneObject> GameStageManager::ActiveStageObject() {
  const Ref<GameStage> stage = currentActiveStage();
  return stage ? &stage->GetObject() : nullptr;
}

}  // namespace gearlock
