#pragma once
#include "game/enemy/species/EnemySpecies.h"
#include "game/gameplay/damage/Damage.h"

namespace gearlock {

/// Digs in when it is hit and comes up somewhere near. A stomp while it tunnels forces it out and leaves it open.
class EnemyDrillWormBehaviour : public EnemySpecies {
  ENGINE_CLASS(EnemyDrillWormBehaviour, EnemySpecies)

 private:
  void OnStart() override;
  Routine DiggingAfterHit(float seconds);
  Routine BurrowingAway();
  Routine VulnerableCoroutine();
  Vector3 PickSurfacingPoint() const;

  Ref<SuperArmor> burrowedSuperArmor;
  float burrowAreaRadius = 0, burrowSpeed = 0;
  float burrowOnAttackDuration = 0, unburrowDuration = 0;
  // After a stomp: coming out, lying open, digging in again.
  float forcedUnburrowDuration = 0, staggerDuration = 0, burrowAfterStaggerDuration = 0;
  Ref<Collider> defaultCollider, burrowedCollider;
};

/// Takes no hits while its animator says "isBurrowed". Its own hit volume answers only stomps, and takes no harm.
class EnemyDiggerBehaviour : public EnemySpecies, public ICustomEnemyAttack, public IDamageable {
  ENGINE_CLASS(EnemyDiggerBehaviour, EnemySpecies)

 public:
  /// It has no special attack.
  Routine Attack(Ref<CharacterView>, Ref<EnemyBehaviour>) override { co_return; }
  void ApplySuperArmor();

  using IDamageable::TryGetDamaged;
  DamageHitInfo TryGetDamaged(int damage, Ref<IDamageSource> attacker) override;
  bool GetHealed(int) override { return true; }
  Ref<SceneObject> GetTransform() override;

 private:
  void OnStart() override;
};

}  // namespace gearlock
