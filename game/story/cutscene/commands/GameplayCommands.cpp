#include "game/story/cutscene/commands/GameplayCommands.h"

#include "engine/object/Describe.h"

namespace gearlock {

DESCRIBE(GameplayCommands) {}

bool GameplayCommands::Execute(const Shared<CutsceneCommand>&) { return false; }

}  // namespace gearlock
