/*
 * Charges across the ground and hurts what gets in the way. Attack goes through Aim, which turns
 * and shows the telegraph, then finds how far the run can go and ends in Charge, which switches on
 * the collider whose trigger calls deal the damage. Aim empties hitColliders and OnTriggerEntered
 * fills it, so a collider is hurt once per charge. One kind runs to the furthest hero, the other a
 * fixed distance in a straight line.
 */
#include "game/enemy/species/Chargers.h"

#include "engine/navigation/NavMesh.h"
#include "engine/physics/Physics.h"
#include "game/battle/effects/SpecialEffects.h"
#include "game/character/CharacterView.h"
#include "game/core/util/GlobalFunction.h"
#include "game/data/registry/CharacterSet.h"
#include "game/enemy/EnemyBehaviour.h"
#include "game/enemy/attacks/AttackTelegraph.h"

namespace gearlock {

DESCRIBE(EnemyCharger) {
  FIELDS(castDuration, damage, knockback, speed, raycastingLayerMask, telegraph);
  REQUIRED(telegraph);
}

Routine EnemyCharger::Aim(Ref<CharacterView> target) {
  hitColliders.Clear();
  _main->movement->Face(target->Position());
  telegraph->ShowFrom(*_main, castDuration, target->GetTransform());
  co_await Seconds(castDuration);
}

// Casts one unit above the start with the height difference taken out, then lowers the hit again.
// From (0, 0, 0) to (0, 2, 10) with a wall at z = 6, the ray runs at height 1 and the result is
// (0, 0, 6).
std::optional<Vector3> EnemyCharger::FindObstacle(const Vector3& end) const {
  const Vector3 start = _main->Position(), way(end.x - start.x, 0, end.z - start.z);
  const CastHit obstacle = Physics::RayCast(start + Vector3::Up(), way, way.Length(), raycastingLayerMask, false);
  if (!obstacle) return {};
  return obstacle.point - Vector3::Up();
}

Routine EnemyCharger::Charge(Vector3 destination) {
  _main->InState().Switch(Find<Collider>(), &Collider::SetEnabled, true);
  Hurry(_main->InState(), speed);
  co_await _main->movement->RunTo(destination);
}

void EnemyCharger::OnTriggerEntered(Collider& other) {
  const Ref<IDamageable> victim = other.Find<IDamageable>();
  // The damage call comes last because it already hurts the victim. A collider is noted after a
  // success, so a refused hit can be tried again when it enters once more.
  if (!victim || hitColliders.Contains(&other) || victim->TryGetDamaged(damage, _main) != DamageHitInfo::success)
    return;
  hitColliders.Add(&other);
  SpecialEffects::ShowAll(&SpecialEffects::Impact, other.Position(), 1);
  if (victim) GlobalFunction::ApplyKnockback(victim, &GetObject(), knockback, 0);
}

DESCRIBE(EnemyChargeFurthestBehaviour) {
  FIELDS(playerCharacters);
  REQUIRED(playerCharacters);
}

Routine EnemyChargeFurthestBehaviour::Attack(Ref<CharacterView> target, Ref<EnemyBehaviour> attacker) {
  if (const Ref<CharacterView> furthest = playerCharacters->GetFurthestCharacterFrom(Position())) target = furthest;
  if (target) co_await Aim(target);
  if (!target) co_return;
  co_await Charge(FindObstacle(target->Position()).value_or(target->Position()));
  attacker->ResetAllAggro();
  attacker->IncreaseAggro(target, 1);
}

DESCRIBE(EnemyStraightChargerBehaviour) { FIELDS(distance, postChargeDuration, collidedPostChargeDuration); }

void EnemyStraightChargerBehaviour::OnStart() { _main->onAtkRecover += {_main.Get(), &EnemyBehaviour::ResetAllAggro}; }

// The mesh ray stops at the physical obstacle if there is one, so the nearer hindrance counts.
std::optional<Vector3> EnemyStraightChargerBehaviour::FindCrash(const Vector3& end) const {
  const std::optional<Vector3> obstacle = FindObstacle(end);
  // Belts are too low for the ray, and the agent would run round them.
  if (const NavMeshHit edge = NavMesh::RayCast(_main->Position(), obstacle.value_or(end))) return edge.position;
  return obstacle;
}

Routine EnemyStraightChargerBehaviour::Attack(Ref<CharacterView> target, Ref<EnemyBehaviour> attacker) {
  attacker->postAttackDelay = postChargeDuration;
  if (target) co_await Aim(target);
  if (!target) co_return;
  // Measured from the charger, not the target: with a distance of 12 and a hero 4 away, the run
  // ends 8 beyond the hero.
  const Vector3 end = attacker->Position() + (target->Position() - attacker->Position()).Normalized() * distance;
  const std::optional<Vector3> crash = FindCrash(end);
  if (crash) attacker->postAttackDelay = collidedPostChargeDuration;
  co_await Charge(crash.value_or(end));
}

void EnemyStraightChargerBehaviour::OnTriggerEntered(Collider& other) {
  // Applies even if the hit does no damage.
  if (other.Find<IDamageable>() && LayerMask::Of({"Ground", "EnvObject"}).Contains(other.GetObject().Layer()))
    _main->postAttackDelay = collidedPostChargeDuration;
  EnemyCharger::OnTriggerEntered(other);
}

}  // namespace gearlock
