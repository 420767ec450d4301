#pragma once
#include "engine/scene/SceneObject.h"

namespace gearlock {

/// Something that enemies can go after.
class IEnemyTarget {
 public:
  virtual ~IEnemyTarget() = default;
  virtual engine::Ref<engine::SceneObject> GetTransform() = 0;
};

}  // namespace gearlock
