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

/// What an enemy does in the state "SpecialAttacking".
class ICustomEnemyAttack : public virtual ICustomEnemyBehaviour {
 public:
  /// The target may be none.
  virtual Routine Attack(Ref<CharacterView> target, Ref<EnemyBehaviour> attacker) = 0;
  /// Called whenever the state is left, also after a whole attack: undoes what the attack has left on the enemy.
  virtual void ExitAbruptly() {}
};

/// A boss has no floating health bar.
class IBossBehaviour : public virtual ICustomEnemyBehaviour {};

}  // namespace gearlock
