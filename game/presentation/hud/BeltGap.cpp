#include "game/presentation/hud/BeltGap.h"

#include "engine/render/Camera.h"
#include "game/gameplay/grid/ItemGridPositionManager.h"
#include "game/tank/belts/ConnectibleObject.h"
#include "game/tank/belts/ConnectibleSet.h"

namespace gearlock {

DESCRIBE(BeltGap) {}

bool BeltGap::ShowsWithin(const Rect& area) {
  return _all->Any([&](const Ref<BeltGap>& gap) {
    return area.Contains(Camera::Main()->WorldToViewportPoint(gap->Position()).XY()) &&
           ConnectibleSet::ActiveSet()->GetConnectiblesOnPos(gap->Position()).IsEmpty();
  });
}

}  // namespace gearlock
