// How a hero walks, slides, turns, and is put in place.
#include "engine/navigation/NavMesh.h"
#include "engine/navigation/NavMeshAgent.h"
#include "engine/physics/Physics.h"
#include "engine/physics/Rigidbody.h"
#include "engine/render/Camera.h"
#include "game/battle/effects/SpeedBonus.h"
#include "game/character/CharacterParameterData.h"
#include "game/character/CharacterView.h"
#include "game/character/control/CharacterActionController.h"
#include "game/data/definitions/FSMData.h"
#include "game/data/registry/CharacterSet.h"
#include "game/gameplay/grab/AirborneComponent.h"
#include "game/replication/CharacterPosSynch.h"

namespace gearlock {

namespace {

constexpr float kMeshReach = 2;  // how far a hero is pulled back onto the mesh
constexpr float kSlideDuration = 0.67f;

}  // namespace

void CharacterView::ManageControl() {
  // Cleared in each frame, so that a hero who can't walk shows none of the three. Accelerate sets
  // them anew.
  _isSkiddingBackward = _isJustStartingToMove = _isSkidding = false;
  const Vector3 current = GetVelocity();
  if (CanWalk()) Accelerate(current - Vector3(_push.x, 0, _push.y));  // or each frame would add the push once more

  // Falls to 0 while the hero is setting off and then climbs to 1 within moveStartDuration: at 0.2
  // s and frames of 0.02 s, by 0.1 a frame.
  _movementAnimationBlend =
      _isJustStartingToMove ? 0
                            : std::min(_movementAnimationBlend + Time::Delta() / constants->moveStartDuration, 1.0f);
  SetAnimatorBool("isSkiddingBackward", constants->isSkiddingShown && _isSkiddingBackward);
  SetAnimatorBool("isSkidding", constants->isSkiddingShown && _isSkidding);
  SetAnimatorFloat("walkBlend", _movementAnimationBlend);
  SetAnimatorBool("isJustStartMove", _isJustStartingToMove);
  // A share of the plain walking speed, so a bonus can take it beyond 1. It shows the velocity
  // from before this frame's acceleration, pushes included.
  SetAnimatorFloat("xSpeed", current.x / constants->moveVelocity);
  SetAnimatorFloat("zSpeed", current.z / constants->moveVelocity);
  ShowFacing();
}

void CharacterView::Accelerate(const Vector3& current) {
  const bool isMoving = _isPlayerInputMovement;
  // Without input the last direction stays, and the hero goes on facing that way.
  if (isMoving) direction = Vector2(horizontal_move, vertical_move).Normalized();

  const float speed = IsDead() ? constants->moveVelocityLimping : GetCurrentPlayerSpeed();
  const Vector3 facing(direction.x, 0, direction.y);
  // The vertical speed is carried over into the target, so that walking doesn't brake a fall or a
  // rise.
  const Vector3 target = (isMoving ? facing * speed : Vector3()) + Vector3(0, current.y, 0);
  const float step =
      (_isOnSlipperyGround ? constants->slipperyAcceleration : constants->moveAcceleration) * Time::Delta();

  // Still too fast to stop within this frame. At an acceleration of 40 and frames of 0.02 s a step
  // is 0.8, so 0.5 is slowed down while 0.3 is set to the target at once. Slippery ground is left
  // out, as Slide does the fading there.
  const bool isCoasting = !_isOnSlipperyGround && current.Length() >= step / 2;
  const float along = Dot(current, target);
  // The target is speed long, so on level ground this holds while the hero moves at less than 1
  // unit per second along it: at a speed of 5, 0.8 gives 4 and passes, 1.2 gives 6 and doesn't.
  _isJustStartingToMove = isMoving && along > 0 && along < speed &&
                          Dot(current.Normalized(), target.Normalized()) > constants->firstStepAngleTolerance;
  // Either the stick was let go while the hero still moves, or it points against the movement.
  // With time stopped nothing skids.
  _isSkidding = ((isCoasting && !isMoving) || along < 0) && Time::Scale() != 0;
  _isSkiddingBackward = Dot(facing, current) < 0;

  if (isMoving) {
    TransitionMovement("Move");
    // A copy may still have the stick of before the stop, and nothing would take this back.
    if (IsOwnedHere()) SetAnimatorBool("isRunning", true);
  } else if (!isCoasting) {
    TransitionMovement("Stop");
  }
  ApplyModifiedVelocity(isMoving || isCoasting ? MoveTowards(current, target, step) : target);
}

float CharacterView::GetCurrentPlayerSpeed() const {
  SpeedBonus bonus = SpeedBonus::OfEffects();
  // Bonuses for carrying count only with something in the hands. At moveVelocity 5, a percentage
  // of 0.2 and a carrying one of -0.5, the hero walks at 3.5 loaded and at 6 with empty hands.
  if (!IsHoldingItem()) bonus.onCarry = bonus.onCarryPercentage = 0;
  // The floor keeps strong slowdowns from bringing the share to 0 or below, which would make the
  // hero walk backwards.
  const float share = std::max(1 + bonus.onCarryPercentage + bonus.percentage, 0.01f);
  return (bonus.onCarry + constants->moveVelocity * share + bonus.addition) * bonus.multiplier;
}

void CharacterView::ApplyModifiedVelocity(Vector3 velocity) {
  // Each axis holds the sign of the way that is barred, or 0. If the nearest friend is 12 away at
  // a limit of 10, with this hero on the right, limit.x is 1: a positive x speed is removed, and
  // the way back stays open.
  Vector2 limit = movementLimitCorrection().value_or(Vector2());
  if (const auto other = _playerCharacterSet->GetNearestCharacterFrom(Position(), {this})) {
    const Vector3 apart = Position() - other->Position();
    if (std::abs(apart.x) >= characterMaxDistance.x) limit.x = Sign(apart.x);
    if (std::abs(apart.y) + std::abs(apart.z) >= characterMaxDistance.y) limit.y = Sign(apart.z);
  }
  if (limit.x == Sign(velocity.x)) velocity.x = 0;
  if (limit.y == Sign(velocity.z)) velocity.z = 0;
  // A kinematic body is moved by the agent, so the speed joins the others in the buffer. Otherwise
  // physics moves the hero and gets it directly.
  if (_rb->IsKinematic())
    agentVelocityBuffer.Add(velocity);
  else
    _rb->SetVelocity(velocity);
}

/// Friends can't go further than the picture that all share. Who lets one of them push at its edge for long is away
/// from their screen, or in a menu, and is taken along.
void CharacterView::KeepUp() {
  constexpr float kPatience = 6, kEdge = 0.97f;
  for (const Ref<CharacterView>& mate : _playerCharacterSet->items) {
    if (!mate || mate == this || !mate->_isPlayerInputMovement) continue;
    const Vector3 apart = mate->Position() - Position();
    // Held back means beyond 97% of the limit and pushing further out, which the equal signs of
    // offset and stick show. Someone standing at the edge or walking back doesn't count.
    const bool isHeldBack =
        (std::abs(apart.x) > kEdge * characterMaxDistance.x && apart.x * mate->horizontal_move > 0) ||
        (std::abs(apart.y) + std::abs(apart.z) > kEdge * characterMaxDistance.y && apart.z * mate->vertical_move > 0);
    // ApplyModifiedVelocity measures a hero against the one nearest to him, so only that one can
    // be what holds this mate.
    if (!isHeldBack || _playerCharacterSet->GetNearestCharacterFrom(mate->Position(), {mate}) != this) continue;
    _awaitedFor += Time::Delta();
    if (_awaitedFor < kPatience) continue;
    _awaitedFor = 0;
    Warp(mate->Position());
    return;
  }
}

void CharacterView::UpdateCameraBound() {
  const Ref<Camera> camera = Camera::Main();
  if (!camera) return;
  const float height = 2 * camera->orthographicSize;
  const float tilt = std::sin(camera->GetObject().EulerAngles().x * DegreesToRadians);
  // orthographicSize is half the height of the picture. A tilted camera covers more floor than
  // that: a height of 10 at 30 degrees spans 20. The camera has to look downwards, or the sine
  // would be 0.
  characterMaxDistance = {height * camera->Aspect() + constants->cameraCharacterBoundOffsetX,
                          height / tilt + constants->cameraCharacterBoundOffsetY};
}

void CharacterView::SetVelocity(Vector3 velocity) {
  // Given to both body and agent, so it works whichever of them is moving the hero.
  _rb->SetVelocity(velocity);
  agentVelocityBuffer.Add(velocity);
}

void CharacterView::AddPush(Vector3 velocity) {
  agentVelocityBuffer.Add(velocity);
  // Remembered apart from the buffer, so that ManageControl can take it out of the measured
  // velocity before accelerating.
  _push = _push + velocity.XZ();
}

Vector3 CharacterView::GetVelocity() const { return _rb->IsKinematic() ? _agent->Velocity() : _rb->Velocity(); }

void CharacterView::SetAgentSpeed(Vector3 velocity) { _agent->SetVelocity(velocity); }

void CharacterView::SettleAgentVelocity() {
  if (!_agent->IsEnabled() || !_agent->IsOnNavMesh()) return;
  // With an empty buffer the agent's own speed is looked at only to cap it. Otherwise the parts
  // replace it: (3, 0, 0) and (0, 0, 4) make 5, which a limit of 4 scales to (2.4, 0, 3.2). The
  // buffer isn't emptied here.
  Vector3 velocity = agentVelocityBuffer.IsEmpty() ? _agent->Velocity() : Vector3();
  for (const Vector3& part : agentVelocityBuffer) velocity += part;
  if (velocity.Length() > constants->velocityHardLimit)
    _agent->SetVelocity(velocity.Normalized() * constants->velocityHardLimit);
  else if (!agentVelocityBuffer.IsEmpty())
    _agent->SetVelocity(velocity);
}

void CharacterView::ToggleAgentMovement(bool toggle) {
  // Nothing is touched if both are already as wanted, so repeated calls don't halt a walking hero.
  if (_rb->IsKinematic() == toggle && _agent->IsEnabled() == toggle) return;
  // Has to come before the agent is switched, since it asks the agent whether the hero is on the
  // mesh.
  StopAlongFloor();
  _agent->SetEnabled(toggle);
  if (toggle) _rb->SetIsKinematic(true);
}

void CharacterView::HaltMovement() {
  StopAlongFloor();
  if (_isOnSlipperyGround && _agent->IsOnNavMesh()) StartRoutine(Slide());
}

void CharacterView::StopAlongFloor() {
  // On the mesh the halt is one more part in the buffer, and pushes of the same frame still add to
  // it. Off the mesh the body is halted at once. Both keep the vertical speed.
  if (_agent->IsOnNavMesh())
    agentVelocityBuffer.Add({0, _agent->Velocity().y, 0});
  else
    HaltBody();
}

void CharacterView::HaltBody() { _rb->SetVelocity({0, _rb->Velocity().y, 0}); }

Routine CharacterView::Slide() {
  // Copied, so that a turn during the slide doesn't bend its course. Without a direction there is
  // no way to slide.
  const Vector2 way = direction;
  if (way == Vector2()) co_return;
  // Velocity is way times speed, so either axis gives the speed back: way (0.6, 0.8) with x = 3
  // yields 5. The z axis serves when way.x is 0, which couldn't be divided by.
  const float speed = way.x != 0 ? _agent->Velocity().x / way.x : _agent->Velocity().z / way.y;
  // Input or firm ground ends the slide early. Otherwise it fades evenly, to half the speed after
  // half the time.
  for (float t = 0; t < kSlideDuration && !_isPlayerInputMovement && _isOnSlipperyGround; t += Time::Delta()) {
    const Vector2 velocity = way * ((kSlideDuration - t) / kSlideDuration * speed);
    agentVelocityBuffer.Add({velocity.x, _agent->Velocity().y, velocity.y});
    co_await NextFrame();
  }
}

bool CharacterView::IsInFlight() const {
  const Ref<AirborneComponent> flight = Find<AirborneComponent>();
  // A flight that is over may leave its component on the hero, so being there isn't enough; it
  // must also be enabled.
  return flight && flight->IsEnabled();
}

bool CharacterView::ReturnToMesh() {
  const NavMeshHit ground = NavMesh::SamplePosition(Position(), kMeshReach);
  if (!ground) return false;
  // The agent is off while the hero is moved and takes hold again at the new place. If no mesh is
  // within kMeshReach, nothing has been changed.
  _agent->SetEnabled(false);
  SetPosition(ground.position);
  _agent->SetEnabled(true);
  return true;
}

void CharacterView::SetDirection(Vector2 newDirection) {
  direction = newDirection;
  ShowFacing();
}

void CharacterView::UpdateDirectionFromInput() {
  if (_isPlayerInputMovement) SetDirection(horizontal_move, vertical_move);
}

void CharacterView::ShowFacing() {
  CharacterActionController_->ManageVisualRotation();
  // Normalised here because SetDirection takes a vector as it is. SlamDunkTo, for one, passes the
  // whole way to its target.
  _itemGrabber->charDirection = direction.Normalized();
  // Undoes the mirroring of the picture for what is carried.
  if (const Ref<SceneObject> slot = _itemGrabber->itemCarrySlot)
    slot->SetLocalScale({direction.x > 0.1f ? -1.0f : 1.0f, 1, 1});
}

void CharacterView::AlignCharacterToGround() {
  // The ray starts above the feet, so that floor in which the hero has sunk is found too. With 1
  // up and 2 down it covers from 1 above to 2 below. Without a hit he stays where he is.
  const float above = constants->stompGroundCheckYAdd;
  if (const CastHit ground = Physics::RayCast(Position() + Vector3::Up() * above, Vector3::Down(),
                                              above + constants->stompGroundCheckYDown, LayerMask::Of({"Ground"})))
    SetPosition(ground.point);
}

List<Ref<Collider>> CharacterView::GetColliderInFront() const {
  // The box sits as far ahead as Drop keeps from the cell, so what was just put down is within
  // reach again.
  return Physics::OverlapBox(Position() + rotatedTransform->Forward() * constants->snapDropDistance,
                             constants->frontColliderBounds, rotatedTransform->Rotation());
}

List<Ref<Collider>> CharacterView::GetColliderNearby() const {
  return Physics::OverlapBox(Position(), constants->nearbyColliderBounds, rotatedTransform->Rotation());
}

// Being put in place

bool CharacterView::Warp(Vector3 position) {
  SetEnabled(true);
  bool isOnMesh = _agent->IsEnabled() && _agent->Warp(position);
  if (!isOnMesh) {
    SetPosition(position);
    isOnMesh = ReturnToMesh();
  }
  if (isOnMesh) {
    ToggleAgentMovement(true);
  } else {
    _agent->SetEnabled(false);
    _rb->SetIsKinematic(false);
  }
  // The peers get the place that was asked for, not the corrected one, and correct it for
  // themselves.
  if (SendsToPeers()) characterPosSynch->RPCWarp(Authority, position);
  return isOnMesh;
}

void CharacterView::ShrinkAndGrow(float shrinkSeconds, float growSeconds) {
  if (SendsToPeers()) characterPosSynch->RPCShrinkAndGrow(Authority, shrinkSeconds, growSeconds);
  // A new call replaces a running one, or two routines would fight over the scale.
  _resizing.Stop();
  if (IsActiveAndEnabled()) _resizing = StartRoutine(Resize(shrinkSeconds, growSeconds));
}

Routine CharacterView::Resize(float shrinkSeconds, float growSeconds) {
  constexpr float kSpeck = 0.01f;  // a body of no size can't be placed
  Activity passage(*this);
  // Full size hangs on the end of the passage and not on the loop, whose last size falls just
  // short of 1.
  passage.AtEnd({this, [this] { GetObject().SetLocalScale(Vector3::One()); }});
  for (float time = 0; time < shrinkSeconds + growSeconds; time += Time::Delta()) {
    const float size = time < shrinkSeconds ? 1 - time / shrinkSeconds : (time - shrinkSeconds) / growSeconds;
    GetObject().SetLocalScale(Vector3::One() * std::max(size, kSpeck));
    co_await NextFrame();
  }
}

void CharacterView::InitialWarp(Vector3 position) {
  SetEnabled(true);
  if (!_agent->IsEnabled()) return;
  _agent->Warp(position);
  // Set again after the agent's warp, so that the hero stands at exactly this position whatever
  // the agent made of it.
  SetPosition(position);
  ToggleAgentMovement(true);
  if (SendsToPeers()) characterPosSynch->RPCInitialWarp(Authority, position);
}

Routine CharacterView::IESpawn() {
  constexpr float kSpawnDuration = 1;
  // Nothing here gives input back: the action takes its setting back when the state is left, which
  // the Idle event brings about.
  Action().Set(this, &Self::isInputEnabled, false);
  co_await Seconds(kSpawnDuration);
  TransitionFSM("Idle");
}

}  // namespace gearlock
