#pragma once
#include "game/core/Core.h"

namespace gearlock {

/// Keeps its object with a target along the chosen world axes.
class Follow : public Component {
  ENGINE_CLASS(Follow, Component)

 public:
  void FollowTarget();
  // Take one coordinate from another object, once.
  void UpdateX(Ref<SceneObject> target) { Take(&Vector3::x, *target); }
  void UpdateY(Ref<SceneObject> target) { Take(&Vector3::y, *target); }
  void UpdateZ(Ref<SceneObject> target) { Take(&Vector3::z, *target); }
  void SetFollowX(bool isFollow) { _followX = isFollow; }
  void SetFollowY(bool isFollow) { _followY = isFollow; }
  void SetFollowZ(bool isFollow) { _followZ = isFollow; }

 private:
  void OnLateUpdate() override { FollowTarget(); }
  void Take(float Vector3::* axis, const SceneObject& target);

  Ref<SceneObject> _target;
  bool _followX = false, _followY = false, _followZ = false;
};

}  // namespace gearlock
