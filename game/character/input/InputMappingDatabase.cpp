#include "game/character/input/InputMappingDatabase.h"

#include "engine/object/Describe.h"

namespace gearlock {

DESCRIBE(InputMappingDatabase) { FIELDS(_changeableMappings, _conflictDetectors); }

}  // namespace gearlock
