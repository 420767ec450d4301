/*
 * Follows the belts from the power sources and turns the hint on when one source reaches no
 * consumer, even if another does. NextPiece goes from piece to piece, and PassedOnTo carries the
 * walk over cells where a trampoline, combiner or portal moves the shot on. The result goes to the
 * hint object and to BeltGap::Warn, and counts as unbroken while a belt is being mended.
 */
#include "game/battle/hud/BeltLineHint.h"

#include "game/battle/hud/BeltGap.h"
#include "game/data/registry/VariableGetter.h"
#include "game/gameplay/grid/ItemGridPositionManager.h"
#include "game/gameplay/props/ItemCombiner.h"
#include "game/tank/belts/ConnectibleObject.h"
#include "game/tank/belts/ConnectibleSet.h"
#include "game/tank/belts/ConveyorBeltSet.h"
#include "game/tank/portals/Portal.h"
#include "game/tank/tiles/Trampoline.h"

namespace gearlock {

DESCRIBE(BeltLineHint) {
  FIELDS(_whileBroken);
  REQUIRED(_whileBroken);
}

namespace {

using Grid = ItemGridPositionManager;

template <class T>
Ref<T> OnCell(const List<Ref<T>>& things, const Vector2Int& cell) {
  for (const Ref<T>& thing : things)
    if (thing && Grid::GetIntGridPositionAt(thing->Position()) == cell) return thing;
  return {};
}

/// Where a shot that comes to this cell is put down again; none where nothing passes it on. A broken portal counts as
/// whole: no belt is amiss.
std::optional<Vector2Int> PassedOnTo(const Vector2Int& cell, const Vector2Int& step) {
  // From cell (3, 2) with step (1, 0) the shot comes down at (5, 2).
  if (OnCell(Trampoline::Active(), cell)) return cell + step + step;
  if (const Ref<ItemCombiner> combiner = OnCell(ItemCombiner::Active(), cell))
    return Grid::GetIntGridPositionAt(combiner->Outlet());
  const Ref<Portal> portal = OnCell(*Portal::activePortals, cell);
  const Ref<Portal> exit = portal ? portal->pairPortal() : nullptr;
  // Only a portal that faces the shot takes it: the product is -1 head on, but 0 from the side,
  // which gives none.
  if (!exit || portal->GetObject().Forward().x * step.x + portal->GetObject().Forward().z * step.y > -0.5f) return {};
  return Grid::GetIntGridPositionAt(exit->Position() + exit->GetObject().Forward() * Grid::CellSize());
}

Ref<ConnectibleObject> NextPiece(const ConnectibleObject& piece) {
  constexpr int kMostLeaps = 8;
  const Ref<ConnectibleDirection> side = piece.connectibleState.OutwardDirection();
  std::optional<Vector2Int> cell = piece.CellTowards(side);
  // The neighbouring cell needs a piece that can receive from this side, but after a leap any
  // piece there will do. The cap ends the search where passing cells lead to each other in a
  // circle.
  for (int leaps = 0; cell && leaps < kMostLeaps; ++leaps, cell = PassedOnTo(*cell, side->CellStep()))
    for (const Ref<ConnectibleObject>& there : ConnectibleSet::ActiveSet()->GetConnectiblesOnGridPos(*cell))
      if (leaps > 0 || there->IsCompatibleReceiving(side)) return there;
  return {};
}

bool IsSourceThatLeadsNowhere(const Ref<ConnectibleObject>& source) {
  if (!source || !source->isPowerSource) return false;
  Ref<ConnectibleObject> piece = source;
  // With four pieces in the set, a fifth step that is still not at a consumer brings the count to
  // -1, so some piece has come up twice.
  for (int left = ConnectibleSet::ActiveSet()->Items().Count(); piece && !piece->isPowerConsumer;
       piece = NextPiece(*piece))
    if (--left < 0) return true;  // a ring
  return !piece;
}

}  // namespace

void BeltLineHint::OnLateUpdate() {
  constexpr int kFramesBetweenLooks = 6;
  if (Time::FrameCount() % kFramesBetweenLooks != 0) return;
  // Whoever mends a belt is to bring it back only then.
  const bool isBroken = ConnectibleSet::ActiveSet()->Items().Any(IsSourceThatLeadsNowhere) &&
                        !VariableGetter::GetAllConveyorBeltSet()->GetArray().Any(
                            [](const Ref<PipeAssembler>& belt) { return belt->IsBeingMended(); });
  _whileBroken->SetActive(isBroken);
  BeltGap::Warn(isBroken);
}

// The broken state is shared by the gaps and would outlast this component.
void BeltLineHint::OnDisabled() { BeltGap::Warn(false); }

}  // namespace gearlock
