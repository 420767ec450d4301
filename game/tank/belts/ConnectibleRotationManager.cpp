/*
 * Looks a direction up in a list of pairs and returns its turned partner; the first matching pair
 * wins. The component that claims the instance is also kept across loads if it is a root.
 */
#include "game/tank/belts/ConnectibleRotationManager.h"

#include "game/core/util/Singleton.h"

namespace gearlock {

DESCRIBE(ConnectibleRotationManager) { FIELDS(connectibleDirectionMap); }

void ConnectibleRotationManager::OnWake() {
  if (ClaimInstance(instance, this)) KeepAcrossLoadsIfRoot(GetObject());
}

Ref<ConnectibleDirection> ConnectibleRotationManager::GetRotatedDirection(Ref<ConnectibleDirection> direction) const {
  for (const ConnectibleDirectionTuple& entry : connectibleDirectionMap)
    if (entry.initialDirection == direction) return entry.updatedDirection;
  return direction;
}

}  // namespace gearlock
