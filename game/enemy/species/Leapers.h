#pragma once
#include "game/enemy/species/EnemySpecies.h"

namespace engine {
class SpriteRenderer;
}

namespace gearlock {

class EnemyDamagingTrigger;
class IDamageSource;
class PortableDamagingBody;
class StompComponent;

// Species whose attack begins with a leap. Each needs an EnemyLeapBehaviour on the enemy.

/// Leaps onto its target and stomps there.
class EnemyLeapStompBehaviour : public EnemySpecies, public ICustomEnemyAttack {
  ENGINE_CLASS(EnemyLeapStompBehaviour, EnemySpecies)

 public:
  Routine Attack(Ref<CharacterView> target, Ref<EnemyBehaviour> attacker) override;

 private:
  void OnStart() override;
  bool IsChasingOnOwnLevel() const;
  void StowStomper();

  float higherTargetThreshold = 0, lowerTargetThreshold = 0;
  float attackAnticipation = 0, postAttackDelay = 0;
  Ref<StompComponent> stomper;        // shown from the top of the arc on
  Ref<PortableDamagingBody> damager;  // shown during the whole leap
};

/// Leaps onto its target, bristles for a while, and rests.
class EnemySpikyJumperBehaviour : public EnemySpecies, public ICustomEnemyAttack {
  ENGINE_CLASS(EnemySpikyJumperBehaviour, EnemySpecies)

 public:
  Routine Attack(Ref<CharacterView> target, Ref<EnemyBehaviour> attacker) override;
  void ApplySuperArmor(Activity& attack);

 private:
  void OnStart() override;

  float harmfulDuration = 0, dormantDuration = 0;
  int damage = 0;
  float knockback = 0, reflectedAttackerKnockback = 0;
  Ref<EnemyDamagingTrigger> spike;
  Ref<SpriteRenderer> spikeImage;
};

/// Leaps to the right edge and marches left behind a shield, until it arrives or is hurt from behind.
class EnemyShieldChargeBehaviour : public EnemySpecies, public ICustomEnemyAttack {
  ENGINE_CLASS(EnemyShieldChargeBehaviour, EnemySpecies)

 public:
  Routine Attack(Ref<CharacterView> target, Ref<EnemyBehaviour> attacker) override;
  void OnAdvanceEnd();

 private:
  void OnStart() override;
  Vector3 RightEdge() const;
  bool GetsPastShield(Ref<IDamageSource> attacker, int& damage) const;

  int damage = 0;
  float knockback = 0;
  Ref<EnemyDamagingTrigger> shield;
};

}  // namespace gearlock
