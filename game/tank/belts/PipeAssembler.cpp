/*
 * Carries items along a belt, hands them on at its end, and handles its wear, repair and way on
 * and off the floor. A rider's offset runs from 0 at the input to 1 at the output; past 1 it goes
 * to the next belt, a machine or the ground, and such passes use up a warned belt. Leaving the
 * floor goes through LeaveFloor and landing through OnAirborneLanded, which keep colliders, sets,
 * links and tile effects in step. On a client, FollowHost drives the same methods from the host's
 * state.
 */
#include "game/tank/belts/PipeAssembler.h"

#include "engine/navigation/NavMeshObstacle.h"
#include "engine/physics/Collider.h"
#include "engine/render/MeshRenderer.h"
#include "game/battle/effects/SpecialEffects.h"
#include "game/core/events/TypedEvents.h"
#include "game/data/definitions/DifficultySettingExtension.h"
#include "game/data/registry/GlobalConstant.h"
#include "game/data/registry/ModifierExtension.h"
#include "game/data/registry/VariableGetter.h"
#include "game/gameplay/grab/AirborneComponent.h"
#include "game/gameplay/grab/GrabableComponent.h"
#include "game/gameplay/grid/ItemGridPositionManager.h"
#include "game/gameplay/items/ItemResourceView.h"
#include "game/replication/ProjectileMgrRPC.h"
#include "game/session/Role.h"
#include "game/tank/belts/BeltSystemManagerSetting.h"
#include "game/tank/belts/ConveyorBeltSet.h"
#include "game/tank/belts/PipeStateChanger.h"
#include "game/tank/belts/PipeView.h"
#include "game/tank/tiles/TileEffector.h"

namespace gearlock {

DESCRIBE(PipeAssembler) {
  REQUIRES(ConnectibleObject);
  FIELDS(isStaticConveyor, pipeView, colliders, scrollingTexture, lightRenderer, colorDefault, colorPowered,
         colorWarning, colorBroken, colorConflicted, scrollSpeedMultiplier, _surfaceTilesPerCell, onItemCentered);
  OPERATIONS(SetSpeedMultiplier, SetOnCharge, SetBreak, ForceBreak, SetWarningBreak, ForceWarningBreak,
             ForceTemporaryRepair, RandomizeIntakeDirection, GetReflected, ReducePower, SimulateItemPassingConveyor);
}

namespace {

// Just below zero; Repair starts from zero at the least, so this costs no extra repair time.
constexpr float kWarnedCharge = -0.0001f;
// A resting place that shifts by no more than this doesn't lift a client's copy.
constexpr float kFarthestSettling = 0.5f;
constexpr float kDropDistance = 0.3f;  // beyond the output edge

BeltSystemManagerSetting& Setting() { return *BeltSystemManagerSetting::Instance(); }

void SetMember(const Ref<ConveyorBeltSet>& set, const Ref<PipeAssembler>& belt, bool isMember) {
  if (isMember)
    set->AddItem(belt);
  else
    set->RemoveItem(belt);
}

}  // namespace

void PipeAssembler::OnWake() {
  _compConnectible = Find<ConnectibleObject>();
  _compAirborne = Find<AirborneComponent>();
  compGrabable = Find<GrabableComponent>();
  compStateChanger = FindBelow<PipeStateChanger>(true);
  // The components above must be found first: the collider update right after this reads the sides
  // from the connectible.
  _compConnectible->isConveyorBelt = true;
  UpdateColliderSize();

  if (_compAirborne) {
    _compAirborne->SetOnStartAirborne({this, &Self::OnAirborneStarted});
    _compAirborne->SetOnLanding({this, &Self::OnAirborneLanded});
    _compAirborne->SetOnComplete({this, &Self::OnAirborneFinished});
    if (pipeView) _compAirborne->SetOnOnReflected({pipeView.Get(), &PipeView::OnReflected});
  }
  // A turned belt has other sides, so its colliders have to follow.
  if (compStateChanger) compStateChanger->SetOnStateChange({this, &Self::UpdateColliderSize});
  // A static belt doesn't react to grabbing even if it has the component.
  if (compGrabable && !isStaticConveyor) {
    compGrabable->SetOnGrab({this, &Self::OnGrabbed});
    compGrabable->SetOnDrop({this, &Self::OnDropped});
  }
}

void PipeAssembler::OnEnabled() {
  GlobalConstant::instance()->conveyorBeltSetAll->AddItem(this);
  // A belt may be enabled while it is off the floor, so membership follows the flag.
  SetInGroundedSets(_isOnFloor);
  _maxChargeValue = _currentChargeValue = GetChargeMaxValue();
  // Registering also sets the lights, since the listener is called at once with the present
  // status.
  _compConnectible->RegisterOnConnectionStatusChange({this, &Self::UpdateLightColorBasedOnConnectionStatus});
}

void PipeAssembler::OnUpdate() {
  // Runs from 0 to 1 once a second and starts over, which sets the rhythm of the pulsing lights.
  _lightPhase = std::fmod(_lightPhase + Time::Delta(), 1.0f);
  AnimateLights();
  ManageItemPositionOnBelt();
  ManageMidairDamageBoost();
  ScrollSurface();
}

void PipeAssembler::OnDisabled() {
  GlobalConstant::instance()->conveyorBeltSetAll->RemoveItem(this);
  VariableGetter::GetConveyorBeltSetOnHeld()->RemoveItem(this);
  // Leaves the sets but keeps _isOnFloor, so enabling the belt again restores the same membership.
  SetInGroundedSets(false);
  ClearEffectors();
  // The items are let go where they are, without a toss.
  RemoveItemResources(false);
  if (_compConnectible)
    _compConnectible->UnregisterOnConnectionStatusChange({this, &Self::UpdateLightColorBasedOnConnectionStatus});
}

// ScrollSurface makes this material for the belt, which therefore has to destroy it too.
void PipeAssembler::OnDestroyed() { AssetStore::Destroy(_scrollingMaterialInstance); }

Ref<ConnectibleObject> PipeAssembler::CompConnectible() const {
  // Falls back to a search for callers that ask before OnWake has stored the component.
  return _compConnectible ? _compConnectible : Find<ConnectibleObject>();
}

// Items.

int PipeAssembler::IndexOf(const Ref<ItemResourceView>& item) const {
  return _riders.FindIndex([&](const Rider& rider) { return rider.item.IsSameAs(item); });
}

List<Ref<ItemResourceView>> PipeAssembler::ManagedItems() const {
  // A new list without vanished items, so callers can take items off the belt while they walk it.
  List<Ref<ItemResourceView>> items;
  for (const Rider& rider : _riders)
    if (rider.item) items.Add(rider.item);
  return items;
}

void PipeAssembler::AddItemResources(Ref<ItemResourceView> item) {
  // The offset comes from where the item is, so one that arrives halfway along doesn't jump back
  // to the input.
  const float offset = GetItemOffsetFromPosition(item->Position());
  _riders.Add({item, offset});
  SetItemPositionOnBelt(item, offset);
}

void PipeAssembler::RemoveItemResource(Ref<ItemResourceView> item) { RemoveItemResource(item, {}, false); }

void PipeAssembler::RemoveItemResource(Ref<ItemResourceView> item, Vector3 tossDirection, bool isToGround) {
  const int index = IndexOf(item);
  if (index < 0) return;
  // The rider goes before the item is told, so a nested call for the same item finds nothing and
  // returns.
  _riders.RemoveAt(index);
  item->RemoveHandler(this);
  if (isToGround) item->TossByDirection(tossDirection);
}

void PipeAssembler::RemoveItemResources(bool isThrowing) {
  for (const Ref<ItemResourceView>& item : ManagedItems()) RemoveItemResource(item, {}, isThrowing);
}

Vector3 PipeAssembler::GetItemTargetPosition(Ref<ConnectibleDirection> initialDir, Ref<ConnectibleDirection> targetDir,
                                             float offset) const {
  // Both ways run a little past the centre, which rounds a corner and keeps the pace even on a straight belt.
  constexpr float kReach = 0.58f;
  // On a straight belt the result is exactly even: at offset 0.25 entry is -0.355 and exit 0.065
  // along the belt, and the blend gives -0.25, a quarter of the way from -0.5 to 0.5. On a corner,
  // offset 0.5 gives 0.105 towards either side instead of the centre itself.
  const Vector3 entry = initialDir->vectorDirection * (0.5f - kReach * offset);
  const Vector3 exit = targetDir->vectorDirection * (0.5f - kReach * (1 - offset));
  return Position() + Lerp(entry, exit, offset) * ItemGridPositionManager::CellSize() + Vector3::Up();
}

float PipeAssembler::GetItemOffsetFromPosition(Vector3 position) const {
  const ConnectibleState& state = CompConnectible()->connectibleState;
  const auto distanceToEdge = [&](float offset) {
    return Distance(position, GetItemTargetPosition(state.InwardDirection(), state.OutwardDirection(), offset));
  };
  const float behind = distanceToEdge(0), ahead = distanceToEdge(1);
  // Shares out the distances to both ends: 0.25 from the input and 0.75 from the output give 0.25.
  // Off the path or on a corner this is an estimate. The test avoids dividing zero by zero where
  // both ends coincide.
  return behind > 0 ? behind / (behind + ahead) : 0;
}

void PipeAssembler::SetItemPositionOnBelt(Ref<ItemResourceView> item, float offset) const {
  const ConnectibleState& state = CompConnectible()->connectibleState;
  // Moves the item alone; the rider's stored offset is up to the caller.
  item->SetPosition(GetItemTargetPosition(state.InwardDirection(), state.OutwardDirection(), offset));
}

float PipeAssembler::TransportSpeed() const {
  return _isBreak ? Setting().convBeltLowPowerSpeed : Setting().currentConvBeltSpeed->Value();
}

void PipeAssembler::ManageItemPositionOnBelt() {
  if (_riders.IsEmpty()) return;
  // At one cell a second, a frame of 0.02 seconds and multipliers of 1 the step is 0.02, so an
  // item needs fifty frames for a cell.
  const float step = TransportSpeed() * Time::Delta() * scrollSpeedMultiplier *
                     DifficultySettingExtension::CurrentSetting()->MonsterMovementSpeedMultiplier;
  List<Ref<ItemResourceView>> items = ManagedItems();
  items.Reverse();
  // Whoever hears of an item on the way may take any of them off the belt.
  for (const Ref<ItemResourceView>& item : items) {
    // Looked up for each item, as a removal shifts the places of those behind it.
    const int index = IndexOf(item);
    if (index < 0) continue;
    const float before = _riders[index].offset, offset = before + step;
    // Capped at 1, so an item that can't leave waits at the end and is offered again on the next
    // frame.
    _riders[index].offset = std::min(offset, 1.0f);
    // Fires on the step that crosses the middle, such as 0.49 to 0.51. An item that joins beyond
    // the middle doesn't trigger it.
    if (before <= 0.5f && offset > 0.5f) onItemCentered(item);
    if (!item || IndexOf(item) < 0) continue;
    SetItemPositionOnBelt(item, Clamp(offset, -0.001f, 1.001f));
    // HandOn answers how many passes to count, and each of them wears a warned belt.
    for (int passes = offset > 1 ? HandOn(item, offset - 1) : 0; passes > 0; --passes) OnItemPassingConveyor();
  }
}

int PipeAssembler::HandOn(Ref<ItemResourceView> item, float overshoot) {
  const ConveyorSearchInfo next = GlobalConstant::instance()->conveyorBeltSetAllGrounded->GetNextConveyorFrom(this);
  // A belt that gives towards this one blocks it: the item stays and nothing is worn. A belt that
  // lies crosswise doesn't block, and the search goes on to machines.
  if (next.searchResult == ConveyorSeachResultType::opposite) return 0;
  if (next.searchResult == ConveyorSeachResultType::connected) {
    item->AssignItemToHandler(next.conveyorBelt);
    next.conveyorBelt->SetItemPositionOnBelt(item, overshoot);
    return 1;
  }

  const Vector3 forward = _compConnectible->connectibleState.OutwardDirection()->vectorDirection;
  const Vector3 ahead = Position() + forward * ItemGridPositionManager::CellSize();
  const auto machine = GetReceivingHandlerAt(ahead, forward);
  if (machine) item->AssignItemToHandler(machine);
  // A consumer keeps an item that no machine accepts and tries again, where other belts drop it
  // beyond their edge.
  if (_compConnectible->isPowerConsumer) return machine ? 1 : 0;
  RemoveItemResource(item, forward * kDropDistance, true);
  return machine ? 2 : 1;  // feeding a machine wears an ordinary belt twice
}

void PipeAssembler::OnItemPassingConveyor() {
  // A belt with 3 left survives two passes and breaks on the third. Without a warning, passes
  // don't count down.
  if (_isWarningToBreak && !_isBreak && --warningDurability <= 0) SetBreak(true);
  RaiseIfSet(Setting().convEventItemPass, this);
  OnItemPassingConveyorAction();
}

// Wear and repair.

float PipeAssembler::GetChargeMaxValue() { return Setting().convMaxPower; }

void PipeAssembler::SetOnCharge(bool isOnCharge) { isCharging = isOnCharge; }

void PipeAssembler::ReducePower() {
  // Stops at zero and changes no wear flag, so an empty charge doesn't break the belt by itself.
  _currentChargeValue = std::max(0.0f, _currentChargeValue - Setting().convPowerDischargeSpeed);
}

void PipeAssembler::SetWarningBreak(bool isWarningBreak, bool isFromInteruption) {
  if (isWarningBreak && isFromInteruption) {
    // The warning itself comes half a second later from the routine; until then flags, count and
    // charge are as before.
    StartRoutine(Interupt());
    return OnBreakStateChanged();
  }
  // A repeated warning starts the count afresh, so a belt with one pass left gets the full number
  // again.
  warningDurability = Setting().convBeltDurabilityAfterWarning +
                      ModifierExtension::GetWholeSum("Conv Belt Durability Warning Addition");
  _isWarningToBreak = isWarningBreak;
  if (isWarningBreak) _currentChargeValue = kWarnedCharge;
  BreakStateChanged();
}

Routine PipeAssembler::Interupt() {
  co_await Seconds(0.5f);
  ForceWarningBreak();
  // Set after the warning has been made; SetBreak clears it again on any break or repair.
  _isWarningBreakFromInteruption = true;
  const Ref<SceneObject> effect =
      Copy(InteruptVFXPrefab(), {.parent = GetObject().Parent(), .position = Position(), .rotation = Quaternion()});
  if (const auto relay = ProjectileMgrRPC::OnHost()) relay->SpawnVFXNetwork(effect, InteruptVFXPrefab()->Name(), true);
}

void PipeAssembler::SetBreak(bool isBreaking) {
  _isWarningBreakFromInteruption = false;
  // Raised on the change from whole to broken, so breaking a broken belt makes no second event.
  if (isBreaking && !_isBreak) RaiseIfSet(GetBreakEvent());
  // The warning flag is left alone here; callers that want the belt fully repaired must clear it
  // as well.
  _isBreak = isBreaking;
  BreakStateChanged();
}

void PipeAssembler::ForceBreak() {
  _currentChargeValue = 0;
  SetBreak(true);
}

void PipeAssembler::BreakStateChanged() {
  // Both flags must be set before this point, as the view and the lights read them together.
  if (pipeView) pipeView->SetBreakVisual(_isBreak, _isWarningToBreak);
  UpdateLightColorBasedOnConnectionStatus(ConnectionStatus());
  OnBreakStateChanged();
}

void PipeAssembler::Repair() {
  if (_currentChargeValue >= GetChargeMaxValue()) return;
  const int percentage = ModifierExtension::GetWholeSum("Conv Belt Repair Speed Addition Percentage");
  const int addition = ModifierExtension::GetWholeSum("Conv Belt Repair Speed Addition");
  // The percentage counts in wholes: a charge speed of 2 with a percentage of 1 and an addition of
  // 3 gives 2 * 2 + 3 = 7 a second. A time multiplier of 2 halves that.
  const float speed =
      Setting().convPowerChargeSpeed * (static_cast<float>(percentage) + 1) + static_cast<float>(addition);
  // Adds one frame's share, so a repair has to call this on each frame. The floor at zero drops
  // the small negative charge of a warned belt.
  _currentChargeValue =
      std::max(0.0f, _currentChargeValue) +
      Time::Delta() * speed / DifficultySettingExtension::CurrentSetting()->IntraTankInteractionTimeMultiplier;
  // On a client the charge rises for show, but the wear flags wait for the host.
  if (_currentChargeValue < _maxChargeValue || Role::IsClient()) return;
  // Read first, since the next call clears the flags that it depends on.
  const bool wasWorn = IsWorn();
  CopyBreakStateFrom(nullptr);
  if (wasWorn) AnnounceRepair();
}

void PipeAssembler::ForceTemporaryRepair() {
  const bool wasBroken = _isBreak;
  SetBreak(false);
  // The belt runs again but stays warned, so a few more passes break it. The repair is announced
  // just if it was really broken.
  ForceWarningBreak();
  if (wasBroken) AnnounceRepair();
}

void PipeAssembler::AnnounceRepair() {
  if (isStaticConveyor) return;  // a hologram only follows the belt that it shows
  if (pipeView) pipeView->OnRepair();
  RaiseIfSet(GetRepairEvent());
}

void PipeAssembler::CopyBreakStateFrom(Ref<PipeAssembler> source) {
  if (source && source->_isBreak) return SetBreak(true);
  // Without a source both flags are cleared. From a warned one the flag is taken over but not the
  // count, which starts in full.
  SetWarningBreak(source && source->_isWarningToBreak, false);
  SetBreak(false);
}

// On and off the floor.

void PipeAssembler::OnGrabbed() {
  // The belt has to be off the floor and out of the grounded sets before it counts as held.
  LeaveFloor();
  VariableGetter::GetConveyorBeltSetOnHeld()->AddItem(this);
}

// Letting go ends the holding and no more; the belt rejoins the floor when it lands.
void PipeAssembler::OnDropped() { VariableGetter::GetConveyorBeltSetOnHeld()->RemoveItem(this); }

void PipeAssembler::OnAirborneStarted() {
  LeaveFloor();
  if (pipeView) pipeView->OnMidAirStarted();
}

void PipeAssembler::LeaveFloor() {
  // Shared by grabbing, throwing and a client's copy. A second call in a row does no harm: the
  // items and tiles are already gone and the rest is set to the same values.
  SetCollisions(false);
  RemoveItemResources(true);
  InformSetOnChangeGrounded(false);
  ClearEffectors();
}

bool PipeAssembler::IsCarried() const { return compGrabable && compGrabable->isInteracted; }

void PipeAssembler::ManageMidairDamageBoost() {
  // A copy comes down a little after the host's belt.
  const bool isUp = _host ? !_isOnFloor && !IsCarried() : _compAirborne && _compAirborne->IsEnabled();
  const bool isFlying = !isStaticConveyor && isUp;
  // Once gained, the boost lasts for the whole flight: with a trigger height of 4, a belt that
  // rises to 4.5 keeps it while it falls to 0.
  const bool isBoosted = isFlying && (isCurrentlyBoosted || Position().y > Setting().conveyorCritHeightTrigger);
  // Effects follow a change of the boost, not its presence on each frame.
  if (std::exchange(isCurrentlyBoosted, isBoosted) == isBoosted) return;
  if (isBoosted) SpecialEffects::ConveyorCritProc(Position());
  if (pipeView) pipeView->SetCritMidair(isBoosted);
}

void PipeAssembler::GetReflected() {
  const int further = ModifierExtension::GetWholeSum("Conv Belt Reflected Distance Addition");
  if (compGrabable)
    compGrabable->TossToRandomPositon(Setting().convBeltMaxReflectedDistance + static_cast<float>(further));
}

void PipeAssembler::OnAirborneLanded() {
  // Sets _isOnFloor before the tiles are looked at, because CheckAndAddTileEffector skips a belt
  // that is off the floor.
  InformSetOnChangeGrounded(true);
  SetCollisions(true);
  if (pipeView) pipeView->OnLanded();
  CheckAndAddTileEffector();  // last: a tile may throw the belt off again
}

void PipeAssembler::OnAirborneFinished() {
  if (pipeView) pipeView->OnMidAirFinished();
  ConveyorDamageOnLanding(Position());
}

void PipeAssembler::ConveyorDamageOnLanding(Vector3 position) {
  int damage = Setting().conveyorDamageOnDrop + ModifierExtension::GetWholeSum("Conv Belt Slam Damage Addition");
  // The modifier is multiplied too: 99 plus 11 at a factor of 3 gives 330. The boost is still the
  // one from the flight, as ManageMidairDamageBoost clears it on a later update.
  if (isCurrentlyBoosted) damage = ToInt(Setting().conveyorCritDamageMultiplier * static_cast<float>(damage));
  if (compGrabable) compGrabable->ObjectDamageOnLanding({position.x, 0, position.z}, damage, this);
}

void PipeAssembler::InformSetOnChangeGrounded(bool isGrounded) {
  _isOnFloor = isGrounded;
  SetInGroundedSets(isGrounded);
  // Switching the connectible makes it join or leave the active pieces, so the links and lines
  // follow the floor state.
  _compConnectible->SetEnabled(isGrounded);
}

void PipeAssembler::SetInGroundedSets(bool isGrounded) {
  const GlobalConstant& sets = *GlobalConstant::instance();
  // A belt belongs to one of these two by its kind and to the common set as well, in which HandOn
  // looks for the next belt.
  SetMember(isStaticConveyor ? sets.conveyorBeltSetStaticGrounded : sets.conveyorBeltSetGrabableGrounded, this,
            isGrounded);
  SetMember(sets.conveyorBeltSetAllGrounded, this, isGrounded);
}

void PipeAssembler::SetCollisions(bool areOn) {
  for (const auto& collider : GetObject().FindAllBelow<Collider>(true)) collider->SetEnabled(areOn);
  for (const auto& obstacle : GetObject().FindAllBelow<NavMeshObstacle>(true)) obstacle->SetEnabled(areOn);
}

void PipeAssembler::UpdateColliderSize() {
  ConnectibleDirections sides = _compConnectible->inwardDirections();
  sides.AddRange(_compConnectible->outwardDirections());
  for (int i = 0; i < sides.Count(); ++i) {
    // Colliders are added as the number of sides grows. A new one takes the floor state, or a
    // carried belt would bump into things.
    if (i == colliders.Count()) colliders.Add(GetObject().Add<BoxCollider>())->SetEnabled(_isOnFloor);
    colliders[i]->SetCenter(sides[i]->colliderCenter);
    colliders[i]->SetSize(sides[i]->colliderSize);
  }
}

void PipeAssembler::CheckAndAddTileEffector() {
  for (const Ref<TileEffector>& tile : TileEffector::Below(Position())) {
    // Tested for each tile, since the one before may have thrown the belt off, and the rest must
    // not take hold of it then.
    if (!_isOnFloor || currentEffectors.Contains(tile)) continue;
    // Noted before the tile is told, so that if the tile lifts the belt, ClearEffectors tells it
    // of the exit too.
    currentEffectors.Add(tile);
    tile->OnConveyorEnter(this);
  }
}

void PipeAssembler::ClearEffectors() {
  // Emptied first, so a tile that reacts by lifting the belt doesn't get a second exit. Tiles are
  // left in the reverse order of entering.
  List<Ref<TileEffector>> tiles = std::exchange(currentEffectors, {});
  tiles.Reverse();
  for (const Ref<TileEffector>& tile : tiles)
    if (tile) tile->OnConveyorExit(this);
}

void PipeAssembler::RandomizeIntakeDirection() {
  // The roll is made in one place; clients get the resulting orientation through FollowHost.
  if (compStateChanger && Role::IsHostOrOffline()) compStateChanger->RandomizeIntakeDirection();
}

// In a session.

NetworkBeltState PipeAssembler::StateForClients() const {
  // The place is zero while the belt is off the floor, so its movement in the air doesn't count as
  // a new state.
  return {.isOnFloor = _isOnFloor,
          .isFlying = pipeView && pipeView->IsMidAir(),
          .restingPlace = _isOnFloor ? Position() : Vector3(),
          .orientation = compStateChanger ? compStateChanger->Orientation() : -1,
          .connection = ConnectionStatus(),
          .isBreak = _isBreak,
          .isWarning = _isWarningToBreak,
          .scrollingSpeed = currentScrollingSpeed()};
}

void PipeAssembler::FollowHost(const NetworkBeltState& host) {
  if (_host != host) {
    // On the first state there is no earlier place, so the copy's own position stands in for it.
    const Vector3 lastPlace = _host ? _host->restingPlace : Position();
    const bool isElsewhere = Distance(lastPlace, host.restingPlace) > kFarthestSettling;
    // A belt may have gone from one cell to another between two states. Without this lift
    // FollowHostPlace would see it at rest before and after, and leave it on the old cell.
    if (_isOnFloor && isElsewhere && !isStaticConveyor) LeaveFloor();
    // Stored before the steps below, which read it.
    _host = host;
    if (compStateChanger) compStateChanger->TakeOrientation(host.orientation);
    if (pipeView && host.isFlying)
      pipeView->OnMidAirStarted();
    else if (pipeView)
      pipeView->OnMidAirFinished();
    FollowHostWear();
    UpdateLightColorBasedOnConnectionStatus(host.connection);
  }
  // Runs even when the state is unchanged, because the belt may have been picked up or let go here
  // in the meantime.
  if (!isStaticConveyor) FollowHostPlace();
}

void PipeAssembler::FollowHostWear() {
  if (_host->isBreak == _isBreak && _host->isWarning == _isWarningToBreak) return;
  // Counts as repaired when a broken belt becomes whole or merely warned, or a warned one loses
  // its warning. Going from whole to warned doesn't.
  const bool isRepaired = !_host->isBreak && (_isBreak || !_host->isWarning);
  // Set directly, so that SetBreak below shows both flags in one go.
  _isWarningToBreak = _host->isWarning;
  _currentChargeValue = _host->isBreak || _host->isWarning ? kWarnedCharge : _maxChargeValue;  // for a station to show
  SetBreak(_host->isBreak);
  if (isRepaired) AnnounceRepair();
}

/// The copy glides after the host's belt, and must not join the lines of the cells that it passes on the way. It lands
/// as soon as the host's does: one that is put down makes a single sound with the hero's hands.
void PipeAssembler::FollowHostPlace() {
  // A belt carried here stays off the floor even while the host still reports it as lying.
  const bool isResting = _host->isOnFloor && !IsCarried();
  if (isResting == _isOnFloor) return;
  if (!isResting) return LeaveFloor();
  // Placed before landing, as links and tile effects are taken from the cell on which it lies.
  SetPosition(_host->restingPlace);
  OnAirborneLanded();
}

// Surface and lights.

float PipeAssembler::currentScrollingSpeed() const {
  if (_host) return _host->scrollingSpeed;
  return _riders.IsEmpty() ? Setting().convBeltLowPowerSpeed : TransportSpeed();
}

void PipeAssembler::ScrollSurface() {
  if (scrollingTexture.IsEmpty()) return;
  if (!_scrollingMaterialInstance) {
    // The copy gives this belt its own scroll. Its surfaces share it, so they move together while
    // other belts keep their pace.
    _scrollingMaterialInstance = AssetStore::Copy(scrollingTexture.First()->SharedMaterial());
    for (const Ref<MeshRenderer>& surface : scrollingTexture) surface->SetSharedMaterial(_scrollingMaterialInstance);
  }
  const float offset = _scrollingMaterialInstance->GetTextureOffset("_MainTex").y +
                       Time::Delta() * currentScrollingSpeed() * _surfaceTilesPerCell;
  // Wrapped into one tile, so 0.98 plus 0.05 becomes 0.03 and the number doesn't grow until small
  // steps are lost.
  _scrollingMaterialInstance->SetTextureOffset("_MainTex", {0, Repeat(offset, 1)});
}

void PipeAssembler::UpdateLightColorBasedOnConnectionStatus(ConnectibleConnectionStatus status) {
  using enum ConnectibleConnectionStatus;
  // A client shows the host's status, whatever its own lines say.
  if (_host) status = _host->connection;
  // A broken belt fades back to the default colour even on a complete line. The conflict sign in
  // the view depends on the status alone.
  _baseColor = _isBreak || status == open ? colorDefault : status == connected ? colorPowered : colorConflicted;
  if (pipeView) pipeView->SetConflicted(status == conflicted);
  AnimateLights();
}

void PipeAssembler::AnimateLights() {
  if (lightRenderer.IsEmpty()) return;
  // Each second starts at the pulse colour and fades to the base colour. For a whole belt both are
  // the same, so its lights are steady.
  const Color pulse = _isBreak ? colorBroken : _isWarningToBreak ? colorWarning : _baseColor;
  SetLightColor(Lerp(pulse, _baseColor, _lightPhase).WithAlpha(1));
}

void PipeAssembler::SetLightColor(Color color) {
  // AnimateLights comes here each frame, so an unchanged colour is not written to the renderers
  // again.
  if (std::exchange(_shownColor, color) == color) return;
  for (const Ref<MeshRenderer>& light : lightRenderer) light->OwnValues().SetColor("_Color", color);
}

}  // namespace gearlock
