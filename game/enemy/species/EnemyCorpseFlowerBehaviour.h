#pragma once
#include "engine/tween/Tween.h"
#include "game/enemy/species/EnemySpecies.h"

namespace gearlock {

/// A plant with a ring of flies. Each time a hero enters its trigger, one leaves to circle them for good.
class EnemyCorpseFlowerBehaviour : public EnemySpecies {
  ENGINE_CLASS(EnemyCorpseFlowerBehaviour, EnemySpecies)

 private:
  struct Fly {
    Ref<SceneObject> flyObject;
    Ref<CharacterView> targetChar;  // none while it is in the ring
  };

  void OnEnabled() override { SpawnFlies(); }
  void OnTriggerEntered(Collider& other) override;
  void OnTriggerLeft(Collider& other) override;
  void OnDisabled() override;
  void SpawnFlies();
  void SendFly(const Ref<CharacterView>& from, const Ref<CharacterView>& to);

  Ref<SceneObject> orbitingParent, flyPref;
  float fliesCount = 0, orbitRadius = 0, orbitSpeed = 0;  // turns a second

  List<Fly> flies;
  Tween orbitTween;
};

}  // namespace gearlock
