/*
 * Remembers where the pieces of the belt line lay while it was whole and, once it breaks, points
 * the way back to that layout. Each update asks for the line between power source and consumer: a
 * whole one replaces the remembered places, a broken one leaves them as the goal. With no belt in
 * hand a marker goes to a belt worth picking up, otherwise to a gap that fits the carried one.
 */
#include "game/story/tutorial/TutorialLineGuide.h"

#include "engine/object/Describe.h"
#include "game/character/CharacterView.h"
#include "game/data/registry/CharacterSet.h"
#include "game/data/registry/VariableGetter.h"
#include "game/gameplay/grab/GrabableComponent.h"
#include "game/gameplay/grid/ItemGridPositionManager.h"
#include "game/tank/belts/ConnectibleObject.h"
#include "game/tank/belts/ConnectibleSet.h"

namespace gearlock {

DESCRIBE(TutorialLineGuide) {
  FIELDS(_beltMarker, _gapMarker);
  REQUIRED(_beltMarker, _gapMarker);
}

static void Mark(SceneObject& marker, const std::optional<Vector2Int>& cell) {
  marker.SetActive(cell.has_value());
  if (cell) marker.SetPosition(ItemGridPositionManager::GetWorldPositionByGrid(*cell));
}

List<Ref<ConnectibleObject>> TutorialLineGuide::WholeLine() {
  ConnectibleObject::Line line;
  ConnectibleConnectionStatus status;
  for (const Ref<ConnectibleObject>& piece : ConnectibleSet::ActiveSet()->Items())
    if (piece && piece->isPowerSource && piece->CheckSourceAndConsumerConnected(line, status)) return line;
  return {};
}

Ref<ConnectibleObject> TutorialLineGuide::CarriedBelt() {
  for (const Ref<CharacterView>& hero : VariableGetter::GetActiveGameCharacterSet()->items)
    if (hero && hero->IsHoldingItem())
      if (const auto belt = hero->itemGrabber()->HeldItem()->Find<ConnectibleObject>()) return belt;
  return {};
}

TutorialLineGuide::Place TutorialLineGuide::Place::Of(const ConnectibleObject& piece) {
  const auto step = [](const ConnectibleDirections& sides) {
    // A piece without sides of one kind gets a zero step, so its Bend is 0, as for a straight one.
    return sides.IsEmpty() ? Vector2Int() : sides.First()->CellStep();
  };
  return {piece.Cell(), step(piece.inwardDirections()), step(piece.outwardDirections())};
}

void TutorialLineGuide::OnUpdate() {
  const ConnectibleObject::Line line = WholeLine();
  // Until a whole line has been seen there is no layout to return to, so nothing counts as broken
  // and both markers stay hidden.
  const bool isBroken = line.IsEmpty() && !_places.IsEmpty();
  if (!isBroken) {
    _places.Clear();
    for (const Ref<ConnectibleObject>& piece : line) _places.Add(Place::Of(*piece));
  }
  const Ref<ConnectibleObject> carried = CarriedBelt();
  Mark(*_beltMarker, isBroken && !carried ? FindStrayBelt() : std::nullopt);
  Mark(*_gapMarker, isBroken && carried ? FindGapFor(*carried) : std::nullopt);
}

// One that lies in a gap the wrong way round comes first: nothing else can go there.
std::optional<Vector2Int> TutorialLineGuide::FindStrayBelt() const {
  std::optional<Vector2Int> stray;
  for (const Ref<ConnectibleObject>& piece : ConnectibleSet::ActiveSet()->Items()) {
    if (!piece || !piece->Find<GrabableComponent>() || _places.Contains(Place::Of(*piece))) continue;
    if (_places.Any([&](const Place& place) { return place.cell == piece->Cell(); })) return piece->Cell();
    // The first candidate is kept while the search goes on, because a later piece may still be
    // blocking a remembered cell.
    if (!stray && FindGapFor(*piece)) stray = piece->Cell();
  }
  return stray;
}

std::optional<Vector2Int> TutorialLineGuide::FindGapFor(const ConnectibleObject& belt) const {
  for (const Place& place : _places) {
    const auto fills = [&](const Ref<ConnectibleObject>& piece) { return piece && Place::Of(*piece) == place; };
    // Bends are compared, not directions, as the belt may still be turned: in (1, 0) and out (0,
    // 1) gives 1, and so does the same piece turned to in (0, 1) and out (-1, 0).
    if (place.Bend() == Place::Of(belt).Bend() && !ConnectibleSet::ActiveSet()->Items().Any(fills)) return place.cell;
  }
  return std::nullopt;
}

}  // namespace gearlock
