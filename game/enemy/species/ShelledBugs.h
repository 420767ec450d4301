#pragma once
#include "game/enemy/species/EnemySpecies.h"

namespace gearlock {

class CharacterSet;

/// Wears a shell that only a stomp breaks. The SuperArmor on its own object is the one that it swings with meanwhile.
class EnemyArmoredBugBehaviour : public EnemySpecies {
  ENGINE_CLASS(EnemyArmoredBugBehaviour, EnemySpecies)

 protected:
  void OnEnabled() override;
  void OnDisabled() override;
  bool HasShell() const { return shellObject->IsActiveSelf(); }
  void SetShell(bool isWorn);

 private:
  void BreakShell(Ref<SceneObject> stomper);

  List<Ref<SuperArmor>> superArmors;
  Ref<SceneObject> shellObject;
  Ref<SceneObject> onShellDestroy;  // an effect that ends itself
};

/// Without its shell it runs from the heroes and grows a new one, turning blue.
class EnemyArmoredFrostBugBehaviour : public EnemyArmoredBugBehaviour {
  ENGINE_CLASS(EnemyArmoredFrostBugBehaviour, EnemyArmoredBugBehaviour)

 private:
  void OnStart() override;
  void FleeIfBare();
  Routine RunningAway();
  Routine Shellforming();

  float shellformSafeDistance = 0, shellformingDuration = 0;
  Ref<CharacterSet> playerCharacters;
};

}  // namespace gearlock
