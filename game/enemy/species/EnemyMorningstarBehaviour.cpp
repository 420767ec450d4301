/*
 * Runs an attack in four steps, one after the other: follow the target, stand still and gather,
 * knock everybody back, spin. The counter _damageShield ties these steps to the damage hook:
 * Absorb lowers it with each hit, the stalking stops once it is used up, and the spin stops once
 * it falls below zero. Armour, weapon and colour hang on the state's activity, so they are put
 * back however the attack ends.
 */
#include "game/enemy/species/EnemyMorningstarBehaviour.h"

#include "engine/navigation/NavMeshAgent.h"
#include "engine/physics/Physics.h"
#include "game/character/CharacterView.h"
#include "game/character/combat/SpinningWeapons.h"
#include "game/character/combat/SuperArmor.h"
#include "game/core/util/GlobalFunction.h"
#include "game/data/registry/CharacterSet.h"
#include "game/enemy/EnemyBehaviour.h"

namespace gearlock {

DESCRIBE(EnemyMorningstarBehaviour) {
  FIELDS(detectionPhaseRadius, detectionPhaseDuration, phaseTransitionDuration, spinningPhaseDuration, morningStar,
         activePlayerCharactersSet);
  REQUIRED(morningStar, activePlayerCharactersSet);
}

namespace {
constexpr float kShockwaveKnockback = 30, kShockwaveHeight = 4;
constexpr float kStoppingDistance = 0.3f;
}  // namespace

void EnemyMorningstarBehaviour::OnStart() {
  _main->damageCondition = {this, &Self::Absorb};
  _guard = _main->GetObject().Add<SuperArmor>();
}

bool EnemyMorningstarBehaviour::Absorb(Ref<IDamageSource>, int& damage) {
  // The old value is tested, then lowered. From 1, the first hit is absorbed and leaves 0; the
  // second keeps its damage and leaves -1.
  if (_damageShield-- >= 1) damage = 0;
  return true;
}

Routine EnemyMorningstarBehaviour::Attack(Ref<CharacterView> target, Ref<EnemyBehaviour> attacker) {
  // Registered before the first wait, so an attack cut short at any step still leaves one hit of
  // shield.
  attacker->InState().AtEnd({this, [this] { _damageShield = 1; }});
  morningStar->SetDamageSource(attacker);
  attacker->agent->SetStoppingDistance(kStoppingDistance);
  co_await Stalk(target);
  co_await ChargeUp();
  Shockwave();
  co_await Spin(target);
}

Routine EnemyMorningstarBehaviour::Stalk(Ref<CharacterView> target) {
  // Time outside the radius is not counted, so the chase has no limit of its own while the hero
  // keeps away. One absorbed hit brings the shield to 0 and ends it early.
  for (float time = 0; time < detectionPhaseDuration && _damageShield > 0 && target && !target->IsDead();) {
    _main->movement->SetDestination(target->Position());
    if (Distance(target->Position(), Position()) <= detectionPhaseRadius) time += Time::Delta();
    co_await NextFrame();
  }
}

Routine EnemyMorningstarBehaviour::ChargeUp() {
  _main->agent->ResetPath();
  _main->attacks->ShowWarning();
  // High enough that no number of hits uses it up while the enemy gathers; Spin sets it back.
  _damageShield = std::numeric_limits<int>::max();
  Tint(_main->InState(), {0.5f, 0.5f, 0.5f, 1});
  for (float time = 0; time < phaseTransitionDuration; time += Time::Delta()) {
    _main->agent->SetVelocity({});
    co_await NextFrame();
  }
}

void EnemyMorningstarBehaviour::Shockwave() {
  for (const Ref<Collider>& collider :
       Physics::OverlapCapsule(Position(), Position() + Vector3::Up() * kShockwaveHeight, detectionPhaseRadius)) {
    const Ref<IDamageable> victim = collider ? collider->Find<IDamageable>() : nullptr;
    if (!victim || victim->GetTransform() == _main->GetTransform()) continue;
    // A hit of 0 damage only asks whether the victim can be hit now. The victim is checked again
    // afterwards, since the hit itself may have removed it.
    if (victim->TryGetDamaged(0, _main) != DamageHitInfo::ignored && victim)
      GlobalFunction::ApplyKnockback(victim, &GetObject(), kShockwaveKnockback, 0);
  }
}

Routine EnemyMorningstarBehaviour::Spin(Ref<CharacterView> target) {
  Activity& spin = _main->InState();
  spin.Set(_guard.Get(), &SuperArmor::isArmorActive, false);
  spin.Switch(morningStar, &Morningstar::SetActive, true);
  Tint(spin, Color::Red());
  // At 0 nothing is absorbed: the first hit counts in full, brings this to -1 and ends the loop
  // below.
  _damageShield = 0;
  for (float time = 0; time < spinningPhaseDuration && _damageShield >= 0 && target; time += Time::Delta()) {
    Ref<CharacterView> next;
    // Once close to its target it heads for another hero, if there is one: with a radius of 6,
    // from less than 3 away. The choice is made anew each frame.
    if (Distance(target->Position(), Position()) < detectionPhaseRadius / 2)
      next = activePlayerCharactersSet->GetRandomCharacter({target});
    _main->movement->SetDestination((next ? next : target)->Position());
    co_await NextFrame();
  }
}

}  // namespace gearlock
