#pragma once
#include "engine/scene/SceneObject.h"

namespace gearlock {

/// Something that enemies can go after.
/// Unfinished: no enemy looks for targets yet.
class IEnemyTarget {
 public:
  virtual ~IEnemyTarget() = default;
  virtual engine::Ref<engine::SceneObject> GetTransform() = 0;
};

}  // namespace gearlock
