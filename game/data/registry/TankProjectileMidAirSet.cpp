/*
 * Gives the set an empty description, with no fields or operations.
 */
#include "game/data/registry/TankProjectileMidAirSet.h"

#include "engine/object/Describe.h"

namespace gearlock {

DESCRIBE(TankProjectileMidAirSet) {}

}  // namespace gearlock
