/*
 * Compares a running count with the limit that GlobalConstant holds for its type; with a limit of
 * 3, a count of 3 already reaches it.
 */
#include "game/presentation/effects/ObjectSpawnLimiter.h"

#include "game/data/registry/GlobalConstant.h"

namespace gearlock {

DESCRIBE(ObjectSpawnLimiter) {
  FIELDS(limiterType, currentObjectCount);
  OPERATIONS(Increment, Decrement);
}

bool ObjectSpawnLimiter::IsLimitReached() const {
  switch (limiterType) {
    case ObjectLimiterType::conveyorBelt:
      return currentObjectCount >= GlobalConstant::instance()->maxConcurrentConveyorBelt;
    case ObjectLimiterType::spawnedItem:
      return currentObjectCount >= GlobalConstant::instance()->maxConcurrentSpawnedItem;
  }
  // A type outside the cases above has no limit.
  return false;
}

}  // namespace gearlock
