#include "game/tank/tiles/HologramScanStationSet.h"

#include "engine/object/Describe.h"

namespace gearlock {

DESCRIBE(HologramScanStationSet) {}

List<Ref<ConveyorScanStation>> HologramScanStationSet::GetArray() const { return items; }

}  // namespace gearlock
