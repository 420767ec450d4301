/*
 * Describes the set's class, which adds no fields of its own.
 */
#include "game/data/registry/ChargingStationSet.h"

#include "engine/object/Describe.h"

namespace gearlock {

DESCRIBE(ChargingStationSet) {}

}  // namespace gearlock
