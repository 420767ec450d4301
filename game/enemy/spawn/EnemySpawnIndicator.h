#pragma once
#include "game/core/Core.h"

namespace engine {
class Image;
}

namespace gearlock {

/// Marks the cell on which a boarder will land, and counts down to its take-off.
class EnemySpawnIndicator : public Component {
  ENGINE_CLASS(EnemySpawnIndicator, Component)

 public:
  void StartDisplaySpawnDelay(float seconds);
  float Seconds() const { return _seconds; }

 private:
  Routine CountDown(float seconds);

  Ref<Image> fillImage;
  Ref<SceneObject> monsterIconParent;

  float _seconds = 0;
};

}  // namespace gearlock
