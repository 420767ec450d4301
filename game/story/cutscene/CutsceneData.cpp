#include "game/story/cutscene/CutsceneData.h"

#include "engine/object/Describe.h"

namespace gearlock {

DESCRIBE(CutsceneData) { FIELDS(_isUsingCustomCameraDepth, _customCameraDepth); }

}  // namespace gearlock
