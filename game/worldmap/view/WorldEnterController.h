#pragma once
#include "game/core/Core.h"

namespace engine {
class Camera;
}  // namespace engine

namespace gearlock {

class GameEvent;

/// A journey's first seconds: an animated rig carries the tank out of its base, seen through a camera of its own.
class WorldEnterController : public Component {
  ENGINE_CLASS(WorldEnterController, Component)

 public:
  /// Whoever comes too late to see it finds the tank on the road.
  void StartAnimation();

 private:
  Routine Animate();

  Ref<SceneObject> _rig;         // inactive; its animator plays by itself, and ends with the mount at the rig's place
  Ref<SceneObject> _tankParent;  // the mount
  Ref<Camera> _animationCamera;
  float _animationDuration = 5, _cameraMoveBackDuration = 0.3f;
  Ref<GameEvent> _finishedEventTrigger;
};

}  // namespace gearlock
