#include "game/gameplay/grab/ItemGrabber.h"

#include "engine/object/Describe.h"
#include "engine/physics/Physics.h"
#include "game/battle/effects/SpecialEffects.h"
#include "game/character/CharacterController.h"
#include "game/character/CharacterParameterData.h"
#include "game/character/CharacterView.h"
#include "game/data/registry/ChargingStationSet.h"
#include "game/data/registry/GlobalConstant.h"
#include "game/data/registry/GrabableAbsorberSet.h"
#include "game/gameplay/grab/AirborneComponent.h"
#include "game/gameplay/grab/ChannelableComponent.h"
#include "game/gameplay/grab/GrabableAbsorber.h"
#include "game/gameplay/grab/GrabableComponent.h"
#include "game/gameplay/grid/GrabableIndicator.h"
#include "game/gameplay/grid/GridVisualTester.h"
#include "game/gameplay/grid/ItemGridPositionManager.h"
#include "game/replication/AuthorityHandler.h"
#include "game/replication/CharacterPosSynch.h"
#include "game/session/Role.h"
#include "game/session/spawn/ParentNetworkedObject.h"
#include "game/stage/GameStageManager.h"
#include "game/tank/belts/ConnectibleObject.h"
#include "game/tank/belts/ConnectibleSet.h"
#include "game/tank/belts/ConveyorBeltSet.h"
#include "game/tank/belts/PipeAssembler.h"
#include "game/tank/scrap/ScrapAbsorber.h"
#include "game/tank/tiles/ConveyorChargingStation.h"

namespace gearlock {

DESCRIBE(ItemGrabber) {
  FIELDS(itemCarrySlot, gridVisualTemplate, gridVisualTester, indicator, characterController, autoUpdateGridindicator);
  OPERATIONS(ThrowForward, DropToRandomPosition, OnDestroyHeldItem);
}

// The cursor.

void ItemGrabber::OnWake() { Cursor(); }

Ref<GridVisualTester> ItemGrabber::Cursor() {
  if (!gridVisualTester && gridVisualTemplate) {
    const Ref<SceneObject> body = GetObject().Parent();
    gridVisualTester = Copy(gridVisualTemplate, {.parent = body ? body->Parent() : nullptr});
    gridVisualTester->characterController = characterController;
  }
  return gridVisualTester;
}

void ItemGrabber::InitColor(Color color) {
  if (Cursor()) Cursor()->InitBaseColor(color);
}

void ItemGrabber::SetPosSync(Ref<CharacterPosSynch> posSync) {
  _characterPosSync = posSync;
  if (Cursor()) Cursor()->isAllowToShownInNetwork = posSync && posSync->IsAuthorityMine();
}

void ItemGrabber::SetIndicator(bool isShown) {
  if (indicator) indicator->SetActive(isShown);
}

void ItemGrabber::OnUpdate() {
  if (_isHolding && !_heldItem) OnDestroyHeldItem();
  if (!gridVisualTester) return;
  // Empty hands have a cursor while their owner points with it.
  if (!_heldItem) return gridVisualTester->SetVisualActive(!autoUpdateGridindicator);
  if (Vector3 cell; autoUpdateGridindicator && GetPutDownPosition(charDirection, cell))
    gridVisualTester->SetPosition(cell, false);
  const bool isFloorMeant = IsFloorMeant(charDirection);
  _litMachine = MachineToFeed(charDirection);
  if (_litMachine)
    _floorLit.reset();
  else if (!isFloorMeant)
    _floorLit = {{}, Position(), charDirection};
  gridVisualTester->SetVisualActive(true);
  UpdateArrowVisual();
}

void ItemGrabber::UpdateArrowVisual() {
  if (!_heldItem || !gridVisualTester || !gridVisualTester->gridVisualArrow) return;
  if (const Ref<ConnectibleObject> piece = _heldItem->FindBelow<ConnectibleObject>(true)) {
    const ConnectibleState& state = piece->connectibleState;
    const Vector2Int cell = ItemGridPositionManager::GetIntGridPositionAt(gridVisualTester->Target());
    ConnectibleSet& pieces = *ConnectibleSet::ActiveSet();
    const bool takes = pieces.Suits(cell, state.InwardDirection(), &ConnectibleState::outwardDirections),
               gives = pieces.Suits(cell, state.OutwardDirection(), &ConnectibleState::inwardDirections);
    gridVisualTester->gridVisualArrow->SetVisual(state.InwardDirection(), state.OutwardDirection(), gives, takes);
  }
}

// Taking.

void ItemGrabber::SetHeldItem(Ref<GrabableComponent> item) {
  _heldItem = item;
  _isHolding = static_cast<bool>(item);
  _floorLit.reset();
  if (!item) _origin.reset();
  OnHoldItem(_isHolding);
}

void ItemGrabber::NoteGrabbingNearestItem(Ref<GrabableComponent> grabbedItem) {
  if (grabbedItem && grabbedItem == _heldItem) return;  // the host hears its own answer too
  if (Role::IsClient()) {
    if (grabbedItem) ShowTaking(*grabbedItem);
    const bool isInOtherHands = _heldItem && _heldItem->FindAbove<ParentNetworkedObject>();
    if (_heldItem && !isInOtherHands) _heldItem->Drop();
  }
  SetHeldItem(grabbedItem);
  if (grabbedItem) grabbedItem->Grab(this);
}

void ItemGrabber::ShowTaking(const GrabableComponent& item) const {
  const Vector3 between = Lerp(item.Position(), Position(), 0.5f);
  SpecialEffects::GetEffect(between + Vector3::Up() * CharacterParameterData::instance()->thrownItemYPosition, 1);
}

void ItemGrabber::GrabItem(Ref<GrabableComponent> grabbedItem, Ref<SceneObject> parent) {
  NoteGrabbingNearestItem(grabbedItem);
  if (!grabbedItem) return;
  if (Role::IsConnected()) {
    if (const Ref<AuthorityHandler> handler = grabbedItem->authorityHandler())
      handler->SetAuthority(Role::LocalPlayer());
    if (characterController && characterController->ParentGrabNetworked())
      parent = &characterController->ParentGrabNetworked()->GetObject();
  }
  grabbedItem->GetObject().SetParent(parent ? parent : itemCarrySlot);
  grabbedItem->GetObject().SetLocalPosition({});
  ShowTaking(*grabbedItem);
}

bool ItemGrabber::TryToGrabItemOnChild() {
  const Ref<GrabableComponent> item = itemCarrySlot ? itemCarrySlot->FindBelow<GrabableComponent>(true) : nullptr;
  if (!item) return false;
  GrabItem(item);
  return true;
}

void ItemGrabber::OnTriggerEntered(Collider& other) {
  if (Role::IsClient()) return;
  const Ref<GrabableComponent> item = other.FindBelow<GrabableComponent>();
  if (_heldItem || !item || item->IsHarmful() || item->isInteracted) return;
  GrabItem(item);
  onReceiveTossedItem();
}

bool ItemGrabber::RotateCarriedObject(int direction) {
  if (_heldItem) _heldItem->Rotate(direction);
  UpdateArrowVisual();
  return false;
}

// Letting go.

template <class Send>
bool ItemGrabber::LetGo(Send&& send) {
  const Ref<GrabableComponent> item = _heldItem;
  if (!item) return false;
  item->Drop();
  // Before it is sent: that lands an item that was caught in flight, and whoever is hit by it may hit back.
  SetHeldItem(nullptr);
  if (item) send(*item);
  return true;
}

Ref<GrabableComponent> ItemGrabber::ReleaseItem() {
  const Ref<GrabableComponent> item = _heldItem;
  if (item && GameStageManager::currentActiveStage()) item->Drop();
  SetHeldItem(nullptr);
  return item;
}

bool ItemGrabber::TryDropHeldItem(Vector2 direction) {
  return LetGo([&](GrabableComponent& item) {
    const Ref<CharacterParameterData> tuning = CharacterParameterData::instance();
    const Vector3 way(direction.x, tuning->dropItemVerticalSpeed, direction.y);
    AirborneComponent::ApplyThrow(item.GetTransform(), way * tuning->dropItemHorizontalSpeed, 0);
  });
}

bool ItemGrabber::GetDropSnapPosition(Vector2 direction, Vector3& snap) const {
  const Vector2 ahead = direction * CharacterParameterData::instance()->snapDropDistance;
  const CastHit ground =
      Physics::RayCast(Position() + Vector3(ahead.x, 1, ahead.y), Vector3::Down(), 2, LayerMask::Of({"Ground"}));
  snap = ground ? ItemGridPositionManager::Snap(ground.point) : Vector3();
  return static_cast<bool>(ground);
}

void ItemGrabber::RememberPlace(const Vector3& place) {
  constexpr float kHighestOnFloor = 0.5f;
  _origin.reset();
  if (place.y - Position().y > kHighestOnFloor) return;  // caught in flight, it has no place to go back to
  if (ChannelableComponent::IsOnCell(ItemGridPositionManager::GetIntGridPositionAt(place))) return;
  _origin = {ItemGridPositionManager::Snap(place), Position(), charDirection};
}

/// Whoever looks at a gap from the next cell means it, though the hands may not reach that far, and so does whoever
/// holds the belt that fits there just beside it. A belt would chase out the one of a line on which it is put, which is
/// never meant beside a gap.
static Vector3 IntoTheLine(const Vector3& place, const Ref<GrabableComponent>& belt, const Vector3& stand,
                           const Vector2& facing) {
  using Grid = ItemGridPositionManager;
  constexpr float kArm = 3.7f;  // to the middle of a cell, also slantwise
  ConnectibleSet& pieces = *ConnectibleSet::ActiveSet();
  const Vector2Int cell = Grid::GetIntGridPositionAt(place);
  const Vector2Int ahead = cell + Vector2Int(RoundToInt(facing.x), RoundToInt(facing.y));
  const bool isAhead = cell == Grid::GetIntGridPositionAt(stand) && pieces.IsGap(ahead);
  const std::optional<Vector2Int> gap = isAhead ? ahead : pieces.GapBeside(cell);
  if (!gap) return place;
  const Vector3 there = Grid::GetWorldPositionByGrid(*gap);
  const bool isInReach = (there - stand).XZ().Length() < kArm;
  const bool isMeant = isAhead || pieces.HasLineOn(cell) ||
                       (isInReach && pieces.Suits(*gap, belt->Find<ConnectibleObject>()->connectibleState));
  return isMeant && Grid::GetPuttinItemOnPositionInfo(there, belt) == GridItemOverlapResult::empty ? there : place;
}

/// Nobody means to chase away the piece in front of them, nor to hide a hole that waits for repair: whoever has lifted
/// scrap off one wants to get at it.
Vector3 ItemGrabber::BesideWhatIsThere(const Vector3& place, Vector2 direction) const {
  using Grid = ItemGridPositionManager;
  using enum GridItemOverlapResult;
  const auto isTroubled = [](const Vector3& there) {
    return ChannelableComponent::IsOnCell(Grid::GetIntGridPositionAt(there));
  };
  const auto verdict = Grid::GetPuttinItemOnPositionInfo(place, _heldItem);
  if (verdict != overriding && !(verdict == empty && isTroubled(place))) return place;
  const Vector2Int own = Grid::GetIntGridPositionAt(Position());
  const Vector2 hands = Position().XZ() + direction * CharacterParameterData::instance()->snapDropDistance;
  std::optional<Vector3> best;
  for (const Vector3& way : {Vector3(1, 0, 0), Vector3(-1, 0, 0), Vector3(0, 0, 1), Vector3(0, 0, -1)}) {
    const Vector3 there = place + way * Grid::CellSize();
    if (Grid::GetIntGridPositionAt(there) == own || isTroubled(there)) continue;
    if (Grid::GetPuttinItemOnPositionInfo(there, _heldItem) != empty) continue;
    if (!best || (there.XZ() - hands).Length() < (best->XZ() - hands).Length()) best = there;
  }
  return best.value_or(place);
}

/// How far the hero may be from touching the machine to feed it; below 0 when he doesn't mean it. Scrap that it calls
/// for goes in unless he looks away. What else it takes only goes where he looks: a misfit roughly, a belt exactly.
static float FeedingReach(const GrabableAbsorber& machine, const Ref<GrabableComponent>& item, float look) {
  constexpr float kEighthOfATurn = 0.707f, kSixthOfATurn = 0.5f, kLooksAway = -0.35f;  // cosines
  const bool isScrap = item->GetGrabableType() == GlobalConstant::instance()->grabableTypeScrap;
  const Ref<ScrapAbsorber> recycler = machine.Find<ScrapAbsorber>();
  if (isScrap && (!recycler || recycler->Welcomes(item)))
    return look < kLooksAway ? -1 : 2.3f + 1.75f * std::max(look, 0.0f);
  return look < (isScrap ? kSixthOfATurn : kEighthOfATurn) ? -1 : 2.2f * look;
}

constexpr float kSlide = 0.6f;  // after the stick is let go, which changes nothing that was lit

bool ItemGrabber::IsFloorMeant(Vector2 direction) const {
  const Ref<CharacterView> hero = characterController ? characterController->characterView() : nullptr;
  return _floorLit && _floorLit->facing == direction && Distance(_floorLit->stand, Position()) < kSlide && hero &&
         !hero->IsPlayerInputMovement();
}

Ref<GrabableAbsorber> ItemGrabber::MachineToFeed(Vector2 direction, float furthest) const {
  constexpr float kMachine = 1.3f, kHero = 0.6f;  // from their middles to their sides
  Ref<GrabableAbsorber> meant;
  if (!_heldItem) return meant;
  const bool isFloorMeant = IsFloorMeant(direction);
  float most = 0;
  for (const Ref<GrabableAbsorber>& machine : GrabableAbsorber::activeAbsorberSet()->items()) {
    if (!machine || !machine->isAccepting(_heldItem->GetGrabableType())) continue;
    const Vector2 way = (machine->Position() - Position()).XZ();
    const Vector2 between(std::max(std::abs(way.x) - kMachine, 0.0f), std::max(std::abs(way.y) - kMachine, 0.0f));
    const float gap = std::max(between.Length() - kHero, 0.0f);
    const float reach = FeedingReach(*machine, _heldItem, Dot(way.Normalized(), direction));
    const float slide = machine == _litMachine ? kSlide : isFloorMeant ? -kSlide : 0;
    const float spare = reach + (reach > 0 ? slide : 0) - gap;
    if (gap > furthest || spare < most) continue;
    most = spare;
    meant = machine;
  }
  return meant;
}

/// Whoever brings a worn belt needn't stand quite before the station that is to mend it.
std::optional<Vector3> ItemGrabber::StationToUse(Vector2 direction) const {
  constexpr float kReach = 4.2f, kSixthOfATurn = 0.5f;  // to the middle; a cosine
  const Ref<PipeAssembler> belt = _heldItem ? _heldItem->Find<PipeAssembler>() : nullptr;
  std::optional<Vector3> nearest;
  if (!belt || !belt->IsWorn()) return nearest;
  for (const Ref<ConveyorChargingStation>& station : ChargingStationSet::GetActiveStationSet()->Items()) {
    const Vector2 way = station ? (station->Position() - Position()).XZ() : Vector2();
    if (!station || way.Length() > kReach || Dot(way.Normalized(), direction) < kSixthOfATurn) continue;
    const Vector3 cell = ItemGridPositionManager::Snap(station->Position());
    if (ItemGridPositionManager::GetPuttinItemOnPositionInfo(cell, _heldItem) != GridItemOverlapResult::empty) continue;
    if (!nearest || way.Length() < (*nearest - Position()).XZ().Length()) nearest = cell;
  }
  return nearest;
}

Vector3 ItemGrabber::SpareMending(const Vector3& cell, Vector2 direction) const {
  const Ref<PipeAssembler> there = GlobalConstant::instance()->conveyorBeltSetAllGrounded->FindOnGridPosition(
      ItemGridPositionManager::GetIntGridPositionAt(cell));
  return there && there->IsBeingMended() ? BesideWhatIsThere(cell, direction) : cell;
}

bool ItemGrabber::GetPutDownPosition(Vector2 direction, Vector3& cell) const {
  constexpr float kStep = 0.3f;
  if (const Ref<GrabableAbsorber> machine = MachineToFeed(direction)) {
    cell = ItemGridPositionManager::Snap(machine->Position());
    return true;
  }
  if (const std::optional<Vector3> station = StationToUse(direction)) {
    cell = *station;
    return true;
  }
  const bool isBelt = _heldItem && _heldItem->Find<ConnectibleObject>();
  if (_origin && _origin->facing == direction && Distance(_origin->stand, Position()) < kStep) {
    cell = isBelt ? _origin->place : BesideWhatIsThere(_origin->place, direction);  // it may be taken by now
    return true;
  }
  if (!GetDropSnapPosition(direction, cell) && !GetDropSnapPosition({}, cell)) return false;
  if (!_heldItem) return true;
  if (isBelt) {
    cell = SpareMending(IntoTheLine(cell, _heldItem, Position(), direction), direction);
    return true;
  }
  // Whoever puts something down before a machine or a wall has no room ahead.
  const auto verdict = ItemGridPositionManager::GetPuttinItemOnPositionInfo(cell, _heldItem);
  const bool isMachine = ItemGridPositionManager::IsPosColliding(cell) || GrabableAbsorber::GetAbsorberOnPosition(cell);
  if ((verdict == GridItemOverlapResult::reflected && isMachine) || verdict == GridItemOverlapResult::outOfBound)
    GetDropSnapPosition({}, cell);
  cell = BesideWhatIsThere(cell, direction);
  return true;
}

bool ItemGrabber::TrySnapDropHeldItem(Vector2 direction) {
  Vector3 cell;
  return GetDropSnapPosition(direction, cell) && DropAction(cell);
}

bool ItemGrabber::DropAction(Vector3 target) { return DropAction(target, target); }

bool ItemGrabber::DropAction(Vector3 target, Vector3& droppedItemPosition) {
  droppedItemPosition = {};
  return LetGo([&](GrabableComponent& item) {
    droppedItemPosition = ItemGridPositionManager::Snap(target);
    AirborneComponent::ApplySnapToPosition(item.GetTransform(), droppedItemPosition);
  });
}

void ItemGrabber::ThrowToPosition(Vector3 target) {
  LetGo([&](GrabableComponent& item) { item.TossToPosition(target); });
}

void ItemGrabber::ThrowForward() {
  LetGo([&](GrabableComponent& item) { item.TossForward(charDirection); });
}

void ItemGrabber::DropToRandomPosition(bool) {
  LetGo([](GrabableComponent& item) { item.TossToRandomPositon(GlobalConstant::instance()->gridSize * 2.8f); });
}

void ItemGrabber::OnDestroyHeldItem() {
  onDestroyHeldItem();
  SetHeldItem(nullptr);
}

}  // namespace gearlock
