/*
 * Describes the list of pairs as a field and Clear as an operation.
 */
#include "game/data/registry/VariableListStringInt.h"

#include "engine/object/Describe.h"

namespace gearlock {

DESCRIBE(VariableListStringInt) {
  FIELDS(_value);
  OPERATIONS(Clear);
}

}  // namespace gearlock
