#pragma once
#include "game/core/Core.h"

namespace gearlock {

class EnemyBehaviour;

/// An enemy walks up to the nearest belt, jumps onto it and throws it across the floor.
class ConveyorRaid : public Record {
 public:
  explicit ConveyorRaid(EnemyBehaviour& enemy) : _enemy(enemy) {}

  /// Ends with the signal "Attack" and the number of a variation, or with "Stop".
  Routine ChasingConveyorCorout();
  /// The target, where the enemy has just landed. False when it isn't there any more.
  bool ThrowConveyorByJump();

 private:
  Routine Approach(float range);
  Routine DestroyObstaclesBlockingDestination(float range);
  void TurnOnNearestObstacle();
  bool HasTarget() const;
  bool IsWithin(float range) const;

  EnemyBehaviour& _enemy;
};

}  // namespace gearlock
