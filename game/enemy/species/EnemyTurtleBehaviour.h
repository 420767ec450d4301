#pragma once
#include "game/enemy/species/EnemySpecies.h"
#include "game/gameplay/damage/IStompable.h"

namespace engine {
class SpriteRenderer;
}

namespace gearlock {

class TossableEnemyComponent;

/// Walks into heroes with the trigger on its own object. Its shell takes every hit until a stomp or a toss turns it
/// onto its back.
class EnemyTurtleBehaviour : public EnemySpecies, public ICustomEnemyAttack, public IStompable {
  ENGINE_CLASS(EnemyTurtleBehaviour, EnemySpecies)

 public:
  Routine Attack(Ref<CharacterView> target, Ref<EnemyBehaviour> attacker) override;
  DamageHitInfo GetStomped(Ref<StompComponent> stomper) override;

 private:
  void OnStart() override;
  void OnTriggerEntered(Collider& other) override;
  bool WatchForStomp(Ref<IDamageSource> attacker, int& damage);
  void Flip();
  Routine VulnerabilityCoroutine();

  float flippingDuration = 0, vulnerabilityDuration = 0;
  int damage = 0;
  float knockback = 0, selfKnockback = 0;
  Ref<TossableEnemyComponent> tossableComp;
  Ref<SpriteRenderer> armorVisual;

  Ref<SuperArmor> _shell;
  bool hasHitPlayer = false, isVulnerable = false;
};

}  // namespace gearlock
