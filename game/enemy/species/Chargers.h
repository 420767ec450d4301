#pragma once
#include "engine/object/LayerMask.h"
#include "game/enemy/species/EnemySpecies.h"

namespace gearlock {

class AttackTelegraph;
class CharacterSet;

/// Points at a hero, then runs, and hurts once whatever touches the trigger on its own object.
class EnemyCharger : public EnemySpecies, public ICustomEnemyAttack {
  ENGINE_CLASS(EnemyCharger, EnemySpecies)

 protected:
  void OnTriggerEntered(Collider& other) override;
  Routine Aim(Ref<CharacterView> target);
  /// Where the straight line to a point meets something higher than a belt, if it does.
  std::optional<Vector3> FindObstacle(const Vector3& end) const;
  Routine Charge(Vector3 destination);

  List<Ref<Collider>> hitColliders;

 private:
  float castDuration = 0;
  int damage = 0;
  float knockback = 0, speed = 0;
  LayerMask raycastingLayerMask;  // what cuts a charge short
  Ref<AttackTelegraph> telegraph;
};

/// Goes for the hero who is furthest away, round the belts if need be, and stays after them.
class EnemyChargeFurthestBehaviour : public EnemyCharger {
  ENGINE_CLASS(EnemyChargeFurthestBehaviour, EnemyCharger)

 public:
  Routine Attack(Ref<CharacterView> target, Ref<EnemyBehaviour> attacker) override;

 private:
  Ref<CharacterSet> playerCharacters;
};

/// Runs a fixed distance, and is dazed for longer after a crash.
class EnemyStraightChargerBehaviour : public EnemyCharger {
  ENGINE_CLASS(EnemyStraightChargerBehaviour, EnemyCharger)

 public:
  Routine Attack(Ref<CharacterView> target, Ref<EnemyBehaviour> attacker) override;

 private:
  void OnStart() override;
  void OnTriggerEntered(Collider& other) override;
  /// Where a straight run meets an obstacle, a belt or the end of the floor, if it does.
  std::optional<Vector3> FindCrash(const Vector3& end) const;

  float distance = 0;
  float postChargeDuration = 0, collidedPostChargeDuration = 0;
};

}  // namespace gearlock
