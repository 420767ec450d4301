#pragma once
#include "engine/tween/Tween.h"
#include "game/enemy/attacks/AuraEmitter.h"
#include "game/enemy/species/EnemySpecies.h"

namespace gearlock {

class BasicProjectile;

/// Conjures a ring of orbs and hurls them one by one. Within an aura it is stone.
class EnemyAuraAffectedBehaviour : public EnemySpecies, public ICustomEnemyAttack, public IAuraAffected {
  ENGINE_CLASS(EnemyAuraAffectedBehaviour, EnemySpecies)

 public:
  /// A ring that an interrupted attack has left is the one that the next hurls.
  Routine Attack(Ref<CharacterView> target, Ref<EnemyBehaviour> attacker) override;
  void Affect(Ref<AuraEmitter> affectingAura) override;
  void SpawnOrbitingProjectiles();

 private:
  void OnStart() override;
  void OnUpdate() override;
  void OnDisabled() override;
  void TurnToStone();
  bool SwitchToCarrier();
  void Hurl(Ref<BasicProjectile> orb, const Vector3& target) const;

  Ref<SceneObject> orbitingParent, orbitingProjectile;
  Ref<SuperArmor> stoneSuperArmor;
  float orbitRadius = 0, orbitSpeed = 0;  // turns a second
  float projectileCount = 0, projectileSpeed = 0;
  float projectilePreparationDuration = 0, postProjectileGenerationDuration = 0, betweenThrowsDuration = 0;
  float postFireDelay = 0;

  Tween orbitTween;
  List<Ref<SceneObject>> projectiles;
  List<Ref<AuraEmitter>> auras;
};

}  // namespace gearlock
