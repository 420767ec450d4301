#pragma once
#include "engine/object/LayerMask.h"
#include "engine/tween/Tween.h"
#include "game/enemy/species/EnemySpecies.h"

namespace engine {
class Animator;
}

namespace gearlock {

class AttackTelegraph;
class GrabableComponent;
class IcicleAttack;
class ItemGrabber;
class ProjectileShooter;
class ReflectableObject;

// Species that attack from afar.

/// Points at a hero, then sends a boulder straight along the floor. A punch sends it back.
class EnemyBoulderTossBehaviour : public EnemySpecies, public ICustomEnemyAttack {
  ENGINE_CLASS(EnemyBoulderTossBehaviour, EnemySpecies)

 public:
  Routine Attack(Ref<CharacterView> target, Ref<EnemyBehaviour> attacker) override;

 private:
  float castingTime = 0, castingOvershoot = 0;
  int damage = 0;
  float knockback = 0, boulderSpeed = 0;
  Ref<AttackTelegraph> telegraph;
  Ref<SceneObject> launcher;
  Ref<ReflectableObject> boulderPref;
};

/// Conjures an item and tosses it at a hero. Nothing pushes or staggers it meanwhile.
class EnemyObjectTosserBehavior : public EnemySpecies, public ICustomEnemyAttack {
  ENGINE_CLASS(EnemyObjectTosserBehavior, EnemySpecies)

 public:
  Routine Attack(Ref<CharacterView> target, Ref<EnemyBehaviour> attacker) override;
  Ref<GrabableComponent> GenerateThrownItem();

 private:
  void EmptyHands();

  float carryAnticipation = 0, carryOvershot = 0, tossAnticipation = 0, tossOvershot = 0;
  Ref<GrabableComponent> objectToToss;
  Ref<ItemGrabber> itemGrabber;
};

/// Keeps its aim on its target and fires one shot an attack.
class EnemyRangeAimingEnemy : public EnemySpecies, public ICustomEnemyAttack {
  ENGINE_CLASS(EnemyRangeAimingEnemy, EnemySpecies)

 public:
  Routine Attack(Ref<CharacterView> target, Ref<EnemyBehaviour> attacker) override;
  void InteruptBehavior();
  /// For animation events.
  void ApplySuperArmor();

 private:
  void OnStart() override;
  void OnUpdate() override;
  /// Brings the animator's "attack" to one of its poses, 0 to 4.
  Routine Pose(float pose, float seconds, Ease ease);

  float anticipationDuration = 0, chargingDuration = 0, overshootDuration = 0, recoveryDuration = 0;
  int damage = 0;
  float reflectedAttackerKnockback = 0;
  bool isStaggerableOnAttack = false;
  Ref<Animator> aimAnimator;  // if it has one, it gets "aimAngle" and "attack"
  Ref<SceneObject> bulletSpawnPoint;
  Ref<ProjectileShooter> shooterComponent;

  Tween currentTweener;
  float attackTimer = 0;
};

/// Makes an icicle grow where its target stood when the cast began.
class EnemyIcicleCastBehaviour : public EnemySpecies, public ICustomEnemyAttack {
  ENGINE_CLASS(EnemyIcicleCastBehaviour, EnemySpecies)

 public:
  Routine Attack(Ref<CharacterView> target, Ref<EnemyBehaviour> attacker) override;

 private:
  Ref<IcicleAttack> iciclePref;
  float castDuration = 0;
};

/// Sends out one widening ring.
class EnemyPulsarBehaviour : public EnemySpecies, public ICustomEnemyAttack {
  ENGINE_CLASS(EnemyPulsarBehaviour, EnemySpecies)

 public:
  static constexpr float PULSE_ATTACK_HEIGHT = 2;

  Routine Attack(Ref<CharacterView> target, Ref<EnemyBehaviour> attacker) override;

 private:
  Ref<SceneObject> pulseAtk;
  int pulseDamage = 0;
  float pulseKnockback = 0, pulseMaxSize = 0, pulseExpandDuration = 0;
  LayerMask layerMask;
};

}  // namespace gearlock
