/*
 * Builds a ring of orbs and throws them one by one at the target, and separately lets auras hold
 * the enemy in its stone state. An attack fills the orb list only when it is empty and takes an
 * orb out as it is thrown, so an interrupted attack leaves the rest for the next. Affect collects
 * auras and enters the stone state, while OnUpdate drops those that are gone or too far off and
 * asks for release with the last. Disabling the component clears both lists.
 */
#include "game/enemy/species/EnemyAuraAffectedBehaviour.h"

#include "engine/navigation/NavMeshAgent.h"
#include "engine/physics/Physics.h"
#include "engine/render/ParticleSystem.h"
#include "game/character/CharacterView.h"
#include "game/character/combat/BasicProjectile.h"
#include "game/character/combat/SuperArmor.h"
#include "game/data/registry/CharacterSet.h"
#include "game/data/registry/VariableGetter.h"
#include "game/enemy/EnemyBehaviour.h"
#include "game/enemy/attacks/OrbiterManager.h"
#include "game/gameplay/damage/PortableDamageableBody.h"
#include "game/stage/GameStageManager.h"

namespace gearlock {

DESCRIBE(EnemyAuraAffectedBehaviour) {
  FIELDS(orbitingParent, orbitingProjectile, stoneSuperArmor, orbitRadius, orbitSpeed, projectileCount, projectileSpeed,
         projectilePreparationDuration, postProjectileGenerationDuration, betweenThrowsDuration, postFireDelay);
  REQUIRED(orbitingParent, orbitingProjectile, stoneSuperArmor);
}

namespace {

constexpr float kRingHeight = 2.5f;  // above its pivot
constexpr float kAuraSlack = 2;      // beyond an aura's radius

void Burst(const Ref<BasicProjectile>& orb) {
  if (orb->projectileParticle)
    Copy(orb->projectileParticle, {.parent = GameStageManager::ActiveStageObject(), .position = orb->Position()});
  orb->Vanish();
}

}  // namespace

void EnemyAuraAffectedBehaviour::OnStart() {
  _main->SetFsmMethod("OnEnterStoneForm", {this, &Self::TurnToStone});
  _main->extraRangeCondition = {this, &Self::SwitchToCarrier};
}

// The list is emptied before its orbs are destroyed, so the next life starts without a ring and
// Attack builds a new one. Orbs already thrown have left the list and are not touched here.
void EnemyAuraAffectedBehaviour::OnDisabled() {
  auras.Clear();
  orbitTween.Kill();
  for (const Ref<SceneObject>& orb : std::exchange(projectiles, {}))
    if (orb) Destroy(orb);
}

// The ring.

Routine EnemyAuraAffectedBehaviour::Attack(Ref<CharacterView> target, Ref<EnemyBehaviour> attacker) {
  if (target) attacker->movement->Face(target->Position());
  co_await Seconds(projectilePreparationDuration);
  if (projectiles.IsEmpty()) SpawnOrbitingProjectiles();
  co_await Seconds(postProjectileGenerationDuration);
  // The target is checked again before each throw, as it may vanish during a wait. The position is
  // read at the throw too, so every orb goes to where the hero stands at that moment.
  while (target && !projectiles.IsEmpty()) {
    // An orb that burst in the ring leaves an empty entry: nothing is thrown for it, but it still
    // costs one pause.
    if (projectiles.First()) Hurl(projectiles.First()->Find<BasicProjectile>(), target->Position());
    projectiles.RemoveAt(0);
    co_await Seconds(betweenThrowsDuration);
  }
  attacker->postAttackDelay = postFireDelay;
}

void EnemyAuraAffectedBehaviour::SpawnOrbitingProjectiles() {
  projectiles =
      OrbiterManager::BuildRing(orbitingParent, orbitingProjectile, projectileCount, orbitRadius, kRingHeight);
  for (const Ref<SceneObject>& orb : projectiles) {
    // Only the damage that it does to itself, when it hits somebody, bursts it.
    orb->Find<PortableDamageableBody>()->delegateSourcedDamage = [orb](int, Ref<IDamageSource> source) {
      if (source && source->GetGameObject() == orb) Burst(orb->Find<BasicProjectile>());
      return DamageHitInfo::success;
    };
  }
  // The former spin has to stop first, or two tweens would turn the same parent.
  orbitTween.Kill();
  orbitTween = OrbiterManager::Spin(orbitingParent, orbitSpeed);
}

void EnemyAuraAffectedBehaviour::Hurl(Ref<BasicProjectile> orb, const Vector3& target) const {
  // Leaves the turning parent first, so that the ring's spin no longer carries the orb along.
  orb->GetObject().SetParent(GameStageManager::ActiveStageObject());
  orb->SetOnTriggerEnter([orb](Collider& other) {
    if (!other.IsTrigger()) orb->CallLater(0, [orb] { Burst(orb); });  // after its hit has counted
  });
  orb->Find<Rigidbody>()->SetIsKinematic(false);
  // The height is dropped after normalising, so the orb flies level and slower the steeper the
  // line: an offset of (3, -4, 0) becomes (0.6, -0.8, 0), which at a projectileSpeed of 10 leaves
  // 6.
  const Vector3 way = (target - orb->Position()).Normalized();
  orb->SetVelocity(Vector3(way.x, 0, way.z) * projectileSpeed);
}

/// Never holds an attack back; it only turns to another hero nearby who carries something.
bool EnemyAuraAffectedBehaviour::SwitchToCarrier() {
  const Ref<CharacterView> other =
      VariableGetter::GetActiveGameCharacterSet()->GetRandomCharacter({_main->GetTarget()});
  // Only the one hero drawn is tested, so a carrier nearby may be passed over now and found at a
  // later check.
  if (other && other->IsHoldingItem() && Distance(other->Position(), Position()) <= _main->attackRange) {
    _main->ResetAllAggro();
    _main->senses->NoticeCharacter(other);
  }
  return true;
}

// Stone.

void EnemyAuraAffectedBehaviour::Affect(Ref<AuraEmitter> affectingAura) {
  if (!IsEnabled()) return;
  if (!auras.Contains(affectingAura)) auras.Add(affectingAura);
  _main->agent->ResetPath();
  _main->Transition("Stone");
}

void EnemyAuraAffectedBehaviour::OnUpdate() {
  // With a radius of 5 an aura counts until the distance exceeds 7. Release is asked for only in
  // the frame that removes the last one: if one of two goes, the enemy stays stone.
  const int left = auras.RemoveWhere([this](const Ref<AuraEmitter>& aura) {
    return !aura || Distance(aura->Position(), Position()) > aura->auraRadius + kAuraSlack;
  });
  if (left > 0 && auras.IsEmpty()) _main->Transition("Release");
}

void EnemyAuraAffectedBehaviour::TurnToStone() {
  _main->StopStateCoroutine();  // a pause after an attack
  // Armour and tint hang on the state's activity, so leaving the stone state takes both off.
  _main->InState().Set(stoneSuperArmor.Get(), &SuperArmor::isArmorActive, true);
  Tint(_main->InState(), {0.5f, 0.5f, 0.5f, 1});
}

}  // namespace gearlock
