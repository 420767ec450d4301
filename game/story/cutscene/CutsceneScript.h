#pragma once
#include "game/story/cutscene/CutsceneCommand.h"

namespace engine {
class ContentContext;
class Json;
}  // namespace engine

namespace gearlock {

/// Commands as content writes them: a line each, whose first member says what to do. docs/story.md lists them.
///
///   { "enter": "Moss", "x": -0.42 },
///   { "say": "Moss", "mood": "worried", "text": "roadblock-1" },
///   { "vnCameraShake": [0.3, 0.2, 0], "seconds": 0.5, "with": true }
struct CutsceneScript : CutsceneCommands {};

CutsceneScript ReadCutsceneScript(const Json& lines, ContentContext& context);

}  // namespace gearlock
