#pragma once
#include <optional>

#include "game/core/Core.h"
#include "game/gameplay/damage/Damage.h"

namespace gearlock {

class EnemyBehaviour;
class ICustomEnemyAttack;

struct EnemyAttackData {
  int atkIdx = 0;            // appended to the signal "Attack"
  float atkProbability = 0;  // a weight
  float atkRange = 0;
  ENGINE_STRUCT(EnemyAttackData, atkIdx, atkProbability, atkRange)
};

/// How an enemy strikes: the warning, the blow of its weapon or the attack of its species, and the pause after it.
class EnemyAttacks : public Record {
 public:
  explicit EnemyAttacks(EnemyBehaviour& enemy) : _enemy(enemy) {}

  /// The sign and the call that announce an attack; the mirror repeats them.
  void ShowWarning();
  int WarningCount() const { return _warningCount; }
  /// Warns, then swings the weapon.
  void Swing(DamageSourceType type);
  void SpecialAttack();
  /// The weapon calls it too, however its swing ends.
  void Finish();
  Routine Leap();
  /// Leads through states and ends with "Chase" or "Wander".
  void PauseAfterAttack();
  float GetPostAttackDelay() const;
  bool IsBetweenAttacks() const { return isBetweenAttacks; }
  /// The variation that comes next, if there are any.
  std::optional<EnemyAttackData> GetAttackIdx();

  bool isAttacking = false;  // while its weapon swings

 private:
  Routine RunSpecialAttack(Ref<ICustomEnemyAttack> attack);
  Routine InterAttackDelay(float seconds);

  EnemyBehaviour& _enemy;
  int currentAttackVariationId = 0;
  int _warningCount = 0;
  bool isBetweenAttacks = false;
};

}  // namespace gearlock
