/*
 * Gathers the velocities that act on a hero during a frame and hands their sum to the navigation
 * agent, or drives the rigid body directly while that isn't kinematic. BeginFrame empties the
 * buffer, control and pushes add their parts, and EndFrame settles the sum, so a part has to be
 * added between the two. ManageControl also works out starting and skidding for the animator. The
 * size of the camera's picture sets how far heroes may be apart: velocity is cut at that edge, and
 * a hero who holds a friend back for too long is moved to them.
 */
#include "game/character/CharacterMovement.h"

#include "engine/navigation/NavMesh.h"
#include "engine/navigation/NavMeshAgent.h"
#include "engine/physics/Physics.h"
#include "engine/physics/Rigidbody.h"
#include "engine/render/Camera.h"
#include "game/battle/effects/SpeedBonus.h"
#include "game/character/CharacterAnimation.h"
#include "game/character/CharacterInput.h"
#include "game/character/CharacterParameterData.h"
#include "game/character/CharacterView.h"
#include "game/character/control/CharacterActionController.h"
#include "game/data/registry/CharacterSet.h"
#include "game/gameplay/grab/AirborneComponent.h"

namespace gearlock {

namespace {

constexpr float kMeshReach = 2;  // how far a hero is pulled back onto the mesh
constexpr float kSlideDuration = 0.67f;

}  // namespace

// Has to run before the other methods, which use both references without testing them.
void CharacterMovement::Wake() {
  _agent = _hero->Find<NavMeshAgent>();
  _rb = _hero->Find<Rigidbody>();
}

void CharacterMovement::Start() {
  // The hero's own direction decides where they face, so the agent mustn't turn them along its
  // path.
  _agent->SetUpdateRotation(false);
  _agent->SetSpeed(_hero->constants->moveVelocity);
  UpdateCameraBound();
}

void CharacterMovement::BeginFrame() {
  agentVelocityBuffer.Clear();
  // Moves the push of the last frame aside and starts a new sum. ManageControl needs the old one
  // to tell walking from being pushed.
  _lastPush = std::exchange(_push, {});
  // A hero in flight is rightly off the mesh and would be pulled down in mid-air without the last
  // test.
  if (_rb->IsKinematic() && !_agent->IsOnNavMesh() && !IsInFlight()) ReturnToMesh();
}

void CharacterMovement::EndFrame() {
  // Comes first, so that the velocity is settled and the bounds are measured where the hero ends
  // up after a warp.
  if (_hero->isInputEnabled) KeepUp();
  SettleAgentVelocity();
  UpdateCameraBound();
}

void CharacterMovement::ManageControl() {
  // Cleared here because Accelerate is skipped for a hero who can't walk, and old values would go
  // on to the animator.
  _isSkiddingBackward = _isJustStartingToMove = _isSkidding = false;
  const Vector3 current = GetVelocity();
  if (_hero->CanWalk())
    Accelerate(current - Vector3(_lastPush.x, 0, _lastPush.y));  // or each frame would add the push once more

  // The blend starts at 0 with the first step and reaches 1 after moveStartDuration: with 0.2
  // seconds and frames of 0.02 it grows by 0.1 a frame.
  _movementAnimationBlend =
      _isJustStartingToMove
          ? 0
          : std::min(_movementAnimationBlend + Time::Delta() / _hero->constants->moveStartDuration, 1.0f);
  _hero->SetAnimatorBool("isSkiddingBackward", _hero->constants->isSkiddingShown && _isSkiddingBackward);
  _hero->SetAnimatorBool("isSkidding", _hero->constants->isSkiddingShown && _isSkidding);
  _hero->Animation().SetAnimatorFloat("walkBlend", _movementAnimationBlend);
  _hero->SetAnimatorBool("isJustStartMove", _isJustStartingToMove);
  _hero->Animation().SetAnimatorFloat("xSpeed", current.x / _hero->constants->moveVelocity);
  _hero->Animation().SetAnimatorFloat("zSpeed", current.z / _hero->constants->moveVelocity);
  ShowFacing();
}

void CharacterMovement::Accelerate(const Vector3& current) {
  const bool isMoving = _hero->Input().IsPlayerInputMovement();
  // Without input the old direction stays, so a hero who stops keeps facing the same way.
  if (isMoving) _hero->direction = _hero->Input().Stick().Normalized();

  const float speed = _hero->IsDead() ? _hero->constants->moveVelocityLimping : GetCurrentPlayerSpeed();
  const Vector3 facing(_hero->direction.x, 0, _hero->direction.y);
  // The target takes over the present vertical speed. The change towards it then lies along the
  // floor, and falling or climbing isn't braked.
  const Vector3 target = (isMoving ? facing * speed : Vector3()) + Vector3(0, current.y, 0);
  // The most that the velocity may change in this frame.
  const float step =
      (_isOnSlipperyGround ? _hero->constants->slipperyAcceleration : _hero->constants->moveAcceleration) *
      Time::Delta();

  // Less than half a step counts as standing. At an acceleration of 50 and frames of 0.02 a step
  // is 1, so 0.4 is dropped to zero at once instead of being braked. On slippery ground this is
  // false, and letting go of the stick leads straight to "Stop".
  const bool isCoasting = !_isOnSlipperyGround && current.Length() >= step / 2;
  const float along = Dot(current, target);
  _isJustStartingToMove = isMoving && along > 0 && along < speed &&
                          Dot(current.Normalized(), target.Normalized()) > _hero->constants->firstStepAngleTolerance;
  // Skidding is either running out with the stick released or steering against the present motion.
  // While time stands still neither is shown.
  _isSkidding = ((isCoasting && !isMoving) || along < 0) && Time::Scale() != 0;
  _isSkiddingBackward = Dot(facing, current) < 0;

  if (isMoving) {
    _hero->TransitionMovement("Move");
    // A copy may still have the stick of before the stop, and nothing would take this back.
    if (_hero->IsOwnedHere()) _hero->SetAnimatorBool("isRunning", true);
  } else if (!isCoasting) {
    _hero->TransitionMovement("Stop");
  }
  ApplyModifiedVelocity(isMoving || isCoasting ? MoveTowards(current, target, step) : target);
}

float CharacterMovement::GetCurrentPlayerSpeed() const {
  SpeedBonus bonus = SpeedBonus::OfEffects();
  // Bonuses for carrying count only with something in the hands.
  if (!_hero->IsHoldingItem()) bonus.onCarry = bonus.onCarryPercentage = 0;
  // The percentages are added before they are applied. With a base of 5, -0.5 for carrying, 0.2 in
  // general and an addition of 1, the speed is 5 * 0.7 + 1 = 4.5 before the multiplier. The floor
  // keeps large penalties from turning the base speed around.
  const float share = std::max(1 + bonus.onCarryPercentage + bonus.percentage, 0.01f);
  return (bonus.onCarry + _hero->constants->moveVelocity * share + bonus.addition) * bonus.multiplier;
}

void CharacterMovement::ApplyModifiedVelocity(Vector3 velocity) {
  // Each axis holds the sign of the direction that is closed, and 0 closes neither.
  Vector2 limit = movementLimitCorrection().value_or(Vector2());
  if (const auto other = _hero->_playerCharacterSet->GetNearestCharacterFrom(_hero->Position(), {_hero})) {
    const Vector3 apart = _hero->Position() - other->Position();
    // A hero 10 to the right of the nearest one, with a limit of 10, gets 1 here. Moving further
    // right is cut below, while moving back to the left stays possible.
    if (std::abs(apart.x) >= characterMaxDistance.x) limit.x = Sign(apart.x);
    // A difference in height takes up room in the picture just as depth does, so both are added.
    if (std::abs(apart.y) + std::abs(apart.z) >= characterMaxDistance.y) limit.y = Sign(apart.z);
  }
  if (limit.x == Sign(velocity.x)) velocity.x = 0;
  if (limit.y == Sign(velocity.z)) velocity.z = 0;
  if (_rb->IsKinematic())
    agentVelocityBuffer.Add(velocity);
  else
    _rb->SetVelocity(velocity);
}

/// Friends can't go further than the picture that all share. Who lets one of them push at its edge for long is away
/// from their screen, or in a menu, and is taken along.
void CharacterMovement::KeepUp() {
  constexpr float kPatience = 6, kEdge = 0.97f;
  for (const Ref<CharacterView>& mate : _hero->_playerCharacterSet->items) {
    if (!mate || mate == _hero || !mate->Input().IsPlayerInputMovement()) continue;
    const Vector2 stick = mate->Input().Stick();
    const Vector3 apart = mate->Position() - _hero->Position();
    // Measured slightly inside the limit, because ApplyModifiedVelocity stops the friend about
    // there and they may not quite reach it. Pushing outwards has the same sign as the distance,
    // which makes the product positive.
    const bool isHeldBack =
        (std::abs(apart.x) > kEdge * characterMaxDistance.x && apart.x * stick.x > 0) ||
        (std::abs(apart.y) + std::abs(apart.z) > kEdge * characterMaxDistance.y && apart.z * stick.y > 0);
    // Only the hero nearest to the friend is the one holding them back, as that is whom the
    // friend's limit is measured from.
    if (!isHeldBack || _hero->_playerCharacterSet->GetNearestCharacterFrom(mate->Position(), {mate}) != _hero) continue;
    _awaitedFor += Time::Delta();
    if (_awaitedFor < kPatience) continue;
    _awaitedFor = 0;
    _hero->Warp(mate->Position());
    // The hero now stands elsewhere, so comparing them with the remaining friends has to wait for
    // the next frame.
    return;
  }
}

void CharacterMovement::UpdateCameraBound() {
  const Ref<Camera> camera = Camera::Main();
  if (!camera) return;
  // The orthographic size is half the height of the picture. A size of 5 gives 10, and at an
  // aspect of 1.6 a width of 16. Seen at a tilt of 30 degrees, that height covers 10 / 0.5 = 20 of
  // the floor. The offsets are added to both.
  const float height = 2 * camera->orthographicSize;
  const float tilt = std::sin(camera->GetObject().EulerAngles().x * DegreesToRadians);
  characterMaxDistance = {height * camera->Aspect() + _hero->constants->cameraCharacterBoundOffsetX,
                          height / tilt + _hero->constants->cameraCharacterBoundOffsetY};
}

// Written to the body and to the buffer, so it takes effect whichever of the two is driving the
// hero.
void CharacterMovement::SetVelocity(Vector3 velocity) {
  _rb->SetVelocity(velocity);
  agentVelocityBuffer.Add(velocity);
}

void CharacterMovement::AddPush(Vector3 velocity) {
  agentVelocityBuffer.Add(velocity);
  // Added up, as several pushes can act in one frame and all of them have to be taken out of the
  // next frame's velocity.
  _push = _push + velocity.XZ();
}

Vector3 CharacterMovement::GetVelocity() const { return _rb->IsKinematic() ? _agent->Velocity() : _rb->Velocity(); }

bool CharacterMovement::IsMoving() const {
  return _rb->Velocity().Length() > 0.1f || _agent->Velocity().Length() > 0.1f;
}

void CharacterMovement::SetAgentSpeed(Vector3 velocity) { _agent->SetVelocity(velocity); }

void CharacterMovement::SettleAgentVelocity() {
  if (!_agent->IsEnabled() || !_agent->IsOnNavMesh()) return;
  // An empty buffer means that nobody steered this frame. The agent then keeps its own velocity,
  // for instance along a path, unless that exceeds the limit.
  Vector3 velocity = agentVelocityBuffer.IsEmpty() ? _agent->Velocity() : Vector3();
  for (const Vector3& part : agentVelocityBuffer) velocity += part;
  if (velocity.Length() > _hero->constants->velocityHardLimit)
    _agent->SetVelocity(velocity.Normalized() * _hero->constants->velocityHardLimit);
  else if (!agentVelocityBuffer.IsEmpty())
    _agent->SetVelocity(velocity);
}

void CharacterMovement::ToggleAgentMovement(bool toggle) {
  if (_rb->IsKinematic() == toggle && _agent->IsEnabled() == toggle) return;
  // Has to come before the agent is switched, since it asks the agent whether it stands on the
  // mesh.
  StopAlongFloor();
  _agent->SetEnabled(toggle);
  // Switching the agent off leaves the body as it is, so whoever wants physics to take over has to
  // release it themselves.
  if (toggle) _rb->SetIsKinematic(true);
}

void CharacterMovement::HaltMovement() {
  StopAlongFloor();
  if (_isOnSlipperyGround && _agent->IsOnNavMesh()) _hero->StartRoutine(Slide());
}

void CharacterMovement::StopAlongFloor() {
  // On the mesh this stops the hero by adding a part without horizontal speed. Leaving the buffer
  // empty would let the agent run on. Other parts added in the same frame still count.
  if (_agent->IsOnNavMesh())
    agentVelocityBuffer.Add({0, _agent->Velocity().y, 0});
  else
    HaltBody();
}

void CharacterMovement::HaltBody() { _rb->SetVelocity({0, _rb->Velocity().y, 0}); }

Routine CharacterMovement::Slide() {
  const Vector2 way = _hero->direction;
  // Without a direction there is nothing to slide along, and the division below would be by zero.
  if (way == Vector2()) co_return;
  // Recovers the speed from one component, along z when x is zero. A way of (0.6, 0.8) and an x
  // velocity of 3 give 5.
  const float speed = way.x != 0 ? _agent->Velocity().x / way.x : _agent->Velocity().z / way.y;
  for (float t = 0; t < kSlideDuration && !_hero->Input().IsPlayerInputMovement() && _isOnSlipperyGround;
       t += Time::Delta()) {
    // Fades evenly to nothing: halfway through the duration half the speed is left. Steering or
    // leaving the slippery ground ends the slide early.
    const Vector2 velocity = way * ((kSlideDuration - t) / kSlideDuration * speed);
    agentVelocityBuffer.Add({velocity.x, _agent->Velocity().y, velocity.y});
    co_await NextFrame();
  }
}

bool CharacterMovement::IsInFlight() const {
  const Ref<AirborneComponent> flight = _hero->Find<AirborneComponent>();
  return flight && flight->IsEnabled();
}

bool CharacterMovement::ReturnToMesh() {
  const NavMeshHit ground = NavMesh::SamplePosition(_hero->Position(), kMeshReach);
  if (!ground) return false;
  // The agent is off while the hero is moved, and takes up the new place on the mesh when it is
  // switched on again.
  _agent->SetEnabled(false);
  _hero->SetPosition(ground.position);
  _agent->SetEnabled(true);
  return true;
}

void CharacterMovement::UpdateDirectionFromInput() {
  const CharacterInput& input = _hero->Input();
  if (input.IsPlayerInputMovement()) _hero->SetDirection(input.Stick().Normalized());
}

void CharacterMovement::ShowFacing() {
  // Relies on the direction being settled, which is why ManageControl calls this last.
  _hero->CharacterActionController_->ManageVisualRotation();
  _hero->itemGrabber()->charDirection = _hero->direction.Normalized();
  // Undoes the mirroring of the picture for what is carried.
  if (const Ref<SceneObject> slot = _hero->itemGrabber()->itemCarrySlot)
    slot->SetLocalScale({_hero->direction.x > 0.1f ? -1.0f : 1.0f, 1, 1});
}

void CharacterMovement::AlignCharacterToGround() {
  // The ray starts above the feet, so a hero who has sunk into the ground still finds its surface.
  // Its length makes up for that: with 1 above and 2 below it is 3 long and ends 2 beneath the
  // feet. If it meets nothing, the hero stays put.
  const float above = _hero->constants->stompGroundCheckYAdd;
  if (const CastHit ground =
          Physics::RayCast(_hero->Position() + Vector3::Up() * above, Vector3::Down(),
                           above + _hero->constants->stompGroundCheckYDown, LayerMask::Of({"Ground"})))
    _hero->SetPosition(ground.point);
}

// Counts from the hero's own height and doesn't look for the ground.
float CharacterMovement::GetYPointAboveGround(float height) const { return _hero->Position().y + height; }

}  // namespace gearlock
