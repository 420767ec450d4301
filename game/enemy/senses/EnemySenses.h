#pragma once
#include "game/enemy/senses/EnemyTarget.h"
#include "game/gameplay/damage/IEnemyTarget.h"

namespace gearlock {

class EnemyBehaviour;

/// An enemy's grudges. The hero with the highest aggro above 0 is its target; of equals, the one known longest.
class EnemySenses : public Record {
 public:
  explicit EnemySenses(EnemyBehaviour& enemy) : _enemy(enemy) {}

  /// Every hero starts at 0.
  void SetupInitialAgro();
  /// Ignores a target that the enemy doesn't know.
  void IncreaseAggro(Ref<IEnemyTarget> target, float amount);
  void NoticeCharacter(Ref<IEnemyTarget> target) { IncreaseAggro(target, 1); }
  void ResetAggro(Ref<IEnemyTarget> target);
  void ResetAllAggro();
  void AggroNewTarget(Ref<IEnemyTarget> target);
  void DeactivateAggroSystem();
  /// The enemy sets off only when the same hero wins twice running.
  void CalculateAggroTarget();

  /// Wanders off when a second has passed without a target.
  Routine LostTargetCoroutine();
  /// Turns to the previous target again once the present one is gone.
  Routine RedirectAfterObstacleDestruction(Ref<IEnemyTarget> previous);

 private:
  EnemyBehaviour& _enemy;
  Map<Ref<IEnemyTarget>, float> aggroTable;
};

}  // namespace gearlock
