/*
 * Turns requests to walk, face, push or lift an enemy into settings of its NavMesh agent, its body
 * and its animator. On the floor the agent moves the enemy and the body is kinematic; in flight
 * the agent is off and the body is free. Pushes gather in _velocity until ApplyVelocity hands over
 * the sum, so it has to run each frame while a knockback slides. A flight starts with TakeOff,
 * whose activity calls BackOnFeet at its end.
 */
#include "game/enemy/movement/EnemyMovement.h"

#include "engine/navigation/NavMeshAgent.h"
#include "engine/navigation/NavMeshObstacle.h"
#include "engine/physics/Physics.h"
#include "game/battle/effects/BattleEffectVariable.h"
#include "game/data/definitions/DifficultySettingExtension.h"
#include "game/enemy/EnemyBehaviour.h"
#include "game/gameplay/damage/KnockbackComponent.h"
#include "game/gameplay/grab/AirborneComponent.h"

namespace gearlock {

namespace {

constexpr float kPatience = 0.15f;  // seconds of being held up by others

/// One of -1, 0 and 1, which makes eight directions of equal width.
float Snapped(float part) { return std::abs(part) > 0.38268346f ? std::copysign(1.0f, part) : 0; }

}  // namespace

// Walking.

void EnemyMovement::SetSpeed(float speed) {
  // Without the battle's effects the difficulty isn't applied either. The sum is a fraction: speed
  // 10 with a sum of 0.2 and a multiplier of 1.5 gives 10 * 1.2 * 1.5 = 18.
  if (const Ref<BattleEffectVariable> effects = BattleEffectVariable::Get()) {
    speed *= 1 + static_cast<float>(effects->GetValueSum("Enemy Bonus Movement Speed Percentage"));
    speed *= DifficultySettingExtension::CurrentSetting()->MonsterMovementSpeedMultiplier;
  }
  _enemy.agent->SetSpeed(speed);
}

// walkSpeed keeps the unscaled value, so passing it to SetSpeed again doesn't scale it twice.
void EnemyMovement::SetDefaultSpeed(float speed) { SetSpeed(_enemy.walkSpeed = speed); }

void EnemyMovement::SetDestination(Vector3 position) { _enemy.agent->SetDestination(position); }

void EnemyMovement::InitOverrideData(float extent) { _enemy.wanderingExtent = extent; }

void EnemyMovement::HeadForTarget() {
  const Vector3 target = _enemy.currentTarget.targetTransform()->Position();
  Vector3 offset = _enemy._offsetChasePosition;
  // Mirrors the offset by the side the enemy is on. With offset x -2 and the target at 0, an enemy
  // at 5 heads for 2 and one at -5 for -2, each on its own side.
  if (_enemy.Position().x >= target.x) offset.x = -offset.x;
  SetDestination(target + offset);
}

bool EnemyMovement::HasArrived() const { return !_enemy.agent->IsOnNavMesh() || _enemy.agent->HasArrived(); }

Routine EnemyMovement::Arrival() {
  const Ref<NavMeshAgent> agent = _enemy.agent;
  while (agent->IsPathPending()) co_await NextFrame();
  while (!HasArrived() && agent->HeldUpFor() < kPatience) co_await NextFrame();
  agent->ResetPath();
}

Routine EnemyMovement::RunTo(Vector3 destination) {
  const Ref<NavMeshAgent> agent = _enemy.agent;
  agent->SetDestination(destination);
  while (agent->IsPathPending()) co_await NextFrame();
  // A partial path is dropped at once instead of being walked to its dead end.
  if (agent->PathStatus() == NavMeshPathStatus::Complete) co_await Arrival();
  agent->ResetPath();
}

// Facing.

void EnemyMovement::SetDirection(Vector2 direction) {
  if (!_enemy.agent->HasPath()) _enemy.direction = direction;
}

void EnemyMovement::Face(const Vector3& point) {
  _enemy.agent->ResetPath();
  _enemy.direction = (point - _enemy.Position()).XZ().Normalized();
}

void EnemyMovement::UpdateFacing() {
  const bool hasPath = _enemy.agent->HasPath();
  // Nobody runs on the spot.
  const bool getsOn = !_enemy.agent->IsStopped() && _enemy.agent->HeldUpFor() < kPatience;
  _enemy.SetAnimatorBool("isRunning", hasPath && !HasArrived() && getsOn);
  Vector2& direction = _enemy.direction;
  if (hasPath) direction = (_enemy.agent->SteeringTarget() - _enemy.Position()).Normalized().XZ();

  // A direction of (0.9, 0.3) snaps to (1, 0), and (0.8, 0.6) to (1, 1), a diagonal.
  const Vector3 ahead(Snapped(direction.x), 0, Snapped(direction.y));
  // Without a direction the enemy keeps its last facing.
  if (ahead == Vector3()) return;
  if (const Ref<SceneObject> turned = _enemy.rotatedTransform; turned && turned->Forward() != ahead.Normalized())
    turned->SetForward(ahead.Normalized());
  _enemy.SetAnimatorFloat("xDirAbs", std::abs(ahead.x));
  _enemy.SetAnimatorFloat("zDir", ahead.z);
  // Close to straight up or down the sprite keeps its side, so slight swerves don't flip it back
  // and forth.
  if (_enemy._charVisual && _enemy._isVisualFlippable && std::abs(direction.x) > 0.1f)
    _enemy._charVisual->SetLocalScale({direction.x > 0 ? -1.0f : 1.0f, 1, 1});
}

// Pushes.

void EnemyMovement::SetVelocity(const Vector3& velocity) {
  // An enabled agent gets the sum later through ApplyVelocity; a body gets its velocity at once,
  // replacing the old one.
  if (_enemy.agent->IsEnabled())
    _velocity = _velocity.value_or(Vector3()) + velocity;
  else if (const Ref<Rigidbody> body = _enemy.Find<Rigidbody>())
    body->SetVelocity(velocity);
}

void EnemyMovement::ApplyVelocity() {
  if (_velocity && _enemy.agent->IsOnNavMesh()) _enemy.agent->SetVelocity(*_velocity);
  // Cleared even when the enemy is off the mesh, so that an old push can't strike after it
  // returns.
  _velocity.reset();
}

void EnemyMovement::Knockback(const Vector3& speed) {
  // A new knockback replaces the one under way, and a zero speed just stops it.
  _kbCoroutine.Stop();
  if (speed == Vector3()) return;
  _enemy.agent->ResetPath();
  _kbCoroutine = _enemy.StartRoutine(Slide(speed.XZ()));
}

Routine EnemyMovement::Slide(Vector2 speed) {
  const float least = _enemy.minVelocityReduction;
  // Even a weak push lasts one frame, because the speed is compared with the least after the wait.
  do {
    speed = KnockbackComponent::Fade(speed, least);
    _velocity = _velocity.value_or(Vector3()) + Vector3(speed.x, 0, speed.y);
    co_await NextFrame();
  } while (speed.Length() > least);
}

// On and off the floor.

void EnemyMovement::ToggleWalkmapAgent(bool isOn) {
  if (_enemy.IsMirror()) return;
  _enemy.agent->SetEnabled(isOn);
  // Kinematic while the agent is on, so that physics and the agent don't both move the enemy.
  if (const Ref<Rigidbody> body = _enemy.Find<Rigidbody>()) body->SetIsKinematic(isOn);
}

void EnemyMovement::SetWalkmapAgentPos(Vector3 position) { _enemy.agent->Warp(position); }

void EnemyMovement::AdjustAgentPosition(float reach) {
  // With no mesh within reach the enemy stays where it is.
  if (const NavMeshHit nearest = NavMesh::SamplePosition(_enemy.Position(), reach))
    _enemy.agent->Warp(nearest.position);
}

void EnemyMovement::DetectAirborne() {
  // With colliderWidth 0.5 the sphere has radius 0.49 and its centre 0.51 up, so its lowest point
  // starts 0.02 above the enemy's position and sweeps to 0.26 below it.
  const bool isGrounded =
      static_cast<bool>(Physics::SphereCast(_enemy.Position() + Vector3::Up() * (colliderWidth + 0.01f),
                                            colliderWidth - 0.01f, Vector3::Down(), 0.28f, LayerMask::Of({"Ground"})));
  ToggleWalkmapAgent(isGrounded);
  // Compares with the last result, so the warp happens on landing and not on every grounded check.
  // isAirborne must be updated after it.
  if (isGrounded && isAirborne) AdjustAgentPosition();
  isAirborne = !isGrounded;
}

void EnemyMovement::SetTileBlockade(bool isBlocking) {
  // Built at the first blocking and switched on and off from then on. The centre at half the
  // height stands the box on the floor.
  if (isBlocking && !currentTileBlockade) {
    const Vector3 size(3, 3, 3), center(0, 1.5f, 0);
    currentTileBlockade = NewObject("Blockade", &_enemy.GetObject());
    const Ref<NavMeshObstacle> obstacle = currentTileBlockade->Add<NavMeshObstacle>();
    obstacle->SetSize(size);
    obstacle->SetCenter(center);
    const Ref<BoxCollider> box = currentTileBlockade->Add<BoxCollider>();
    box->SetSize(size);
    box->SetCenter(center);
  }
  if (currentTileBlockade) currentTileBlockade->SetActive(isBlocking);
  if (_enemy.IsMirror()) return;
  // While the blockade stands in for the enemy, its own collider and agent are off.
  _enemy.SetColliderEnabled(!isBlocking);
  _enemy.agent->SetEnabled(!isBlocking);
  if (const Ref<Rigidbody> body = _enemy.Find<Rigidbody>()) {
    body->SetIsKinematic(true);
    body->SetMass(isBlocking ? 1000 : 1);
  }
}

bool EnemyMovement::IsBlockingTile() const { return currentTileBlockade && currentTileBlockade->IsActiveSelf(); }

void EnemyMovement::TakeOff(Activity& flight) {
  _enemy.agent->SetEnabled(false);
  flight.AtEnd({&_enemy, [this] { BackOnFeet(); }});
}

Routine EnemyMovement::JumpTo(Vector3 target) {
  // TakeOff must come first, as an enabled agent would hold the enemy to the mesh during the arc.
  AirborneComponent::ApplyTargetedToss(&_enemy.GetObject(), target, false);
  while (_enemy.Find<AirborneComponent>()->IsEnabled()) co_await NextFrame();
}

void EnemyMovement::BackOnFeet() {
  // An enabled agent means the enemy is already back, so a second call changes nothing.
  if (_enemy.agent->IsEnabled()) return;
  AirborneComponent::ClearAirborneOn(&_enemy.GetObject());
  if (const Ref<Rigidbody> body = _enemy.Find<Rigidbody>()) body->SetUseGravity(true);
  ToggleWalkmapAgent(true);
  AdjustAgentPosition();
  _enemy.SetColliderEnabled(true);
}

}  // namespace gearlock
