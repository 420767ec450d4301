/*
 * Describes only Deathable to the engine; Value is left out of the field list.
 */
#include "game/data/registry/GameCharacterVariable.h"

#include "engine/object/Describe.h"

namespace gearlock {

DESCRIBE(GameCharacterVariable) { FIELDS(Deathable); }

}  // namespace gearlock
