/*
 * Approaches in crooked legs, pounces with its damage switched on, and on death throws out two
 * eggs that hatch into the next generation. Attack handles the approach and the pounce; Split,
 * hooked to the kill, picks the nests and starts one EggSpawnCoroutine on each egg. The generation
 * number passes from parent to hatchling and ends the chain.
 */
#include "game/enemy/species/EnemyScatteredReplicatorBehaviour.h"

#include "engine/navigation/NavMeshAgent.h"
#include "game/battle/effects/SpecialEffects.h"
#include "game/character/CharacterView.h"
#include "game/enemy/EnemyBehaviour.h"
#include "game/enemy/EnemyBehaviourManager.h"
#include "game/enemy/movement/EnemyLeapBehaviour.h"
#include "game/gameplay/damage/PortableDamageableBody.h"
#include "game/gameplay/damage/PortableDamagingBody.h"
#include "game/stage/GameStageManager.h"

namespace gearlock {

DESCRIBE(EnemyScatteredReplicatorBehaviour) {
  FIELDS(erraticSegmentedDistance, erraticAngleDeviation, pounceRange, agentPounceSpeed, eggHatchTime, eggSpawnDistance,
         damager, eggPref, spiderPref, generation);
  // The egg and the spider may be left empty, in which case Split does nothing.
  REQUIRED(damager);
}

void EnemyScatteredReplicatorBehaviour::OnStart() { _main->onKilled += {this, &Self::Split}; }

Routine EnemyScatteredReplicatorBehaviour::Attack(Ref<CharacterView> target, Ref<EnemyBehaviour> attacker) {
  while (IsFarFrom(target)) {
    GetObject().LookAt(target->Position());
    // Each leg starts from the direct line and swerves at random: a deviation of 30 gives anything
    // from 30 degrees left to 30 right.
    GetObject().Rotate({0, Random::Current().Range(-erraticAngleDeviation, erraticAngleDeviation), 0}, true);
    attacker->movement->SetDestination(attacker->Position() + GetObject().Forward() * erraticSegmentedDistance);
    // Waits a frame before the first test, so the loop cannot run on without yielding. A leg also
    // ends as soon as the target is within pounceRange, without being finished.
    do co_await NextFrame();
    while (IsFarFrom(target) && !attacker->movement->HasArrived());
  }
  // IsFarFrom is false for a missing target too, so the loop above also ends when the hero is
  // gone.
  if (!target) co_return;
  attacker->InState().Switch(damager, &PortableDamagingBody::SetActive, true);
  Hurry(attacker->InState(), agentPounceSpeed);
  attacker->movement->SetDestination(target->Position());
  co_await attacker->movement->Arrival();
}

bool EnemyScatteredReplicatorBehaviour::IsFarFrom(const Ref<CharacterView>& target) const {
  return target && Distance(_main->Position(), target->Position()) > pounceRange;
}

void EnemyScatteredReplicatorBehaviour::Split() {
  // Generation 0 leaves two of generation 1, and those leave four of generation 2, which leave
  // none: seven in all if every egg hatches.
  if (generation > 1 || !eggPref || !spiderPref || EnemyBehaviourManager::IsFightOver()) return;
  const Vector2 way = Random::Current().InUnitDisc().Normalized() * eggSpawnDistance;
  constexpr float kLater = 0.1f;  // seconds: two that hatch in one frame would hold it up
  for (const float side : {1.0f, -1.0f}) {
    // The two nests lie opposite each other: at a distance of 5, an offset of (3, 0, 4) is paired
    // with (-3, 0, -4). The search reaches 1 further than that distance, so it takes in the
    // parent's own spot; if it still finds no floor, the egg lands there.
    const NavMeshHit nest =
        NavMesh::SamplePosition(_main->Position() + Vector3(way.x, 0, way.y) * side, eggSpawnDistance + 1);
    const Ref<EnemyLeapBehaviour> egg =
        Copy(eggPref, {.parent = GameStageManager::ActiveStageObject(), .position = _main->Position()});
    const float hatchTime = eggHatchTime + (side < 0 ? kLater : 0);
    egg->StartRoutine(EggSpawnCoroutine(egg, nest ? nest.position : _main->Position(), hatchTime));
  }
}

/// Runs on the egg: it outlasts the parent, and a smashed egg takes it along.
Routine EnemyScatteredReplicatorBehaviour::EggSpawnCoroutine(Ref<EnemyLeapBehaviour> egg, Vector3 target,
                                                             float hatchTime) {
  const Ref<SceneObject> shell = &egg->GetObject();
  egg->FindBelow<PortableDamageableBody>()->OnAnyDamage([shell](int) {
    SpecialEffects::ShowAll(&SpecialEffects::Poof, shell->Position(), 1);
    Destroy(shell);
    return DamageHitInfo::success;
  });
  co_await egg->LeapTo(target, {}, shell);
  co_await Seconds(hatchTime);
  // Asked again here, as the fight may have ended while the egg lay.
  if (EnemyBehaviourManager::IsFightOver()) co_return Destroy(shell);

  // Takes its parent from the shell, so the shell must not be destroyed before this.
  const Ref<EnemyBehaviour> hatchling = Copy(spiderPref, {.parent = shell->Parent(), .position = target});
  hatchling->spawningSpot = target;
  hatchling->FindBelow<Self>()->SetGeneration(generation + 1);
  hatchling->OnDie += [](Ref<EnemyBehaviour> dead) { Destroy(dead->GetTransform()); };  // no pool takes it
  Destroy(shell);
}

}  // namespace gearlock
