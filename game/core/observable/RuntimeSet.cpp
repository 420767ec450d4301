#include "game/core/observable/RuntimeSet.h"

namespace gearlock {

DESCRIBE(RuntimeSetGameobject) { OPERATIONS(AddItem, RemoveItem); }

}  // namespace gearlock
