/*
 * Describes the one field of TutorialDatabase, its ordered list of tutorials.
 */
#include "game/data/definitions/TutorialDatabase.h"

#include "engine/object/Describe.h"
#include "game/data/definitions/TutorialData.h"

namespace gearlock {

DESCRIBE(TutorialDatabase) { FIELDS(_datas); }

}  // namespace gearlock
