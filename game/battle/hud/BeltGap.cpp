/*
 * Finds marked cells whose belt or trampoline is missing and shows a marker for them. Gaps
 * register themselves in a shared list while enabled, and the static methods search that list.
 * Pieces and gaps are matched by grid cell, so a piece need not lie exactly on the mark. Warn sets
 * the markers only at the moment of the call, so it has to be repeated as pieces move.
 */
#include "game/battle/hud/BeltGap.h"

#include "engine/render/Camera.h"
#include "game/character/CharacterView.h"
#include "game/character/Crew.h"
#include "game/gameplay/grab/GrabableComponent.h"
#include "game/gameplay/grab/ItemGrabber.h"
#include "game/gameplay/grid/GridVisualTester.h"
#include "game/gameplay/grid/ItemGridPositionManager.h"
#include "game/tank/belts/ConnectibleObject.h"
#include "game/tank/belts/ConnectibleSet.h"
#include "game/tank/tiles/Trampoline.h"

namespace gearlock {

DESCRIBE(BeltGap) {
  FIELDS(_aboveAll, _isForTrampoline);
  REQUIRED(_aboveAll);
}

bool BeltGap::IsOpen() const {
  using Grid = ItemGridPositionManager;
  const Vector2Int cell = Grid::GetIntGridPositionAt(Position());
  const auto isHere = [&](const auto& piece) { return piece && Grid::GetIntGridPositionAt(piece->Position()) == cell; };
  return !(_isForTrampoline ? Trampoline::Active().Any(isHere) : ConnectibleSet::ActiveSet()->Items().Any(isHere));
}

bool BeltGap::IsFor(bool isTrampoline, const Vector3& place) {
  using Grid = ItemGridPositionManager;
  return _all->Any([&](const Ref<BeltGap>& gap) {
    return gap->_isForTrampoline == isTrampoline &&
           Grid::GetIntGridPositionAt(gap->Position()) == Grid::GetIntGridPositionAt(place);
  });
}

/// Whoever holds a belt over it has to see which way that would lie.
bool BeltGap::IsBeingFilled() const {
  using Grid = ItemGridPositionManager;
  return Crew().Any([&](const Ref<CharacterView>& hero) {
    const ItemGrabber& hands = *hero->itemGrabber();
    // What counts is the cell that the grid tester targets, not where the hero stands.
    return hands.HeldItem() && hands.HeldItem()->Find<ConnectibleObject>() && hands.gridVisualTester &&
           Grid::GetIntGridPositionAt(hands.gridVisualTester->Target()) == Grid::GetIntGridPositionAt(Position());
  });
}

void BeltGap::Warn(bool isLineBroken) {
  constexpr float kNearer = 12;  // to the camera, past whatever can stand there
  *_isLineBroken = isLineBroken;
  for (const Ref<BeltGap>& gap : *_all) {
    const bool isShown = isLineBroken && gap->IsOpen() && !gap->IsBeingFilled();
    gap->_aboveAll->SetActive(isShown);
    // Shifts the marker against the view direction: with forward (0, -1, 0), a gap at height 0
    // gets its marker at height 12.
    if (isShown) gap->_aboveAll->SetPosition(gap->Position() - Camera::Main()->GetObject().Forward() * kNearer);
  }
}

bool BeltGap::ShowsWithin(const Rect& area) {
  return _all->Any([&](const Ref<BeltGap>& gap) {
    // Independent of Warn: an open gap counts here even while the line is whole.
    return area.Contains(Camera::Main()->WorldToViewportPoint(gap->Position()).XY()) && gap->IsOpen();
  });
}

}  // namespace gearlock
