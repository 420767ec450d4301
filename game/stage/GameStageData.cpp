#include "game/stage/GameStageData.h"

#include "engine/object/Describe.h"
#include "engine/render/ScreenEffects.h"

namespace gearlock {

DESCRIBE(GameStageTileType) { FIELDS(isColliding, stackableTypes); }
DESCRIBE(GameStageTag) { FIELDS(StageDifficulty, Heroes, Obstacle, Biome); }

DESCRIBE(GameStageData) {
  FIELDS(size, stageObjects, stageNPCs, tileInformations, weatherEffect, roomClearMandatory);
  FIELDS(ambientLight, postProcessingProfile, cameraOrthographicSize, bottomLeftCameraBoundary, topRightCameraBoundary);
  OPERATIONS(ClearNullStageObject);
}

void GameStageData::ClearNullStageObject() {
  stageObjects.RemoveWhere([](const StageObject& object) { return !object._template; });
}

}  // namespace gearlock
