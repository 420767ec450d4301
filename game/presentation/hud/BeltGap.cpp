#include "game/presentation/hud/BeltGap.h"

#include "engine/render/Camera.h"
#include "game/gameplay/grid/ItemGridPositionManager.h"
#include "game/tank/belts/ConnectibleObject.h"
#include "game/tank/belts/ConnectibleSet.h"

namespace gearlock {

DESCRIBE(BeltGap) {
  FIELDS(_aboveAll);
  REQUIRED(_aboveAll);
}

bool BeltGap::IsOpen() const {
  const Vector2Int cell = ItemGridPositionManager::GetIntGridPositionAt(Position());
  return !ConnectibleSet::ActiveSet()->Items().Any(
      [&](const Ref<ConnectibleObject>& belt) { return belt && belt->Cell() == cell; });
}

void BeltGap::Warn(bool isLineBroken) {
  constexpr float kNearer = 12;  // to the camera, past whatever can stand there
  for (const Ref<BeltGap>& gap : *_all) {
    const bool isShown = isLineBroken && gap->IsOpen();
    gap->_aboveAll->SetActive(isShown);
    if (isShown) gap->_aboveAll->SetPosition(gap->Position() - Camera::Main()->GetObject().Forward() * kNearer);
  }
}

List<Vector3> BeltGap::Open() {
  List<Vector3> places;
  for (const Ref<BeltGap>& gap : *_all)
    if (gap->IsOpen()) places.Add(gap->Position());
  return places;
}

bool BeltGap::ShowsWithin(const Rect& area) {
  return _all->Any([&](const Ref<BeltGap>& gap) {
    return area.Contains(Camera::Main()->WorldToViewportPoint(gap->Position()).XY()) && gap->IsOpen();
  });
}

}  // namespace gearlock
