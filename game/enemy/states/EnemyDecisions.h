#pragma once
#include "game/enemy/states/EnemyState.h"

namespace gearlock {

class CharacterSet;
class ProjectileScrapSet;

// The head of every kind of decision; its fields follow.
#define ENEMY_DECISION(Kind)        \
  ENGINE_CLASS(Kind, EnemyDecision) \
 public:                            \
  bool Decide(EnemyBehaviour& enemy) override;

// clang-format off
class EBDAttackFinished : public EnemyDecision { ENEMY_DECISION(EBDAttackFinished) };
class EBDRoamingFinished : public EnemyDecision { ENEMY_DECISION(EBDRoamingFinished) };
/// Of whatever type the target is.
class EBDTargetCharInAttackRange : public EnemyDecision { ENEMY_DECISION(EBDTargetCharInAttackRange) };
class EBDCharInDetectionRange : public EnemyDecision {
  ENEMY_DECISION(EBDCharInDetectionRange)
  Ref<CharacterSet> characterSet;
};
class EBDHealthBelowPercentage : public EnemyDecision {
  ENEMY_DECISION(EBDHealthBelowPercentage)
  float percentageThreshold = 0;  // a share of 1, included
};
class EBDIsScrapOnGround : public EnemyDecision {
  ENEMY_DECISION(EBDIsScrapOnGround)
  Ref<ProjectileScrapSet> onGroundScrapSet;
};
/// Since the state was entered: `comparator` seconds, or one of the enemy's float values.
class EBDTimeElapsed : public EnemyDecision {
  ENEMY_DECISION(EBDTimeElapsed)
  bool usingAbsoluteValue = false;
  std::string enemyFloatValue;
  float comparator = 0;
};
// clang-format on
#undef ENEMY_DECISION

}  // namespace gearlock
