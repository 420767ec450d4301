/*
 * Finds out which gaps lack their piece, and uses that to show warnings, to pick a gap for a piece
 * near a point and to tell whether a part of the picture holds an open gap. All three go through
 * the shared list of enabled gaps. Whether a gap is open is not stored but worked out from the
 * pieces lying on the grid at that moment.
 */
#include "game/presentation/hud/BeltGap.h"

#include "engine/render/Camera.h"
#include "game/gameplay/grid/ItemGridPositionManager.h"
#include "game/tank/belts/ConnectibleObject.h"
#include "game/tank/belts/ConnectibleSet.h"
#include "game/tank/tiles/Trampoline.h"

namespace gearlock {

DESCRIBE(BeltGap) {
  FIELDS(_aboveAll, _isForTrampoline);
  REQUIRED(_aboveAll);
}

static bool IsLaid(const Vector3& place, bool asTrampoline) {
  using Grid = ItemGridPositionManager;
  // Places are compared by cell, so a piece counts as laid even if it is off the cell's centre.
  const Vector2Int cell = Grid::GetIntGridPositionAt(place);
  const auto isHere = [&](const auto& piece) { return piece && Grid::GetIntGridPositionAt(piece->Position()) == cell; };
  return asTrampoline ? Trampoline::Active().Any(isHere) : ConnectibleSet::ActiveSet()->Items().Any(isHere);
}

bool BeltGap::IsOpen() const { return !IsLaid(Position(), _isForTrampoline); }

void BeltGap::Warn(bool isLineBroken) {
  constexpr float kNearer = 12;  // to the camera, past whatever can stand there
  for (const Ref<BeltGap>& gap : *_all) {
    // With an unbroken line every marker goes off, open gaps included.
    const bool isShown = isLineBroken && gap->IsOpen();
    gap->_aboveAll->SetActive(isShown);
    if (isShown) gap->_aboveAll->SetPosition(gap->Position() - Camera::Main()->GetObject().Forward() * kNearer);
  }
}

Ref<BeltGap> BeltGap::NearestFor(const Component& piece, const Vector3& point) {
  // Into most of the next cell, and further where the piece would chase out another: heroes are so tall that they seem
  // to stand a cell higher.
  constexpr float kReach = 2.4f, kReachOverPiece = 4.6f;
  const bool isTrampoline = static_cast<bool>(piece.Find<Trampoline>());
  // Things that are neither trampoline nor belt piece have no gap to go to.
  if (!isTrampoline && !piece.Find<ConnectibleObject>()) return {};
  Ref<BeltGap> nearest;
  float least = IsLaid(point, isTrampoline) ? kReachOverPiece : kReach;
  for (const Ref<BeltGap>& gap : *_all) {
    // Height is left out, so a piece held up high is as near as one on the floor.
    const float distance = (gap->Position() - point).XZ().Length();
    // The limit shrinks with each find: on a free cell, gaps at 2.0 and then 1.5 yield the second,
    // and one at exactly 2.4 is out of reach. IsOpen comes last because it searches the laid
    // pieces.
    if (gap->_isForTrampoline != isTrampoline || distance >= least || !gap->IsOpen()) continue;
    nearest = gap;
    least = distance;
  }
  return nearest;
}

bool BeltGap::ShowsWithin(const Rect& area) {
  return _all->Any([&](const Ref<BeltGap>& gap) {
    return area.Contains(Camera::Main()->WorldToViewportPoint(gap->Position()).XY()) && gap->IsOpen();
  });
}

}  // namespace gearlock
