#pragma once
#include "game/enemy/species/EnemySpecies.h"

namespace gearlock {

class EnemyLeapBehaviour;
class PortableDamagingBody;

/// Zigzags up to its target and pounces. Generations 0 and 1 leave two eggs, which hatch unless they are smashed.
class EnemyScatteredReplicatorBehaviour : public EnemySpecies, public ICustomEnemyAttack {
  ENGINE_CLASS(EnemyScatteredReplicatorBehaviour, EnemySpecies)

 public:
  Routine Attack(Ref<CharacterView> target, Ref<EnemyBehaviour> attacker) override;
  void SetGeneration(int value) { generation = value; }

 private:
  void OnStart() override;
  bool IsFarFrom(const Ref<CharacterView>& target) const;
  void Split();
  Routine EggSpawnCoroutine(Ref<EnemyLeapBehaviour> egg, Vector3 target, float hatchTime);

  float erraticSegmentedDistance = 0, erraticAngleDeviation = 0;  // of one leg; degrees off the direct line
  float pounceRange = 0, agentPounceSpeed = 0;
  float eggHatchTime = 0, eggSpawnDistance = 0;
  Ref<PortableDamagingBody> damager;
  Ref<EnemyLeapBehaviour> eggPref;  // with a PortableDamageableBody
  Ref<EnemyBehaviour> spiderPref;
  int generation = 0;
};

}  // namespace gearlock
