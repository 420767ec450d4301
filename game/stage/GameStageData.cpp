#include "game/stage/GameStageData.h"

#include "engine/object/Describe.h"

namespace gearlock {

DESCRIBE(GameStageTileType) { FIELDS(isColliding, stackableTypes); }

DESCRIBE(GameStageData) { FIELDS(size, tileInformations, ambientLight, cameraOrthographicSize); }

}  // namespace gearlock
