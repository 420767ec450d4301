// How a hero picks up, puts down, slams and repairs.
#include "engine/animation/Animator.h"
#include "engine/navigation/NavMeshAgent.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/physics/Rigidbody.h"
#include "engine/render/ParticleSystem.h"
#include "game/character/CharacterController.h"
#include "game/character/CharacterParameterData.h"
#include "game/character/CharacterView.h"
#include "game/core/events/GameEvent.h"
#include "game/data/registry/VariableGetter.h"
#include "game/gameplay/damage/DamageableComponent.h"
#include "game/gameplay/grab/AirborneComponent.h"
#include "game/gameplay/grab/ChannelableComponent.h"
#include "game/gameplay/grab/GrabableAbsorber.h"
#include "game/gameplay/grab/GrabableComponent.h"
#include "game/gameplay/grid/GridVisualTester.h"
#include "game/gameplay/grid/ItemGridPositionManager.h"
#include "game/presentation/effects/SpecialEffects.h"
#include "game/replication/CharacterPosSynch.h"
#include "game/replication/ParentNetworkedObject.h"
#include "game/session/Role.h"

namespace gearlock {

namespace {

// The starting mark of the search in GetNearestGrabable. A thing with a priority below it is never
// picked.
constexpr int kLowestGrabPriority = -999;
constexpr int kSlamDamage = 10;
constexpr float kHostAnswerLimit = 3;  // seconds

}  // namespace

bool CharacterView::IsHoldingItem() const { return _itemGrabber && _itemGrabber->HeldItem(); }

// Hands also fill and empty behind the machine's back: by a hit that doesn't stagger, or by a late answer of the host.
void CharacterView::MatchStateToHands() {
  // Only the two resting states are corrected. While the hero is picking up or dropping, hands and
  // state may differ, and those routines settle it themselves.
  if (IsHoldingItem() && IsInState("Idle"))
    TransitionFSM("PickedUp");
  else if (!IsHoldingItem() && IsInState("IdleCarrying"))
    TransitionFSM("Idle");
}

// The flag is passed as a pointer to member, so grabbing and dropping share this wait. The
// answer's handler clears the flag. If no answer comes, the wait gives up after kHostAnswerLimit,
// so the hero can't be stuck in it.
Routine CharacterView::AwaitHost(bool CharacterView::*isWaiting) {
  for (float waited = 0; this->*isWaiting && waited < kHostAnswerLimit; waited += Time::Delta()) co_await NextFrame();
  this->*isWaiting = false;
}

// Picking up

List<Ref<GrabInteractible>> CharacterView::GetGrabableInFront() const {
  // A thing with several colliders can be listed more than once. GetNearestGrabable isn't troubled
  // by that, since an equal distance doesn't replace the best.
  List<Ref<GrabInteractible>> found;
  for (const Ref<Collider>& collider : GetColliderInFront())
    if (const auto thing = collider->Find<GrabInteractible>(); thing && !thing->IsCurrentlyInteracted())
      found.Add(thing);
  return found;
}

// What hangs below the networked slot is the session's view of the hands and may differ from
// HeldItem for a while. Empty when offline, or when the hero has no controller or slot.
Ref<GrabInteractible> CharacterView::ItemUnderNetworkedSlot() const {
  if (!Role::IsConnected() || !controller_ || !controller_->ParentGrabNetworked()) return {};
  return controller_->ParentGrabNetworked()->FindBelow<GrabInteractible>();
}

Ref<GrabInteractible> CharacterView::GetNearestGrabable() const {
  // In a session, something already in the slot wins over everything in front, whatever its
  // priority.
  if (const Ref<GrabInteractible> carried = ItemUnderNetworkedSlot()) return carried;
  Ref<GrabInteractible> best;
  int priority = kLowestGrabPriority;
  float least = std::numeric_limits<float>::infinity();
  for (const Ref<GrabInteractible>& candidate : GetGrabableInFront()) {
    const float distance = (candidate->Position() - Position()).XZ().Length();
    // Priority goes first and distance only breaks ties. Of priority 0 at 1 m, 5 at 2 m and 5 at
    // 1.5 m, the last is taken. Height doesn't count in the distance.
    if (candidate->Priority() < priority || (candidate->Priority() == priority && distance >= least)) continue;
    best = candidate;
    priority = candidate->Priority();
    least = distance;
  }
  return best;
}

Routine CharacterView::Grab() {
  HaltBody();
  RaiseIfSet(VariableGetter::GetGrabObjectAttemptEvent());
  // A client doesn't wait here. It does so in HandleGrabInteraction after sending its request, so
  // that the host's answer travels during the wind-up.
  if (Role::IsHostOrOffline()) co_await Seconds(constants->grabbingAnticipationDuration);

  Ref<GrabInteractible> nearest = GetNearestGrabable();
  // The hands stay open for grabbingActionDuration, so a thing that comes into reach a little late
  // is still caught. Time starts at one frame because the first look has been taken already.
  for (float t = Time::Delta(); !nearest && t < constants->grabbingActionDuration; t += Time::Delta()) {
    co_await NextFrame();
    nearest = GetNearestGrabable();
  }

  // Offline, an item found by TryToGrabItemOnChild ends the matter and nearest is left alone. In a
  // session that call is skipped altogether.
  if (Role::IsConnected() || !_itemGrabber->TryToGrabItemOnChild()) {
    if (nearest)
      co_await HandleGrabInteraction(nearest);
    else
      co_await Seconds(constants->grabbingRecoveryDuration);
  }
  // A hit or the start of channeling may have changed the state during the waits. The event would
  // then pull the hero out of something else.
  if (IsInState("PickingUp")) TransitionFSM(IsHoldingItem() ? "PickedUp" : "Idle");
}

Routine CharacterView::HandleGrabInteraction(Ref<GrabInteractible> nearestGrabable) {
  // The Channeling event takes the hero out of PickingUp, so the closing transition in Grab no
  // longer applies.
  if (nearestGrabable->interactionType == GrabInteractibleType::channeling) {
    currentChanneledComp = nearestGrabable.As<ChannelableComponent>();
    RaiseIfSet(VariableGetter::GetGrabObjectSuccessEvent());
    TransitionFSM("Channeling");
    co_return;
  }
  if (nearestGrabable->interactionType != GrabInteractibleType::grabable) co_return;

  // Forgets the item of an earlier attempt, so that an answer to this one can't put it into the
  // hands.
  grabableCompToGrab = {};
  isWaitingForGrabResult = Role::IsClient();
  if (isWaitingForGrabResult) {
    grabableCompToGrab = nearestGrabable.As<GrabableComponent>();
    // The request names the player but no item, so the host needs the present pose first to search
    // from the right spot.
    characterPosSynch->SendPose();
    characterPosSynch->RPCGrabNearestItem(Role::LocalPlayer().id);
    co_await Seconds(constants->grabbingAnticipationDuration);
  } else {
    GrabNearestItem();
  }
  SetAnimatorBool("isGrabGetItem", true);
  // The lifting is shown before the answer is known. Only what is left of the answer's delay is
  // waited for after it, and on the host that is nothing.
  co_await Seconds(constants->itemLiftingDuration);
  co_await AwaitHost(&Self::isWaitingForGrabResult);
  SetAnimatorBool("isGrabGetItem", false);
}

void CharacterView::GrabNearestItem() {
  const Ref<GrabInteractible> nearest = GetNearestGrabable();
  const Ref<GrabableComponent> item = nearest ? nearest->Find<GrabableComponent>() : Ref<GrabableComponent>();
  // What was caught during the wind-up stays in the hands.
  if (item && !IsHoldingItem()) {
    _itemGrabber->GrabItem(item);
    RaiseIfSet(VariableGetter::GetGrabObjectSuccessEvent());
  }
  // Reports whether the hands are full, not whether this attempt filled them. An item caught
  // during the wind-up thus counts as a success.
  if (SendsAsHost()) characterPosSynch->RPCGrabNearestItemAttemptResult(Role::LocalPlayer().id, IsHoldingItem());
}

void CharacterView::OnGrabResultReceived(bool isGrabSuccess) {
  // Ends the wait in AwaitHost. After that the slot is believed before the answer: the item
  // remembered from the request is used only if the slot shows nothing and the host has agreed.
  isWaitingForGrabResult = false;
  if (const auto carried = ItemUnderNetworkedSlot().As<GrabableComponent>())
    _itemGrabber->NoteGrabbingNearestItem(carried);
  else if (isGrabSuccess && grabableCompToGrab)
    _itemGrabber->NoteGrabbingNearestItem(grabableCompToGrab);
}

void CharacterView::MatchHandsToHost() {
  const auto carried = ItemUnderNetworkedSlot().As<GrabableComponent>();
  // Also true when both are empty. Otherwise the old item is let go before the new one is noted,
  // so that two are never held at once.
  if (carried == _itemGrabber->HeldItem()) return;
  if (IsHoldingItem()) _itemGrabber->HeldItem()->Drop();
  _itemGrabber->NoteGrabbingNearestItem(carried);
}

void CharacterView::RotateCarry(int turn) {
  // In a session each copy that gets this call shows the turn, but only the owner's acts on it. A
  // client asks the host, and the host or an offline game turns the item directly.
  if (Role::IsConnected()) SetAnimatorTrigger("carryRotate");
  if (!IsOwnedHere()) return;
  if (Role::IsClient())
    characterPosSynch->RPC_SendRotateRequest(turn);
  else
    _itemGrabber->RotateCarriedObject(turn);
}

// Putting down

Routine CharacterView::Drop() {
  SpecialEffects::JumpPoof(Position(), 1);
  Vector3 place;
  if (!_itemGrabber->GetPutDownPosition(direction.Normalized(), place)) {
    TransitionFSM("Bounce");  // no floor there
    co_return;
  }
  // The stance lies snapDropDistance short of the place, against the facing. For a place at x = 5,
  // facing (1, 0) and a distance of 1, the hero ends at x = 4.
  const Vector3 stance = place - Vector3(direction.x, 0, direction.y) * constants->snapDropDistance;

  if (Role::IsClient()) {
    // Raised before the request goes out, so that it can't overwrite an answer that has already
    // come.
    isWaitinDrop = true;
    characterPosSynch->RPCRequestDropItemAt(Role::LocalPlayer().id, place);
    co_await WaitingDropAnimation(stance);
    co_await AwaitHost(&Self::isWaitinDrop);
  } else {
    co_await WaitingDropAnimation(stance);
    DropItemAtPositionNetwork(place);
  }
  // A refusal has ended this routine by now: the hero bounces instead.
  co_await Seconds(constants->itemDroppingRecoveryDuration);
  TransitionFSM("Idle");
}

Routine CharacterView::WaitingDropAnimation(Vector3 stance) {
  for (float left = constants->itemDroppingDuration; left > 0; left -= Time::Delta()) {
    // The share of the way grows as time runs out: with frames of 0.02 s it is 0.36 when 0.1 s is
    // left and 1 when 0.02 s is left. The hero thus arrives as the animation ends. The test for a
    // tiny remainder avoids dividing by almost 0.
    if (isMoveOnItemGrabDrop)
      SetPosition(Lerp(Position(), stance, left > 1e-5f ? Time::Delta() / left * 0.8f + 0.2f : 1));
    co_await NextFrame();
  }
}

// Empty hands count as a success, as there is nothing to refuse. Only the verdicts reflected and
// outOfBound refuse; with any other the item goes down.
bool CharacterView::TryDropAt(const Vector3& position) {
  if (!IsHoldingItem()) return true;
  const auto verdict = ItemGridPositionManager::GetPuttinItemOnPositionInfo(position, _itemGrabber->HeldItem());
  if (verdict == GridItemOverlapResult::reflected || verdict == GridItemOverlapResult::outOfBound) return false;
  _itemGrabber->DropAction(position);
  return true;
}

void CharacterView::DropItemAtPositionNetwork(Vector3 dropPosition) {
  // A drop that works ends here. Only a refused one goes on to strike what stands at the place.
  if (TryDropAt(dropPosition)) {
    if (SendsAsHost()) characterPosSynch->RPCDropSuccess(Role::LocalPlayer().id);
    return;
  }
  // In a session the refusal goes out as a message; without peers the bounce is started directly.
  if (SendsAsHost())
    characterPosSynch->RPCDropFail(Role::LocalPlayer().id);
  else
    DropItemFailNetwork();
  TryDealSlamDamageAt(dropPosition);
}

void CharacterView::DropItemFailNetwork() {
  // Bounce comes before the flag is cleared, so that the wait in Drop doesn't go on as if the item
  // had been put down.
  TransitionFSM("Bounce");
  isWaitinDrop = false;
}

void CharacterView::DropItemSuccessetwork() {
  isWaitinDrop = false;
  if (IsHoldingItem()) _itemGrabber->HeldItem()->Drop();
  _itemGrabber->SetHeldItem({});  // also when a machine has swallowed it already
}

Routine CharacterView::FailDrop() {
  co_await Seconds(constants->dropItemFailDuration);
  TransitionFSM("Idle");
}

void CharacterView::ThrowHeldItemTo(Vector3 position) {
  _itemGrabber->ThrowToPosition(position);
  // The clients' copies of the hands would hold the item for ever.
  if (SendsAsHost()) characterPosSynch->RPCDropSuccess(Role::LocalPlayer().id);
}

// Runs on each wound and each lost item, whether or not the hero was aiming, so those who listen
// must bear a cancel without a throw.
void CharacterView::ExitThrow() {
  RaiseIfSet(VariableGetter::GetPlayerThrowCancelTrigger());
  if (const Ref<GridVisualTester> cursor = _itemGrabber->gridVisualTester) cursor->EnableThrowIndicator(false, false);
}

// Slamming

void CharacterView::TryDealSlamDamageAt(Vector3 position) {
  // Targets are gathered first, each one once, so a thing with several colliders takes a single
  // blow. They are tested again before being struck, because an earlier blow may have removed one.
  List<Ref<DamageableComponent>> targets;
  for (const Ref<Collider>& collider : Physics::OverlapBox(position, Vector3::One()))
    if (const auto target = collider->Find<DamageableComponent>(); target && !targets.Contains(target))
      targets.Add(target);
  for (const Ref<DamageableComponent>& target : targets)
    if (target) target->TryGetDamaged(kSlamDamage, this);
}

void CharacterView::SlamDunkTo(Vector3 targetPosition) {
  if (SendsToPeers()) characterPosSynch->RPCSlamDunkTo(Authority, targetPosition);
  currentSlamDunkTarget = targetPosition;
  // The agent has to let go first, or it would hold the hero on the mesh during the toss.
  ToggleAgentMovement(false);
  ExitWeaponAttacking();
  TransitionFSM("SlamDunk");
  SetDirection((targetPosition - Position()).XZ());
  AirborneComponent::ApplyTargetedToss(&GetObject(), targetPosition, false);
  // Asked for only after the toss, which is relied on to have put an AirborneComponent on the
  // hero: the result is used without a test.
  Find<AirborneComponent>()->SetOnComplete({this, &Self::SlamDunk});
}

void CharacterView::SlamDunk() {
  // Taken off first, because SlamDunkRecovery tosses the hero again and that landing has a handler
  // of its own.
  Find<AirborneComponent>()->RemoveOnComplete({this, &Self::SlamDunk});
  // An absorber at the target has first claim. Failing that, an occupied cell sends the item to a
  // random place, and a free one receives it.
  if (!TryFeedAbsorberAt(currentSlamDunkTarget)) {
    if (ItemGridPositionManager::IsPosColliding(currentSlamDunkTarget))
      _itemGrabber->DropToRandomPosition(true);
    else
      _itemGrabber->DropAction(currentSlamDunkTarget);
  }
  TransitionFSM("Recovery");
  TryDealSlamDamageAt(currentSlamDunkTarget);
  StartRoutine(SlamDunkRecovery());
}

bool CharacterView::TryFeedAbsorberAt(const Vector3& position) {
  if (!IsHoldingItem()) return false;
  for (const Ref<Collider>& collider : Physics::OverlapBox(position, Vector3::One() / 2)) {
    const Ref<GrabableAbsorber> absorber = collider->Find<GrabableAbsorber>();
    if (!absorber) continue;
    // The first absorber found decides. If it doesn't accept this type, no other is asked and the
    // item is dropped instead.
    if (!absorber->isAccepting(_itemGrabber->HeldItem()->GetGrabableType())) return false;
    absorber->AbsorbGrabable(_itemGrabber->HeldItem());
    // The hands are emptied last, because the absorber is given what HeldItem still names.
    _itemGrabber->ReleaseItem();
    return true;
  }
  return false;
}

Routine CharacterView::SlamDunkRecovery() {
  if (!IsOwnedHere()) co_return;  // the other copies would draw another cell; they follow the owner's hop
  co_await EndOfFrame();
  Vector3 place;
  // If no free cell is found, the hero hops on the spot.
  if (!ItemGridPositionManager::GetRandomEmptyTileWithEpicenter(place, Position(), 0, {}, true, true, true, false))
    place = Position();
  AirborneComponent::ApplyTargetedToss(&GetObject(), place, false);
  Find<AirborneComponent>()->SetOnComplete({this, &Self::SlamDunkRecoveryLanded});
  // Besides settling the hero on the mesh, this tells the peers which cell was drawn.
  Warp(place);
}

void CharacterView::SlamDunkRecoveryLanded() {
  Find<AirborneComponent>()->RemoveOnComplete({this, &Self::SlamDunkRecoveryLanded});
  TransitionFSM("Idle");
}

// Repairing

Routine CharacterView::Channeling() {
  if (currentChanneledComp) {
    currentChanneledComp->Channel(this);
    if (_fixingPS) {
      _fixingPS->SetPosition(currentChanneledComp->Position());
      _fixingPS->SetActive(true);
    }
  }
  // In a session the routine ends here, and the hold is followed from outside. Offline, the loop
  // below does the whole repair.
  if (Role::IsConnected()) {
    SetChanelling = _grabInputHeld;  // CheckChannelingRelease takes over
    co_return;
  }
  _isRepairDone = false;
  while (_grabInputHeld && !_isRepairDone && currentChanneledComp) {
    // The callback is handed over in each frame and only raises a flag. The loop sees it on its
    // next pass, so the repair is never ended from inside the component's own call.
    currentChanneledComp->onChanelling({this, [this] { _isRepairDone = true; }});
    co_await NextFrame();
  }
  co_await ChanellingFinished(_isRepairDone);
}

void CharacterView::CheckChannelingRelease() {
  // The state remains Channeling while the closing animation plays, so the running routine has to
  // be checked too, or a new ending would start in each frame.
  if (!IsInState("Channeling") || _channelingEnd.IsRunning()) return;
  if (SetChanelling && _grabInputHeld && currentChanneledComp && currentChanneledComp->ChannelProgress() < 1)
    return currentChanneledComp->GetChannelProgress();
  _channelingEnd = StartRoutine(ChanellingFinished(true));
}

Routine CharacterView::ChanellingFinished(bool isFinished) {
  // Lets go of the repaired thing before the closing animation, so it isn't kept busy during that
  // wait.
  FinishChanneling();
  if (isFinished) {
    SetAnimatorBool("channelingComplete", true);
    SetAnimatorBool("forceDirFrontSide", true);
    co_await Seconds(constants->channelingCompleteDuration);
  }
  // The hero may have been hit during the wait and be in another state by now.
  if (IsInState("Channeling")) TransitionFSM("Idle");
}

void CharacterView::FinishChanneling() {
  SetChanelling = false;
  if (_fixingPS) _fixingPS->SetActive(false);
  // The member is emptied before BreakChanneling is called. Should that lead back here, there is
  // nothing left to break a second time.
  if (const auto channeled = std::exchange(currentChanneledComp, {})) channeled->BreakChanneling();
}

// Being lifted by a helping hand

Routine CharacterView::CarriedCorout() {
  ToggleAgentMovement(false);
  ExitWeaponAttacking();
  const float bounce = constants->helpingHandEnteringBounceVSpeed,
              duration = constants->helpingHandAnticipationDuration;
  _agent->SetVelocity({});
  _rb->SetVelocity({0, bounce, 0});
  for (float t = 0; t < duration; t += Time::Delta()) {
    const Vector3 velocity = _rb->Velocity();
    // The lift fades evenly and turns into a slight fall: a bounce of 5 is 0 after about 71% of
    // the duration and -2 at the end. Sideways speed is left as it is.
    _rb->SetVelocity({velocity.x, bounce * (1 - 1.4f * t / duration), velocity.z});
    co_await NextFrame();
  }
}

}  // namespace gearlock
