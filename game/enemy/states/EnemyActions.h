#pragma once
#include "game/enemy/states/EnemyState.h"
#include "game/gameplay/damage/Damage.h"

namespace engine {
class AnimationClip;
}

namespace gearlock {

class CharacterSet;
class ConveyorBeltSet;
class ProjectileScrapSet;

// The head of every kind of action; its fields follow.
#define ENEMY_ACTION(Kind)        \
  ENGINE_CLASS(Kind, EnemyAction) \
 public:                          \
  void Act(EnemyBehaviour& enemy) override;

// clang-format off

// Choosing a target. Without a candidate the target is cleared.
class EBAFindNearestChar : public EnemyAction { ENEMY_ACTION(EBAFindNearestChar) Ref<CharacterSet> characterSet; };
class EBAFindNearestScrap : public EnemyAction { ENEMY_ACTION(EBAFindNearestScrap) Ref<ProjectileScrapSet> scrapSet; };
class EBAFindNearestConveyor : public EnemyAction {
  ENEMY_ACTION(EBAFindNearestConveyor)
  Ref<ConveyorBeltSet> conveyorSet;
  float chanceToPrioritizeConnected = 0;
};

// Moving.
class EBAChaseTarget : public EnemyAction { ENEMY_ACTION(EBAChaseTarget) Ref<EnemyAction> onTargetInvalid; };
/// Sets off for a free cell nearby.
class EBARoaming : public EnemyAction { ENEMY_ACTION(EBARoaming) };
/// Every frame: runs from one free cell to the next.
class EBAFleeing : public EnemyAction { ENEMY_ACTION(EBAFleeing) };
class EBAStopMoving : public EnemyAction { ENEMY_ACTION(EBAStopMoving) };
class EBABlockCurrentTile : public EnemyAction { ENEMY_ACTION(EBABlockCurrentTile) bool isBlocking = false; };
class EBASetSpeed : public EnemyAction {
  ENEMY_ACTION(EBASetSpeed)
  bool isUsingAbsolute = false;
  std::string variableName;  // one of the enemy's float values
  float absoluteSpeed = 0;
};
/// Ends with the signal "Landing".
class EBALeapToRandomPos : public EnemyAction {
  ENEMY_ACTION(EBALeapToRandomPos)
  std::string animatorBoolName;  // set during the leap
  float distance = 0;

 private:
  Routine Leap(Ref<EnemyBehaviour> enemy);
};

// Attacking.
class EBAAttackChar : public EnemyAction {
  ENEMY_ACTION(EBAAttackChar)
  DamageSourceType damageType = DamageSourceType::Normal;
};
/// A swing during whose action the enemy shoots onto its target.
class EBALeapAttackToConveyor : public EnemyAction {
  ENEMY_ACTION(EBALeapAttackToConveyor)
  DamageSourceType damageType = DamageSourceType::Heavy;

 private:
  Routine Dash(Ref<EnemyBehaviour> enemy);
};
/// Announces an attack that has no wind-up of its own.
class EBAWarn : public EnemyAction { ENEMY_ACTION(EBAWarn) };
/// The enemy's pause after an attack. Ends with the signal "Chase" or "Wander".
class EBAPauseAfterAttack : public EnemyAction { ENEMY_ACTION(EBAPauseAfterAttack) };
class EBAAttackInterupt : public EnemyAction { ENEMY_ACTION(EBAAttackInterupt) };
/// Ends with the signal "ExitState".
class EBAAbsorbNearbyScrap : public EnemyAction { ENEMY_ACTION(EBAAbsorbNearbyScrap) };

// Being hit.
class EBAStagger : public EnemyAction { ENEMY_ACTION(EBAStagger) };
class EBADie : public EnemyAction { ENEMY_ACTION(EBADie) };

// Animation.
class EBASetAnimation : public EnemyAction {
  ENEMY_ACTION(EBASetAnimation)
  bool isLooping = false;
  Ref<AnimationClip> clipUsed;  // without one, the rig's own
};
class EBASetAnimationClear : public EnemyAction { ENEMY_ACTION(EBASetAnimationClear) };
class EBASetAnimatorBool : public EnemyAction {
  ENEMY_ACTION(EBASetAnimatorBool)
  std::string paramName;
  bool value = false;
};

// clang-format on
#undef ENEMY_ACTION

}  // namespace gearlock
