#pragma once
#include "game/core/Core.h"

namespace gearlock {

class CharacterView;
class EnemyBehaviour;

/// The part of an enemy that makes it a species.
class ICustomEnemyBehaviour {
 public:
  virtual ~ICustomEnemyBehaviour() = default;
  virtual Ref<SceneObject> GetGameObject() = 0;
};

/// What an enemy does in a state whose name begins with "SpecialAttacking".
class ICustomEnemyAttack : public virtual ICustomEnemyBehaviour {
 public:
  /// The target may be none. A hit or the like may stop the routine at any wait, so whatever it changes for a
  /// while belongs to the attacker's InState(), or to an Activity of its own if it ends sooner.
  virtual Routine Attack(Ref<CharacterView> target, Ref<EnemyBehaviour> attacker) = 0;
  /// Called whenever that state is left, after the routine has ended.
  virtual void ExitAbruptly() {}
};

/// A boss has no floating health bar.
class IBossBehaviour : public virtual ICustomEnemyBehaviour {};

}  // namespace gearlock
