#pragma once
#include "game/core/Core.h"

namespace gearlock {

class EnemyBehaviour;

/// A leap in an arc of fixed duration.
class EnemyLeapBehaviour : public Component {
  ENGINE_CLASS(EnemyLeapBehaviour, Component)

 public:
  /// Moves `leapingTransform`, or else the origin. An origin is off the mesh meanwhile.
  Routine LeapTo(Vector3 target, Ref<EnemyBehaviour> origin, Ref<SceneObject> leapingTransform = {});
  /// Called at the top of the arc.
  void SetOnFalling(Callback<void()> callback) { onFalling = std::move(callback); }

 private:
  float leapDuration = 1;
  float maxHeight = 5;  // above the mean height of both ends
  Callback<void()> onFalling;
};

}  // namespace gearlock
