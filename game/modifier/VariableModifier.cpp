/*
 * Describes an asset whose single field refers to one modifier.
 */
#include "game/modifier/VariableModifier.h"

#include "engine/object/Describe.h"
#include "game/modifier/ModifierData.h"

namespace gearlock {

DESCRIBE(VariableModifier) { FIELDS(value); }

}  // namespace gearlock
