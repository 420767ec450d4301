#pragma once
#include "game/core/Core.h"

namespace gearlock {

ENGINE_ENUM(ObjectLimiterType, conveyorBelt, spawnedItem);

/// Counts belts or spawned items, as content tells it, and knows when there are too many.
class ObjectSpawnLimiter : public Component {
  ENGINE_CLASS(ObjectSpawnLimiter, Component)

 public:
  void Increment() { ++currentObjectCount; }
  void Decrement() { --currentObjectCount; }
  bool IsLimitReached() const;

  ObjectLimiterType limiterType = ObjectLimiterType::conveyorBelt;
  int currentObjectCount = 0;
};

}  // namespace gearlock
