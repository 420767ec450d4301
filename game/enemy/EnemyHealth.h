#pragma once
#include "game/core/Core.h"
#include "game/gameplay/damage/Damage.h"

namespace gearlock {

class EnemyBehaviour;
class SuperArmor;

/// An enemy's health, what hits do to it, and the armour and look of a boss.
class EnemyHealth {
 public:
  explicit EnemyHealth(EnemyBehaviour& enemy) : _enemy(enemy) {}

  int Current() const { return health; }
  /// Scaled by the battle's effects and the difficulty.
  int Max() const;
  float Percentage();
  void Fill() { health = Max(); }
  /// Up to the unscaled maximum.
  void Heal(int amount);
  /// On a mirror: the host's word, whatever this peer's effects and difficulty are.
  void FollowHost(int current, int max, bool repelsPunches);
  /// Its armour takes all of them, or stuns whoever punches it.
  bool RepelsPunches() const;

  DamageHitInfo TakeHit(int damage, Ref<IDamageSource> attacker);
  DamageHitInfo Damage(int damage, DamageSourceType type);
  void SetAsBoss(bool isBoss);

 private:
  void Resent(const Ref<SceneObject>& attacker);

  EnemyBehaviour& _enemy;
  int health = 0;
  std::optional<int> _hostMax;
  bool _hostRepelsPunches = false;
  Ref<SuperArmor> bossSuperArmor;
};

}  // namespace gearlock
