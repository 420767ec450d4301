/*
 * Answers yes-or-no questions about one enemy, which state transitions combine. Each answer is
 * worked out anew from the enemy's parts or from a shared set, and Decide itself stores nothing.
 */
#include "game/enemy/states/EnemyDecisions.h"

#include "engine/navigation/NavMeshAgent.h"
#include "game/data/registry/CharacterSet.h"
#include "game/data/registry/ProjectileScrapSet.h"
#include "game/enemy/EnemyBehaviour.h"

namespace gearlock {

DESCRIBE(EBDAttackFinished) {}
bool EBDAttackFinished::Decide(EnemyBehaviour& enemy) { return !enemy.attacks->isAttacking; }

DESCRIBE(EBDRoamingFinished) {}
bool EBDRoamingFinished::Decide(EnemyBehaviour& enemy) {
  // Arriving is not enough: the agent must also have given up its path and stand exactly still.
  return enemy.movement->HasArrived() && !enemy.agent->HasPath() && enemy.agent->Velocity() == Vector3();
}

DESCRIBE(EBDTargetCharInAttackRange) {}
bool EBDTargetCharInAttackRange::Decide(EnemyBehaviour& enemy) {
  const Ref<SceneObject> target = enemy.currentTarget.targetTransform();
  // A missing target fails before its position is read. A distance equal to attackRange counts as
  // inside, and an unset extra condition counts as met.
  return target && Distance(target->Position(), enemy.Position()) <= enemy.attackRange &&
         (!enemy.extraRangeCondition || enemy.extraRangeCondition());
}

DESCRIBE(EBDCharInDetectionRange) {
  FIELDS(characterSet);
  REQUIRED(characterSet);
}
bool EBDCharInDetectionRange::Decide(EnemyBehaviour& enemy) {
  return characterSet->GetNearestCharacterDistanceFrom(enemy.Position()) <= enemy.detectionRange;
}

DESCRIBE(EBDHealthBelowPercentage) { FIELDS(percentageThreshold); }
bool EBDHealthBelowPercentage::Decide(EnemyBehaviour& enemy) {
  return enemy.health->GetHealthPercentage() <= percentageThreshold;
}

DESCRIBE(EBDIsScrapOnGround) {
  FIELDS(onGroundScrapSet);
  REQUIRED(onGroundScrapSet);
}
bool EBDIsScrapOnGround::Decide(EnemyBehaviour&) { return onGroundScrapSet->ScrapCount() > 0; }

DESCRIBE(EBDTimeElapsed) { FIELDS(usingAbsoluteValue, enemyFloatValue, comparator); }
bool EBDTimeElapsed::Decide(EnemyBehaviour& enemy) {
  // Stays true once reached: with a comparator of 2 it holds at 2.0 seconds and later.
  return enemy.timeElapsedOnState >= (usingAbsoluteValue ? comparator : enemy.GetFloatValue(enemyFloatValue));
}

}  // namespace gearlock
