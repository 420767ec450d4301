#include "game/tank/belts/ConnectibleRotationManager.h"

namespace gearlock {

DESCRIBE(ConnectibleRotationManager) { FIELDS(connectibleDirectionMap); }

void ConnectibleRotationManager::OnWake() {
  if (instance) return Destroy(&GetObject());
  instance = this;
  if (!GetObject().Parent()) SceneManager::KeepAcrossLoads(GetObject());
}

Ref<ConnectibleDirection> ConnectibleRotationManager::GetRotatedDirection(Ref<ConnectibleDirection> direction) const {
  for (const ConnectibleDirectionTuple& entry : connectibleDirectionMap)
    if (entry.initialDirection == direction) return entry.updatedDirection;
  return direction;
}

}  // namespace gearlock
