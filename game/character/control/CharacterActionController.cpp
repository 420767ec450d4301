#include "game/character/control/CharacterActionController.h"

#include "engine/animation/Animator.h"
#include "engine/math/Scalar.h"
#include "engine/navigation/NavMesh.h"
#include "engine/navigation/NavMeshAgent.h"
#include "engine/object/Describe.h"
#include "game/character/control/IMotionHandler.h"
#include "game/gameplay/grab/HelpingHandComponent.h"

namespace gearlock {

DESCRIBE(CharacterActionController) {
  FIELDS(visual, rotatedTransform, helpingHand, direction);
  REQUIRED(visual, rotatedTransform);
  OPERATIONS(CommandLookAt, CommandFollow, ContinueHaltedAutoCommand, CommandHelpingHand);
}

namespace {

constexpr float FALLBACK_TIMER = 5;  // seconds

/// On the border between two sectors the later one counts.
Vector2 SnapToEighth(const Vector2& facing) {
  constexpr Vector2 kSectors[] = {{1, 0}, {1, 1}, {0, 1}, {-1, 1}, {-1, 0}, {-1, -1}, {0, -1}, {1, -1}};
  const float angle = std::atan2(facing.y, facing.x) * RadiansToDegrees;
  int sector = 7;
  while (sector > 0 && std::abs(DeltaAngle(angle, 45.0f * sector)) > 22.5f) --sector;
  return kSectors[sector];
}

}  // namespace

void CharacterActionController::OnStart() {
  if (const Ref<NavMeshAgent> agent = Agent()) agent->SetUpdateRotation(false);
}

Vector2 CharacterActionController::GetDirection() const {
  const Ref<IMotionHandler> actor = Find<IMotionHandler>();
  return actor ? actor->GetDirection() : direction;
}

void CharacterActionController::SetDirection(Vector2 newDirection) {
  if (const Ref<IMotionHandler> actor = Find<IMotionHandler>())
    actor->SetDirection(newDirection);
  else
    direction = newDirection;
}

void CharacterActionController::ManageVisualRotation() {
  if (isRotationLocked) return;
  const Vector2 facing = GetDirection(), snapped = SnapToEighth(facing);
  SetAnimatorFloat("xDirAbs", std::abs(snapped.x));
  SetAnimatorFloat("zDir", snapped.y);
  const Vector3 scale = visual->LocalScale();
  visual->SetLocalScale({facing.x > 0.1f ? -1.0f : 1.0f, scale.y, scale.z});
  rotatedTransform->SetRotation(Quaternion::LookRotation({snapped.x, 0, snapped.y}));
}

void CharacterActionController::SetAnimatorFloat(const std::string& name, float value) {
  if (const Ref<Animator> animator = visual->FindBelow<Animator>(true)) animator->SetFloat(name, value);
}

void CharacterActionController::CommandLookAt(Vector2 way) {
  SetDirection(way.Normalized());
  ManageVisualRotation();
}

void CharacterActionController::CommandMoveTo(Vector3 destination, Callback<void()> onComplete, float speedMod) {
  constexpr float kReach = 5;
  if (autoCoroutine.IsRunning()) {
    autoCoroutine.Stop();
    End();
  }
  if (!GetObject().IsActiveInHierarchy()) return;
  if (const NavMeshHit nearest = NavMesh::SamplePosition(destination, kReach)) destination = nearest.position;
  autoOnCompleteAction = std::move(onComplete);
  Begin(Move(destination), speedMod);
}

void CharacterActionController::CommandFollow(Ref<SceneObject> target, float speedMod) {
  if (autoCoroutine.IsRunning()) {
    autoCoroutine.Stop();
    End();
  }
  autoFollowedObject = target;
  Begin(Follow(), speedMod);
}

void CharacterActionController::ContinueHaltedAutoCommand() {
  if (autoDestination)
    Begin(Move(*autoDestination), autoSpeedModifier);
  else if (isAutoFollowing)
    Begin(Follow(), autoSpeedModifier);
}

void CharacterActionController::Begin(Routine command, float speedMod) {
  autoCoroutine.Stop();
  SetSpeedModifier(speedMod);
  interruptSignal = false;
  _standstill = 0;
  _lastPosition = Position();
  autoCoroutine = command;
  StartRoutine(command);
}

Routine CharacterActionController::Move(Vector3 destination) {
  while (!CanWalk()) {
    co_await NextFrame();
    if (GivesUp()) co_return End();
  }
  Agent()->SetDestination(destination);
  autoDestination = destination;
  isControlledExternally = true;
  onMove();
  while (!HasArrived() && !GivesUp()) {
    const Vector3 facing = (Agent()->SteeringTarget() - Position()).Normalized();
    Face(facing);
    SetAnimatorFloat("xSpeed", facing.x);
    SetAnimatorFloat("zSpeed", facing.z);
    SetAnimatorFloat("walkBlend", 1);
    SetAnimatorBool("isRunning", true);
    co_await NextFrame();
  }
  End();
}

Routine CharacterActionController::Follow() {
  constexpr float kDistance = 2, kLeastSpeed = 0.1f;
  if (!CanWalk()) co_return End();
  Agent()->SetStoppingDistance(kDistance);
  isAutoFollowing = isControlledExternally = true;
  onMove();
  while (isAutoFollowing && autoFollowedObject && !GivesUp()) {
    Agent()->SetDestination(autoFollowedObject->Position());
    co_await NextFrame();
    if (Agent()->Velocity().Length() > kLeastSpeed) {
      onMove();
      Face(Agent()->Velocity());
    } else {
      onStop();
    }
  }
  End();
}

void CharacterActionController::Face(const Vector3& way) {
  if (const Vector2 onFloor{way.x, way.z}; onFloor != Vector2()) CommandLookAt(onFloor);
}

bool CharacterActionController::GivesUp() {
  if (std::exchange(_lastPosition, Position()) == Position()) _standstill += Time::Delta();
  return interruptSignal || _standstill >= FALLBACK_TIMER;
}

void CharacterActionController::End() {
  if (CanWalk()) Agent()->ResetPath();
  if (std::exchange(isAutoFollowing, false)) Agent()->SetStoppingDistance(0);
  SetSpeedModifier(1);
  SetAnimatorBool("isRunning", false);
  autoCoroutine = {};
  autoDestination.reset();
  isControlledExternally = interruptSignal = false;
  onStop();
  std::exchange(autoOnCompleteAction, {})();
}

void CharacterActionController::CommandHelpingHand() {
  constexpr float kSeconds = 3;
  if (helpingHand) helpingHand->TimedActivation(kSeconds);
  onHelpingHand();
}

}  // namespace gearlock
