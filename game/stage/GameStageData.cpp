#include "game/stage/GameStageData.h"

#include "engine/object/Describe.h"
#include "engine/render/ScreenEffects.h"

namespace gearlock {

DESCRIBE(GameStageTileType) { FIELDS(isColliding, stackableTypes); }

DESCRIBE(GameStageData) { FIELDS(size, tileInformations, ambientLight, postProcessingProfile, cameraOrthographicSize); }

}  // namespace gearlock
