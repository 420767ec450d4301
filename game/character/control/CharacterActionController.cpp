#include "game/character/control/CharacterActionController.h"

#include "engine/animation/Animator.h"
#include "game/character/control/IMotionHandler.h"

namespace gearlock {

DESCRIBE(CharacterActionController) {
  FIELDS(visual, rotatedTransform, _externalActions, direction, autoMoveSpeed);
  OPERATIONS(SetRotationLock);
}

namespace {

/// On the border between two sectors the later one counts.
Vector2 SnapToEighth(const Vector2& facing) {
  constexpr Vector2 kSectors[] = {{1, 0}, {1, 1}, {0, 1}, {-1, 1}, {-1, 0}, {-1, -1}, {0, -1}, {1, -1}};
  const float angle = std::atan2(facing.y, facing.x) * RadiansToDegrees;
  int sector = 7;
  while (sector > 0 && std::abs(DeltaAngle(angle, 45.0f * sector)) > 22.5f) --sector;
  return kSectors[sector];
}

}  // namespace

Vector2 CharacterActionController::GetDirection() const {
  const Ref<IMotionHandler> actor = Find<IMotionHandler>();
  return actor ? actor->GetDirection() : direction;
}

void CharacterActionController::ManageVisualRotation() {
  if (isRotationLocked) return;
  const Vector2 facing = GetDirection(), snapped = SnapToEighth(facing);
  if (const Ref<Animator> animator = visual->FindBelow<Animator>(true)) {
    animator->SetFloat("xDirAbs", std::abs(snapped.x));
    animator->SetFloat("zDir", snapped.y);
  }
  const Vector3 scale = visual->LocalScale();
  visual->SetLocalScale({facing.x > 0.1f ? -1.0f : 1.0f, scale.y, scale.z});
  rotatedTransform->SetRotation(Quaternion::LookRotation({snapped.x, 0, snapped.y}));
}

void CharacterActionController::SetExternalAction(CharacterExternalAction action, Action call) {
  if (_externalActions.Contains(action)) extActionCalls.Set(action, std::move(call));
}

void CharacterActionController::CommandExternalAction(CharacterExternalAction action, Callback<void()> onComplete) {
  if (const Action call = extActionCalls.Get(action)) StartRoutine(Perform(call(), std::move(onComplete)));
}

Routine CharacterActionController::Perform(Routine action, Callback<void()> onComplete) {
  co_await action;
  onComplete();
}

}  // namespace gearlock
