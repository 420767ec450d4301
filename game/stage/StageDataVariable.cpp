#include "game/stage/StageDataVariable.h"

#include "engine/object/Describe.h"
#include "game/stage/GameStage.h"
#include "game/stage/GameStageData.h"

namespace gearlock {

DESCRIBE(StageDataVariable) {
  FIELDS(_currentStageData, LockArena);
  OPERATIONS(SetCurrentGameStageData, Clear);
}

void StageDataVariable::SetCurrentGameStageData(Ref<GameStageData> stage) {
  if (std::exchange(_currentStageData, stage) != stage) _onCurrentStageChange(stage);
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
