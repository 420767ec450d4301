#include "game/character/CharacterHands.h"

#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/physics/Rigidbody.h"
#include "engine/render/ParticleSystem.h"
#include "engine/scene/Activity.h"
#include "game/battle/effects/SpecialEffects.h"
#include "game/character/CharacterAnimation.h"
#include "game/character/CharacterController.h"
#include "game/character/CharacterInput.h"
#include "game/character/CharacterMovement.h"
#include "game/character/CharacterParameterData.h"
#include "game/character/CharacterView.h"
#include "game/character/aim/CharacterAim.h"
#include "game/core/events/GameEvent.h"
#include "game/data/registry/VariableGetter.h"
#include "game/gameplay/damage/DamageableComponent.h"
#include "game/gameplay/grab/AirborneComponent.h"
#include "game/gameplay/grab/ChannelableComponent.h"
#include "game/gameplay/grab/GrabableAbsorber.h"
#include "game/gameplay/grab/GrabableComponent.h"
#include "game/gameplay/grid/ItemGridPositionManager.h"
#include "game/replication/CharacterPosSynch.h"
#include "game/replication/HealthTankNetworkController.h"
#include "game/session/Role.h"
#include "game/session/spawn/ParentNetworkedObject.h"

namespace gearlock {

namespace {

constexpr int kLowestGrabPriority = -999;
constexpr int kSlamDamage = 10;
constexpr float kHostAnswerLimit = 3;  // seconds

}  // namespace

bool CharacterHands::IsHoldingItem() const { return _hero->itemGrabber() && _hero->itemGrabber()->HeldItem(); }

void CharacterHands::MatchState() {
  if (IsHoldingItem() && _hero->IsInState("Idle"))
    _hero->TransitionFSM("PickedUp");
  else if (!IsHoldingItem() && _hero->IsInState("IdleCarrying"))
    _hero->TransitionFSM("Idle");
}

Routine CharacterHands::AwaitHost(bool CharacterHands::*isWaiting) {
  for (float waited = 0; this->*isWaiting && waited < kHostAnswerLimit; waited += Time::Delta()) co_await NextFrame();
  this->*isWaiting = false;
}

// Picking up

Ref<GrabInteractible> CharacterHands::ItemUnderNetworkedSlot() const {
  if (!Role::IsConnected() || !_hero->controller_ || !_hero->controller_->ParentGrabNetworked()) return {};
  return _hero->controller_->ParentGrabNetworked()->FindBelow<GrabInteractible>();
}

List<Ref<Collider>> CharacterHands::GetColliderInFront() const {
  const Ref<SceneObject> front = _hero->rotatedTransform;
  return Physics::OverlapBox(_hero->Position() + front->Forward() * _hero->constants->snapDropDistance,
                             _hero->constants->frontColliderBounds, front->Rotation());
}

List<Ref<Collider>> CharacterHands::GetColliderNearby() const {
  return Physics::OverlapBox(_hero->Position(), _hero->constants->nearbyColliderBounds,
                             _hero->rotatedTransform->Rotation());
}

List<Ref<GrabInteractible>> CharacterHands::GetGrabableInFront() const {
  List<Ref<GrabInteractible>> found;
  for (const Ref<Collider>& collider : GetColliderInFront())
    if (const auto thing = collider->Find<GrabInteractible>(); thing && !thing->IsCurrentlyInteracted())
      found.Add(thing);
  return found;
}

Ref<GrabInteractible> CharacterHands::GetNearestGrabable() const {
  if (const Ref<GrabInteractible> carried = ItemUnderNetworkedSlot()) return carried;
  Ref<GrabInteractible> best;
  int priority = kLowestGrabPriority;
  float least = std::numeric_limits<float>::infinity();
  for (const Ref<GrabInteractible>& candidate : GetGrabableInFront()) {
    const float distance = (candidate->Position() - _hero->Position()).XZ().Length();
    if (candidate->Priority() < priority || (candidate->Priority() == priority && distance >= least)) continue;
    best = candidate;
    priority = candidate->Priority();
    least = distance;
  }
  return best;
}

Routine CharacterHands::Grab() {
  _hero->Movement().HaltBody();
  RaiseIfSet(VariableGetter::GetGrabObjectAttemptEvent());
  if (Role::IsHostOrOffline()) co_await Seconds(_hero->constants->grabbingAnticipationDuration);
  Ref<GrabInteractible> nearest = GetNearestGrabable();
  for (float t = Time::Delta(); !nearest && t < _hero->constants->grabbingActionDuration; t += Time::Delta()) {
    co_await NextFrame();
    nearest = GetNearestGrabable();
  }

  if (Role::IsConnected() || !_hero->itemGrabber()->TryToGrabItemOnChild()) {
    if (nearest)
      co_await HandleGrabInteraction(nearest);
    else
      co_await Seconds(_hero->constants->grabbingRecoveryDuration);
  }
  if (_hero->IsInState("PickingUp")) _hero->TransitionFSM(IsHoldingItem() ? "PickedUp" : "Idle");
}

Routine CharacterHands::HandleGrabInteraction(Ref<GrabInteractible> nearestGrabable) {
  if (nearestGrabable->interactionType == GrabInteractibleType::channeling) {
    currentChanneledComp = nearestGrabable.As<ChannelableComponent>();
    RaiseIfSet(VariableGetter::GetGrabObjectSuccessEvent());
    _hero->TransitionFSM("Channeling");
    co_return;
  }
  if (nearestGrabable->interactionType != GrabInteractibleType::grabable) co_return;

  grabableCompToGrab = {};
  isWaitingForGrabResult = Role::IsClient();
  if (isWaitingForGrabResult) {
    grabableCompToGrab = nearestGrabable.As<GrabableComponent>();
    _hero->characterPosSynch->SendPose();
    _hero->characterPosSynch->RPCGrabNearestItem(Role::LocalPlayer().id, grabableCompToGrab);
    co_await Seconds(_hero->constants->grabbingAnticipationDuration);
  } else {
    GrabNearestItem(nearestGrabable.As<GrabableComponent>());
  }
  _hero->SetAnimatorBool("isGrabGetItem", true);
  co_await Seconds(_hero->constants->itemLiftingDuration);
  co_await AwaitHost(&CharacterHands::isWaitingForGrabResult);
  _hero->SetAnimatorBool("isGrabGetItem", false);
}

void CharacterHands::GrabNearestItem(Ref<GrabableComponent> item) {
  // What was caught during the wind-up stays in the hands.
  if (item && item->IsActiveAndEnabled() && !item->IsCurrentlyInteracted() && !IsHoldingItem()) {
    _hero->itemGrabber()->GrabItem(item);
    RaiseIfSet(VariableGetter::GetGrabObjectSuccessEvent());
  }
  if (_hero->SendsAsHost())
    _hero->characterPosSynch->RPCGrabNearestItemAttemptResult(Role::LocalPlayer().id, IsHoldingItem());
}

void CharacterHands::OnGrabResultReceived(bool isGrabSuccess) {
  isWaitingForGrabResult = false;
  if (const auto carried = ItemUnderNetworkedSlot().As<GrabableComponent>())
    _hero->itemGrabber()->NoteGrabbingNearestItem(carried);
  else if (isGrabSuccess && grabableCompToGrab)
    _hero->itemGrabber()->NoteGrabbingNearestItem(grabableCompToGrab);
}

void CharacterHands::MatchHandsToHost() {
  const auto carried = ItemUnderNetworkedSlot().As<GrabableComponent>();
  if (carried != _hero->itemGrabber()->HeldItem()) _hero->itemGrabber()->NoteGrabbingNearestItem(carried);
}

void CharacterHands::RotateCarry(int turn) {
  if (Role::IsConnected()) _hero->Animation().SetAnimatorTrigger("carryRotate");
  if (!_hero->IsOwnedHere()) return;
  if (Role::IsClient())
    _hero->characterPosSynch->RPC_SendRotateRequest(turn);
  else
    _hero->itemGrabber()->RotateCarriedObject(turn);
}

// Putting down

Routine CharacterHands::Drop() {
  SpecialEffects::JumpPoof(_hero->Position(), 1);
  const Vector2 ahead = _hero->direction.Normalized();
  Vector3 place;
  if (!_hero->itemGrabber()->GetDropSnapPosition(ahead, place)) {
    _hero->TransitionFSM("Bounce");  // no floor there
    co_return;
  }
  const Vector3 stance = place - Vector3(ahead.x, 0, ahead.y) * _hero->constants->snapDropDistance;

  if (Role::IsClient()) {
    isWaitinDrop = true;
    _hero->characterPosSynch->RPCRequestDropItemAt(Role::LocalPlayer().id, place);
    co_await WaitingDropAnimation(stance);
    co_await AwaitHost(&CharacterHands::isWaitinDrop);
  } else {
    co_await WaitingDropAnimation(stance);
    DropItemAtPositionNetwork(place);
  }
  // A refusal has ended this routine by now: the hero bounces instead.
  co_await Seconds(_hero->constants->itemDroppingRecoveryDuration);
  _hero->TransitionFSM("Idle");
}

Routine CharacterHands::WaitingDropAnimation(Vector3 stance) {
  for (float left = _hero->constants->itemDroppingDuration; left > 0; left -= Time::Delta()) {
    if (_hero->isMoveOnItemGrabDrop)
      _hero->SetPosition(Lerp(_hero->Position(), stance, left > 1e-5f ? Time::Delta() / left * 0.8f + 0.2f : 1));
    co_await NextFrame();
  }
}

bool CharacterHands::TryDropAt(const Vector3& position) {
  if (!IsHoldingItem()) return true;
  const auto verdict = ItemGridPositionManager::GetPuttinItemOnPositionInfo(position, _hero->itemGrabber()->HeldItem());
  if (verdict == GridItemOverlapResult::reflected || verdict == GridItemOverlapResult::outOfBound) return false;
  _hero->itemGrabber()->DropAction(position);
  return true;
}

void CharacterHands::DropItemAtPositionNetwork(Vector3 dropPosition) {
  if (TryDropAt(dropPosition)) {
    if (_hero->SendsAsHost()) _hero->characterPosSynch->RPCDropSuccess(Role::LocalPlayer().id);
    return;
  }
  if (_hero->SendsAsHost())
    _hero->characterPosSynch->RPCDropFail(Role::LocalPlayer().id);
  else
    DropItemFailNetwork();
  TryDealSlamDamageAt(dropPosition);
}

void CharacterHands::DropItemFailNetwork() {
  _hero->TransitionFSM("Bounce");
  isWaitinDrop = false;
}

void CharacterHands::DropItemSuccessetwork() {
  isWaitinDrop = false;
  MatchHandsToHost();
}

Routine CharacterHands::FailDrop() {
  co_await Seconds(_hero->constants->dropItemFailDuration);
  _hero->TransitionFSM("Idle");
}

void CharacterHands::LoseHeldItem() {
  if (!IsHoldingItem()) return;
  _hero->itemGrabber()->DropToRandomPosition(true);
  _hero->Aim().ExitThrow();
  if (_hero->IsInState("Throwing")) _hero->TransitionFSM("Idle");
}

void CharacterHands::ThrowHeldItemTo(Vector3 position) {
  _hero->itemGrabber()->ThrowToPosition(position);
  // The clients' copies of the hands would hold the item for ever.
  if (_hero->SendsAsHost()) _hero->characterPosSynch->RPCDropSuccess(Role::LocalPlayer().id);
}

// Slamming

void CharacterHands::TryDealSlamDamageAt(Vector3 position) {
  List<Ref<DamageableComponent>> targets;
  for (const Ref<Collider>& collider : Physics::OverlapBox(position, Vector3::One()))
    if (const auto target = collider->Find<DamageableComponent>(); target && !targets.Contains(target))
      targets.Add(target);
  for (const Ref<DamageableComponent>& target : targets)
    if (target) target->TryGetDamaged(kSlamDamage, _hero);
}

void CharacterHands::SlamDunkTo(Vector3 targetPosition) {
  if (_hero->SendsToPeers()) _hero->characterPosSynch->RPCSlamDunkTo(_hero->Authority, targetPosition);
  currentSlamDunkTarget = targetPosition;
  _hero->Movement().ToggleAgentMovement(false);
  _hero->ExitWeaponAttacking();
  _hero->TransitionFSM("SlamDunk");
  _hero->SetDirection((targetPosition - _hero->Position()).XZ());
  AirborneComponent::ApplyTargetedToss(&_hero->GetObject(), targetPosition, false);
  _hero->Find<AirborneComponent>()->SetOnComplete({this, &CharacterHands::SlamDunk});
}

void CharacterHands::SlamDunk() {
  _hero->Find<AirborneComponent>()->RemoveOnComplete({this, &CharacterHands::SlamDunk});
  // A client may hear of it so late that the hero has the next item already: its copy's hands follow the host.
  const bool letsGo = Role::IsHostOrOffline() || _hero->IsOwnedHere();
  if (letsGo && !TryFeedAbsorberAt(currentSlamDunkTarget)) {
    if (ItemGridPositionManager::IsPosColliding(currentSlamDunkTarget))
      _hero->itemGrabber()->DropToRandomPosition(true);
    else
      _hero->itemGrabber()->DropAction(currentSlamDunkTarget);
  }
  _hero->TransitionFSM("Recovery");
  TryDealSlamDamageAt(currentSlamDunkTarget);
  _hero->StartRoutine(SlamDunkRecovery());
}

bool CharacterHands::TryFeedAbsorberAt(const Vector3& position) {
  if (!IsHoldingItem()) return false;
  for (const Ref<Collider>& collider : Physics::OverlapBox(position, Vector3::One() / 2)) {
    const Ref<GrabableAbsorber> absorber = collider->Find<GrabableAbsorber>();
    if (!absorber) continue;
    if (!absorber->isAccepting(_hero->itemGrabber()->HeldItem()->GetGrabableType())) return false;
    absorber->AbsorbGrabable(_hero->itemGrabber()->HeldItem());
    _hero->itemGrabber()->ReleaseItem();
    return true;
  }
  return false;
}

Routine CharacterHands::SlamDunkRecovery() {
  if (!_hero->IsOwnedHere()) co_return;  // the other copies would draw another cell; they follow the owner's hop
  co_await EndOfFrame();
  Vector3 place;
  if (!ItemGridPositionManager::GetRandomEmptyTileWithEpicenter(
          place, _hero->Position(), 0,
          {.allowOnConveyor = true, .allowOnGrabable = true, .allowLock = true, .allowOnInvalidLanding = false}))
    place = _hero->Position();
  AirborneComponent::ApplyTargetedToss(&_hero->GetObject(), place, false);
  _hero->Find<AirborneComponent>()->SetOnComplete({this, &CharacterHands::SlamDunkRecoveryLanded});
  _hero->Warp(place);
}

void CharacterHands::SlamDunkRecoveryLanded() {
  _hero->Find<AirborneComponent>()->RemoveOnComplete({this, &CharacterHands::SlamDunkRecoveryLanded});
  _hero->TransitionFSM("Idle");
}

// Repairing

Routine CharacterHands::Channeling() {
  co_await Repair();
  if (_isRepairDone) {
    _hero->SetAnimatorBool("channelingComplete", true);
    _hero->SetAnimatorBool("forceDirFrontSide", true);
    co_await Seconds(_hero->constants->channelingCompleteDuration);
  }
  _hero->TransitionFSM("Idle");
}

/// While the button is held.
Routine CharacterHands::Repair() {
  _isRepairDone = false;
  const Ref<ChannelableComponent> thing = std::exchange(currentChanneledComp, {});
  if (!thing) co_return;
  Activity repair(*_hero);
  thing->Channel(_hero);
  repair.AtEnd({thing.Get(), &ChannelableComponent::BreakChanneling});
  if (const Ref<ParticleSystem> sparks = _hero->_fixingPS) {
    sparks->SetPosition(thing->Position());
    repair.Switch(sparks, &ParticleSystem::SetActive, true);
  }
  while (_hero->Input().GrabInputHeld() && !_isRepairDone && thing) {
    if (!Role::IsConnected()) {
      thing->onChanelling({this, [this] { _isRepairDone = true; }});
    } else {
      _isRepairDone = thing->ChannelProgress() >= 1;
      if (!_isRepairDone) thing->GetChannelProgress();  // the host hears of it, and ends the repair for all
    }
    co_await NextFrame();
  }
  // Maybe by another's hands.
  if (!thing && Role::IsConnected() && !HealthTankNetworkController::IsClearingUp()) _isRepairDone = true;
}

// Being lifted by a helping hand

Routine CharacterHands::CarriedCorout() {
  _hero->Action().Switch(_hero, &CharacterView::ToggleAgentMovement, false);
  _hero->ExitWeaponAttacking();
  const float bounce = _hero->constants->helpingHandEnteringBounceVSpeed,
              duration = _hero->constants->helpingHandAnticipationDuration;
  const Ref<Rigidbody> body = _hero->Find<Rigidbody>();
  _hero->Movement().SetAgentSpeed({});
  body->SetVelocity({0, bounce, 0});
  for (float t = 0; t < duration; t += Time::Delta()) {
    const Vector3 velocity = body->Velocity();
    body->SetVelocity({velocity.x, bounce * (1 - 1.4f * t / duration), velocity.z});
    co_await NextFrame();
  }
}

}  // namespace gearlock
