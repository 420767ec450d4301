#pragma once
#include <optional>

#include "game/core/Core.h"
#include "game/gameplay/damage/Damage.h"

namespace gearlock {

class EnemyBehaviour;

/// An enemy's health, and what hits do to it.
class EnemyHealth : public Record {
 public:
  explicit EnemyHealth(EnemyBehaviour& enemy) : _enemy(enemy) {}

  int GetHealth() const { return health; }
  /// Scaled by the battle's effects and the difficulty.
  int GetMaxHealth() const;
  float GetHealthPercentage();
  void InitializeHealth() { health = GetMaxHealth(); }
  /// For this life, and with full health.
  void SetMaxHealth(int value);
  void AddMaxHealth(int amount);
  /// Up to the unscaled maximum.
  void Heal(int amount);
  /// On a mirror: the host's word, whatever this peer's effects and difficulty are.
  void FollowHost(int current, int max, bool repelsPunches);

  DamageHitInfo TakeHit(int damage, Ref<IDamageSource> attacker);
  DamageHitInfo Damage(int damage, DamageSourceType type);

  // Its armour.
  int GetReducedDamage(int damage, DamageSourceType type) const;
  Vector3 GetReducedKnockback(DamageSourceType type, const Vector3& speed) const;
  bool IsArmorStaggerable(DamageSourceType type) const;
  /// It takes all of them, or stuns whoever punches it.
  bool RepelsPunches() const;

 private:
  void Resent(const Ref<SceneObject>& attacker);

  EnemyBehaviour& _enemy;
  int health = 0;
  std::optional<int> _hostMax;
  bool _hostRepelsPunches = false;
};

}  // namespace gearlock
