/*
 * Copies the chosen coordinates of the target in each late update and keeps its own for the rest.
 */
#include "game/core/util/Follow.h"

namespace gearlock {

DESCRIBE(Follow) {
  FIELDS(_target, _followX, _followY, _followZ);
  OPERATIONS(FollowTarget, UpdateX, UpdateY, UpdateZ, SetFollowX, SetFollowY, SetFollowZ);
}

void Follow::FollowTarget() {
  if (!_target) return;
  const Vector3 own = Position(), target = _target->Position();
  // With own (1, 2, 3), target (4, 5, 6) and only x and z followed, the result is (4, 2, 6).
  SetPosition({_followX ? target.x : own.x, _followY ? target.y : own.y, _followZ ? target.z : own.z});
}

void Follow::Take(float Vector3::* axis, const SceneObject& target) {
  Vector3 position = Position();
  position.*axis = target.Position().*axis;
  SetPosition(position);
}

}  // namespace gearlock
