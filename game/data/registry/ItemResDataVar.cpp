/*
 * Describes the one projectile kind in Value to the engine.
 */
#include "game/data/registry/ItemResDataVar.h"

#include "engine/object/Describe.h"
#include "game/gameplay/items/ItemResourceData.h"

namespace gearlock {

DESCRIBE(ItemResDataVar) { FIELDS(Value); }

}  // namespace gearlock
