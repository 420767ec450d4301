#include "game/character/CharacterHands.h"

#include <tuple>

#include "engine/navigation/NavMesh.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/physics/Rigidbody.h"
#include "engine/render/ParticleSystem.h"
#include "engine/scene/Activity.h"
#include "game/battle/effects/SpecialEffects.h"
#include "game/battle/hud/BeltGap.h"
#include "game/character/CharacterController.h"
#include "game/character/CharacterParameterData.h"
#include "game/character/CharacterView.h"
#include "game/character/CornerSlip.h"
#include "game/core/events/RaiseFrom.h"
#include "game/data/registry/VariableGetter.h"
#include "game/gameplay/damage/DamageableComponent.h"
#include "game/gameplay/grab/AirborneComponent.h"
#include "game/gameplay/grab/ChannelableComponent.h"
#include "game/gameplay/grab/GrabableAbsorber.h"
#include "game/gameplay/grab/GrabableComponent.h"
#include "game/gameplay/grid/GridVisualTester.h"
#include "game/gameplay/grid/ItemGridPositionManager.h"
#include "game/replication/CharacterPosSynch.h"
#include "game/replication/HealthTankNetworkController.h"
#include "game/session/Role.h"
#include "game/session/spawn/ParentNetworkedObject.h"
#include "game/tank/belts/ConnectibleObject.h"
#include "game/tank/belts/PipeAssembler.h"
#include "game/tank/scrap/ScrapAbsorber.h"
#include "game/tank/tiles/Trampoline.h"

namespace gearlock {

namespace {

constexpr int kLowestGrabPriority = -999;
constexpr int kSlamDamage = 10;
constexpr float kHostAnswerLimit = 3;  // seconds
constexpr float kUnderfoot = 0.8f;     // from the middle of the body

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

constexpr float kLongestArm = 6;  // after what was knocked out from under them

bool CharacterHands::CanTake(const Ref<GrabInteractible>& thing) {
  return thing && thing->IsActiveAndEnabled() && !thing->IsCurrentlyInteracted();
}

bool CharacterHands::CanStillTake(const Ref<GrabInteractible>& thing) const {
  constexpr float kReachAndAStep = 4;
  return CanTake(thing) && Distance(thing->Position(), _hero->Position()) < kReachAndAStep;
}

List<Ref<GrabInteractible>> CharacterHands::Takeable(const List<Ref<Collider>>& colliders) {
  List<Ref<GrabInteractible>> found;
  for (const Ref<Collider>& collider : colliders)
    if (const auto thing = collider->Find<GrabInteractible>(); CanTake(thing)) found.Add(thing);
  return found;
}

List<Ref<GrabInteractible>> CharacterHands::GetGrabableInFront() const { return Takeable(_hero->GetColliderInFront()); }

List<Ref<GrabInteractible>> CharacterHands::Reachable() const {
  List<Ref<GrabInteractible>> things = GetGrabableInFront();
  things.AddRange(Takeable(_hero->GetColliderNearby()));
  // Whoever has let go of a repair can go on with it from there, however they have turned.
  constexpr float kSamePlace = 1;
  if (CanTake(_work) && Distance(_hero->Position(), _workplace) < kSamePlace &&
      Distance(_hero->Position(), _work->Position()) < kLongestArm)
    things.Add(_work);
  return things;
}

Ref<GrabInteractible> CharacterHands::ItemUnderNetworkedSlot() const {
  if (!Role::IsConnected() || !_hero->controller_ || !_hero->controller_->ParentGrabNetworked()) return {};
  return _hero->controller_->ParentGrabNetworked()->FindBelow<GrabInteractible>();
}

bool CharacterHands::IsInRunningLine(const GrabInteractible& thing) {
  using enum ConnectibleConnectionStatus;
  if (thing.Find<Trampoline>()) return BeltGap::IsFor(true, thing.Position());
  const Ref<ConnectibleObject> piece = thing.Find<ConnectibleObject>();
  if (!piece || piece->ConnectionStatus() == conflicted) return false;
  // Between two trampolines a belt has neither end of the line in reach.
  if (piece->ConnectionStatus() == open && !BeltGap::IsFor(false, thing.Position())) return false;
  const Ref<PipeAssembler> belt = thing.Find<PipeAssembler>();
  return !belt || !(belt->IsWarning() || belt->IsBreak());
}

/// Guests know a flight only by its height.
static bool Flies(const GrabInteractible& thing, const CharacterView& hero) {
  constexpr float kFlightHeight = 0.5f;
  return thing.Position().y - hero.Position().y > kFlightHeight;
}

/// Hardly anybody means a piece that drops in front of them while they run to another.
static bool ComesAsASurprise(const Ref<GrabInteractible>& thing, double setOffAt) {
  constexpr float kReaction = 0.15f, kSurprise = 0.4f;  // seconds
  const Ref<GrabableComponent> piece = thing.As<GrabableComponent>();
  return piece && piece->LandedAt() > std::max(setOffAt - kReaction, Time::NowExact() - kSurprise);
}

/// Scrap that lies on a hole hides it, so it comes first.
static bool IsCovered(const GrabInteractible& thing, const List<Ref<GrabInteractible>>& others,
                      const CharacterView& hero) {
  using Grid = ItemGridPositionManager;
  return thing.interactionType == GrabInteractibleType::channeling &&
         others.Any([&](const Ref<GrabInteractible>& other) {
           return other->interactionType == GrabInteractibleType::grabable && other->Priority() >= thing.Priority() &&
                  !Flies(*other, hero) &&
                  Grid::GetIntGridPositionAt(other->Position()) == Grid::GetIntGridPositionAt(thing.Position());
         });
}

/// Where the hero looks, or which way they go along the wall that they run into.
static Vector2 Heading(const Vector2& look, const Vector2& step) {
  constexpr float kBlocked = 0.05f, kSlanted = 0.3f;  // a stick is never quite straight
  const bool isSlanted = std::min(std::abs(look.x), std::abs(look.y)) > kSlanted * look.Length();
  if (isSlanted && std::abs(step.x) < kBlocked * std::abs(step.y)) return {0, Sign(look.y)};
  if (isSlanted && std::abs(step.y) < kBlocked * std::abs(step.x)) return {Sign(look.x), 0};
  return look.Normalized();
}

constexpr float kElbow = 2.5f;  // what is further aside lies a whole cell away

/// How much somebody who faces that way would have to mean something else: ahead and aside are its distances. Whoever
/// stands looks at the next cell rather than at their own feet, and whoever runs may press when they are there. A hole
/// or a fire in reach counts as lying there, too.
static float Strangeness(const GrabInteractible& thing, float ahead, float aside, bool stands) {
  constexpr float kNextCell = 3.6f, kBeyond = 1.5f, kAside = 1.5f, kArm = 5;
  if (thing.interactionType == GrabInteractibleType::channeling && ahead < kArm) ahead = std::min(ahead, kNextCell);
  const float way = std::hypot(ahead - (stands ? 2 : 1.5f), aside * kAside);
  return ahead > kNextCell || aside > kElbow ? way + kBeyond : way;
}

constexpr float kStretchedArm = 3.6f;

static bool IsWayFree(const Vector3& from, const Vector3& thing) {
  const Vector3 way(thing.x - from.x, 0, thing.z - from.z);
  const float steps = way.Length() - kStretchedArm;
  return steps <= 0 || !NavMesh::RayCast(from, from + way.Normalized() * steps);
}

/// Pieces half a step further, also slantwise ahead and at the side, which would be missed by a hair. So would holes
/// and fires straight ahead, unless something is in the way.
List<Ref<GrabInteractible>> CharacterHands::NearlyReachable() const {
  constexpr float kAtTheSide = 3.8f, kStraightAhead = 5.4f, kBehind = -0.6f;  // to the middle of the piece
  constexpr float kStraight = 0.94f;                                          // a cosine
  List<Ref<GrabInteractible>> things =
      Takeable(Physics::OverlapBox(_hero->Position(), Vector3::One() * kStraightAhead));
  const Vector2 facing = _hero->direction.Normalized();
  things.RemoveWhere([&](const Ref<GrabInteractible>& thing) {
    const Vector2 way = (thing->Position() - _hero->Position()).XZ();
    const float ahead = Dot(way, facing), cosine = std::max(ahead, 0.0f) / std::max(way.Length(), 0.1f);
    if (thing->interactionType == GrabInteractibleType::channeling)
      return cosine < kStraight || way.Length() > kStraightAhead || !IsWayFree(_hero->Position(), thing->Position());
    return thing->interactionType != GrabInteractibleType::grabable || ahead < kBehind ||
           way.Length() > kAtTheSide + (kStraightAhead - kAtTheSide) * std::sqrt(cosine) || IsInRunningLine(*thing) ||
           Flies(*thing, *_hero);
  });
  return things;
}

/// Whoever has let go of the stick only comes to a stop, and may end up facing a little aside.
bool CharacterHands::MeansSeenItemStill() const {
  const Ref<CharacterController> controller = _hero->controller_;
  if (_hero->IsPlayerInputMovement() || !controller->Coasts()) return false;
  const Ref<GrabInteractible> seen = controller->SeenItem();
  if (!CanStillTake(seen) || IsInRunningLine(*seen) || Flies(*seen, *_hero) || ScrapAbsorber::IsUseless(*seen))
    return false;
  const Vector2 way = (seen->Position() - _hero->Position()).XZ();
  return way.Length() > kUnderfoot && Dot(way, _hero->direction) > 0;
}

Ref<GrabInteractible> CharacterHands::GetNearestGrabable() const {
  if (const Ref<GrabInteractible> carried = ItemUnderNetworkedSlot()) return carried;
  if (MeansSeenItemStill()) return _hero->controller_->SeenItem();
  List<Ref<GrabInteractible>> things = Reachable();
  if (_hero->IsPlayerInputMovement()) return MostMeantOf(things);  // whoever runs on gets there by themselves
  // Whoever only comes to a stop means what is in reach, if anything is.
  const bool stands = _hero->controller_->StandsStill();
  if (const Ref<GrabInteractible> best = stands ? nullptr : MostMeantOf(things)) return best;
  things.AddRange(NearlyReachable());
  return MostMeantOf(things);
}

/// What only touches the hero's side or back is taken for want of something in front, what still falls for want of
/// something that lies, and a piece of a running line for want of anything else, when the hero stands before it. What
/// lies a whole cell aside is taken by those who stand, not by those who run past it. Of two that lie about as near,
/// the one that can become a shot now is meant. The choice is steady: what comes near while the hero stands doesn't
/// change it, and in walking only what is clearly nearer does.
Ref<GrabInteractible> CharacterHands::MostMeantOf(const List<Ref<GrabInteractible>>& candidates) const {
  constexpr float kEighthOfATurn = 0.707f;  // its cosine, to either side
  constexpr float kBeltReach = 2.7f;        // to the middle of a belt, also from a corner
  constexpr float kClearlyNearer = 0.5f, kSurprise = 1.5f, kUseless = 1.5f;
  const CharacterController& player = *_hero->controller_;
  const Ref<GrabInteractible> seen = player.SeenItem() ? player.SeenItem() : _work;
  const bool stands = player.StandsStill();
  const Vector2 step = player.Step();
  const Vector2 facing = Heading(_hero->direction, step);
  // Whoever turns still glides the old way for a moment, and means what they will then stand before.
  constexpr float kGlideSeconds = 0.05f;
  const float speed = step.Length() > 0 ? _hero->GetVelocity().XZ().Length() / step.Length() : 0;  // none after a warp
  const Vector2 glide = (step - facing * Dot(step, facing)) * speed * kGlideSeconds;
  Ref<GrabInteractible> best;
  std::tuple<int, int, float> most;
  for (const Ref<GrabInteractible>& candidate : candidates) {
    const Vector2 way = (candidate->Position() - _hero->Position()).XZ();
    const float ahead = Dot(way, facing), aside = (way - facing * ahead - glide).Length();
    const bool isPassed = aside > std::max(kElbow, 2 * ahead);
    if (isPassed && !stands) continue;
    const bool isSeen = candidate == seen, isUseless = ScrapAbsorber::IsUseless(*candidate);
    const bool isUnderfoot = way.Length() < kUnderfoot;
    const bool isRunning = IsInRunningLine(*candidate), isFalling = Flies(*candidate, *_hero);
    const bool isSteady = player.HasSettled() ? !isFalling : stands && !isUnderfoot && ahead > 0;
    if (isSeen && !isRunning && !isUseless && isSteady) return seen;
    const bool isInFront = !isPassed && (ahead > 0 || isUnderfoot);
    if (isRunning && (ahead < kEighthOfATurn * way.Length() || way.Length() > kBeltReach)) continue;
    const float loyalty = candidate == player.LeftItem() ? -kClearlyNearer : isSeen ? kClearlyNearer : 0;
    const int rank = isRunning ? 0 : isFalling ? 1 : isInFront ? 3 : 2;
    const std::tuple worth{rank, candidate->Priority(),
                           loyalty - (!stands && ComesAsASurprise(candidate, player.SetOffAt()) ? kSurprise : 0) -
                               (isUseless ? kUseless : 0) - Strangeness(*candidate, ahead, aside, stands)};
    if (candidate->Priority() < kLowestGrabPriority || (best && worth <= most)) continue;
    if (IsCovered(*candidate, candidates, *_hero)) continue;
    best = candidate;
    most = worth;
  }
  return best;
}

Routine CharacterHands::Grab() {
  _hero->HaltBody();
  RaiseFrom(*_hero, VariableGetter::GetGrabObjectAttemptEvent());
  // What is marked at the press is meant, also in turning away: if a mate is quicker, the hands stay empty.
  Ref<GrabInteractible> nearest = _isWorkLeft && IsInReach(_work) ? _work : nullptr;
  if (!nearest) nearest = _hero->controller_->MeantItem();
  if (!nearest) nearest = GetNearestGrabable();
  float secondsToLook = nearest ? 0 : _hero->constants->grabbingActionDuration;
  if (Role::IsHostOrOffline()) co_await Seconds(_hero->constants->grabbingAnticipationDuration);
  if (!CanTake(nearest) || Distance(nearest->Position(), _hero->Position()) > kLongestArm) nearest = {};
  for (; !nearest && secondsToLook > 0; secondsToLook -= Time::Delta()) {
    co_await NextFrame();
    nearest = GetNearestGrabable();
  }
  if (nearest) co_await StepUpTo(nearest->Position());
  constexpr float kSecondsToLoosenABelt = 0.35f;
  Activity tug(*_hero);
  tug.AtEnd({this, [this] { _looseness = 0; }});
  while (nearest && _looseness < 1 && IsInRunningLine(*nearest)) {
    if (_hero->GrabInputHeld() && CanTake(nearest)) {
      _looseness += Time::Delta() / kSecondsToLoosenABelt;
      co_await NextFrame();
    } else {
      nearest = {};
    }
  }

  if (Role::IsConnected() || !_hero->itemGrabber()->TryToGrabItemOnChild()) {
    if (nearest)
      co_await HandleGrabInteraction(nearest);
    else
      co_await Seconds(_hero->constants->grabbingRecoveryDuration);
  }
  if (_hero->IsInState("PickingUp")) _hero->TransitionFSM(IsHoldingItem() ? "PickedUp" : "Idle");
}

/// What lies further than the arms are long is fetched by a quick step, as far as the way is free.
Routine CharacterHands::StepUpTo(Vector3 place) {
  constexpr float kPace = 22;  // units a second
  const Vector3 way = place - _hero->Position(), ahead = Vector3(way.x, 0, way.z).Normalized();
  for (float left = way.XZ().Length() - kStretchedArm; left > 0; left -= kPace * Time::Delta()) {
    const Vector3 next = _hero->Position() + ahead * std::min(left, kPace * Time::Delta());
    if (NavMesh::RayCast(_hero->Position(), next) || CornerSlip::HurtsAt(next)) co_return;
    _hero->SetPosition(next);
    co_await NextFrame();
  }
}

Routine CharacterHands::HandleGrabInteraction(Ref<GrabInteractible> nearestGrabable) {
  if (nearestGrabable->interactionType == GrabInteractibleType::channeling) {
    currentChanneledComp = nearestGrabable.As<ChannelableComponent>();
    RaiseFrom(*_hero, VariableGetter::GetGrabObjectSuccessEvent());
    _hero->TransitionFSM("Channeling");
    co_return;
  }
  if (nearestGrabable->interactionType != GrabInteractibleType::grabable) co_return;

  _hero->itemGrabber()->RememberPlace(nearestGrabable->Position());
  if (_hero->SendsToPeers()) {
    _hero->characterPosSynch->SendPose();
    _hero->characterPosSynch->RPCLiftFrom(nearestGrabable->Position());
  }
  grabableCompToGrab = {};
  isWaitingForGrabResult = Role::IsClient();
  if (isWaitingForGrabResult) {
    grabableCompToGrab = nearestGrabable.As<GrabableComponent>();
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
  if (CanTake(item) && !IsHoldingItem()) {
    _hero->itemGrabber()->GrabItem(item);
    RaiseFrom(*_hero, VariableGetter::GetGrabObjectSuccessEvent());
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
  if (carried == _hero->itemGrabber()->HeldItem()) return;
  if (IsHoldingItem()) _hero->itemGrabber()->HeldItem()->Drop();
  _hero->itemGrabber()->NoteGrabbingNearestItem(carried);
}

void CharacterHands::RotateCarry(int turn) {
  if (Role::IsConnected()) _hero->SetAnimatorTrigger("carryRotate");
  if (!_hero->IsOwnedHere()) return;
  if (Role::IsClient())
    _hero->characterPosSynch->RPC_SendRotateRequest(turn);
  else
    _hero->itemGrabber()->RotateCarriedObject(turn);
}

// Putting down

Routine CharacterHands::Drop() {
  SpecialEffects::JumpPoof(_hero->Position(), 1);
  Vector3 place;
  if (!_hero->itemGrabber()->GetPutDownPosition(_hero->direction.Normalized(), place)) {
    _hero->TransitionFSM("Bounce");  // no floor there
    co_return;
  }
  const Vector3 stance =
      place - Vector3(_hero->direction.x, 0, _hero->direction.y) * _hero->constants->snapDropDistance;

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
  if (IsHoldingItem()) _hero->itemGrabber()->HeldItem()->Drop();
  _hero->itemGrabber()->SetHeldItem({});  // also when a machine has swallowed it already
}

Routine CharacterHands::FailDrop() {
  co_await Seconds(_hero->constants->dropItemFailDuration);
  _hero->TransitionFSM("Idle");
}

void CharacterHands::LoseHeldItem() {
  if (!IsHoldingItem()) return;
  _hero->itemGrabber()->DropToRandomPosition(true);
  _hero->ExitThrow();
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
  _hero->ToggleAgentMovement(false);
  _hero->ExitWeaponAttacking();
  _hero->TransitionFSM("SlamDunk");
  _hero->SetDirection((targetPosition - _hero->Position()).XZ());
  AirborneComponent::ApplyTargetedToss(&_hero->GetObject(), targetPosition, false);
  _hero->Find<AirborneComponent>()->SetOnComplete({this, &CharacterHands::SlamDunk});
}

void CharacterHands::SlamDunk() {
  _hero->Find<AirborneComponent>()->RemoveOnComplete({this, &CharacterHands::SlamDunk});
  if (!TryFeedAbsorberAt(currentSlamDunkTarget)) {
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
  if (!ItemGridPositionManager::GetRandomEmptyTileWithEpicenter(place, _hero->Position(), 0, {}, true, true, true,
                                                                false))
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

bool CharacterHands::HaveFinished() const {
  if (_hero->IsInState("Channeling")) return _isRepairDone;
  return IsHoldingItem() ? _hero->IsInState("PickingUp") : _hero->IsInState("Dropping");
}

bool CharacterHands::CanGoOnWithWork() const { return _isWorkLeft && _hero->IsInState("Idle") && IsInReach(_work); }

/// While the button is held.
Routine CharacterHands::Repair() {
  _isRepairDone = false;
  const Ref<ChannelableComponent> thing = std::exchange(currentChanneledComp, {});
  if (!thing) co_return;
  _work = thing;
  _workplace = _hero->Position();
  Activity repair(*_hero);
  thing->Channel(_hero);
  repair.AtEnd({thing.Get(), &ChannelableComponent::BreakChanneling});
  repair.AtEnd({this, [this] { _isWorkLeft = !_isRepairDone; }});
  if (const Ref<ParticleSystem> sparks = _hero->FixingEffect()) {
    sparks->SetPosition(thing->Position());
    repair.Switch(sparks, &ParticleSystem::SetActive, true);
  }
  while (_hero->GrabInputHeld() && !_isRepairDone && thing) {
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
  _hero->SetAgentSpeed({});
  body->SetVelocity({0, bounce, 0});
  for (float t = 0; t < duration; t += Time::Delta()) {
    const Vector3 velocity = body->Velocity();
    body->SetVelocity({velocity.x, bounce * (1 - 1.4f * t / duration), velocity.z});
    co_await NextFrame();
  }
}

}  // namespace gearlock
