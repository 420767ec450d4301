#pragma once
#include "game/core/Core.h"
#include "game/gameplay/damage/Damage.h"

namespace gearlock {

class CharacterView;

/// How a hero takes blows, goes down and gets up again.
class CharacterHealth : public Record {
 public:
  explicit CharacterHealth(Ref<CharacterView> hero) : _hero(hero) {}

  int maxHealth() const;
  void SetMaxHealth(int value);
  int currentHealth() const;
  /// Ignored while the player's character variable is not `Deathable`.
  void SetCurrentHealth(int value);
  void Heal(int amount);

  /// Staggers and knocks the item away. Health falls only for a hero who is stunned by ExternalStagger.
  DamageHitInfo TryGetDamaged(int damage);
  void GetKnockbacked(Vector3 knockSpeed);
  void ExternalStagger();
  /// The owner decides when health falls, and tells the other copies.
  void TakeWound(int healthLeft);
  void Revive(bool isTimed) { Revive({}, isTimed); }
  /// A reviver gives half of their own health.
  void Revive(Ref<CharacterView> reviver, bool isTimed);
  void BlinkWhileInvulnerable();

  // What the hero's states run.
  Routine Stagger();
  Routine Reviving();
  Routine GetUp();

  bool isInvulnerable = false;  // while down, until back on the feet
  float iFrameTimer = 0;        // seconds of invulnerability left after a hit

 private:
  void FreezeForBlow();
  Routine RenewContacts();
  Routine KnockbackCorout(Vector2 speed);
  bool IsNearbyCharacterCanRevive() const;

  static inline GameLocal<double> _nextFreezeForOthers;

  Ref<CharacterView> _hero;
  float charReviveTimer = 0;  // seconds until a downed hero gets up unaided
  bool _isStaggerStunned = false;
  bool _isKnockedBack = false;
  int _lastHitFrame = -1;
};

}  // namespace gearlock
