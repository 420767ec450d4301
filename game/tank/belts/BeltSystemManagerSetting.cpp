/*
 * Registers the belt tuning with the engine in three groups: speeds and passing effects, wear and
 * charge, and the damage and reflection of thrown belts. Types and defaults come from the
 * declarations in the header.
 */
#include "game/tank/belts/BeltSystemManagerSetting.h"

#include "game/core/events/TypedEvents.h"
#include "game/core/observable/Variables.h"

namespace gearlock {

DESCRIBE(BeltSystemManagerSetting) {
  FIELDS(beltHeight, convBeltDefaultSpeed, convBeltLowPowerSpeed, currentConvBeltSpeed, isSpawnConveyorFromTileInfo,
         convEventItemPass, convAllConnectedEffect);
  FIELDS(convBeltIsOccasionalBreak, convBreakOnlyWhenPassingItem, convBeltIsRechargable, convBeltDefaultBreakDelay,
         breakDelayMultiplierPerPlayer, convBeltDurabilityAfterWarning, convMaxPower, convPowerDischargeSpeed,
         convPowerChargeSpeed);
  FIELDS(conveyorDamageOnDrop, conveyorCritHeightTrigger, conveyorCritDamageMultiplier, convBeltMaxReflectedDistance);
}

}  // namespace gearlock
