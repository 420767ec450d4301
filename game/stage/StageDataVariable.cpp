#include "game/stage/StageDataVariable.h"

#include "engine/object/Describe.h"
#include "game/stage/GameStage.h"
#include "game/stage/GameStageData.h"

namespace gearlock {

DESCRIBE(StageDataVariable) {
  FIELDS(_currentStageData, LockArena);
  OPERATIONS(SetCurrentGameStageData, ChangeGameStage, Clear);
}

void StageDataVariable::SetCurrentGameStageData(Ref<GameStageData> stage) {
  if (std::exchange(_currentStageData, stage) != stage) _onCurrentStageChange(stage);
}

void StageDataVariable::ChangeGameStage(const std::string& stageName) {
  const auto stage = AssetStore::Load<GameStageData>("StageData/" + stageName);
  if (!stage) LogWarning("Stage Not Found : " + stageName);
  SetCurrentGameStageData(stage ? stage : AssetStore::Load<GameStageData>("StageData/TankMap-Easy_0"));
}

void StageDataVariable::Clear() {
  SetCurrentGameStageData(nullptr);
  LockArena = false;
}

DESCRIBE(StageVariable) { OPERATIONS(SetValue); }

void StageVariable::SetValue(Ref<GameStage> stage) {
  _value = stage;
  _onStageChanged(stage);
}

}  // namespace gearlock
