#pragma once
#include "game/enemy/species/EnemySpecies.h"

namespace gearlock {

class PortableDamagingBody;

/// Dives at a hero who strikes out near it.
class EnemyReactiveBatBehaviour : public EnemySpecies, public ICustomEnemyAttack {
  ENGINE_CLASS(EnemyReactiveBatBehaviour, EnemySpecies)

 public:
  Routine Attack(Ref<CharacterView> target, Ref<EnemyBehaviour> attacker) override;
  void OnDetectMethod(Ref<CharacterView> character);

 private:
  void OnStart() override;

  float speed = 0, sensorDistance = 0;
  float attackAnticipation = 0, postAttackFatigueDuration = 0;
  Ref<PortableDamagingBody> damager;

  Ref<CharacterView> currentTarget;
  Ref<SuperArmor> superArmor;  // the enemy's own, worn during a dive
};

}  // namespace gearlock
