/*
 * Runs an enemy's strikes, from the warning to the pause that leads back to chasing or wandering.
 * Swing and SpecialAttack tie their clean-up to the end of the current state, so leaving that
 * state also winds up the blow. A special attack reaches Finish through its own routine, while a
 * swing relies on the weapon to call it. Leap doesn't use Finish: it goes straight to the pause.
 */
#include "game/enemy/attacks/EnemyAttacks.h"

#include "engine/audio/AudioTriggers.h"
#include "engine/navigation/NavMeshAgent.h"
#include "game/battle/effects/SpecialEffects.h"
#include "game/character/CharacterView.h"
#include "game/character/combat/Weapon.h"
#include "game/enemy/EnemyBehaviour.h"
#include "game/enemy/ICustomEnemyBehaviour.h"
#include "game/enemy/movement/EnemyLeapBehaviour.h"

namespace gearlock {

void EnemyAttacks::ShowWarning() {
  ++_warningCount;
  SpecialEffects::AttackWarning(_enemy.Position() + Vector3::Up() * 2, 1);
  if (_enemy._voice) _enemy._voice->Play();
}

void EnemyAttacks::Swing(DamageSourceType type) {
  const Ref<Weapon> weapon = _enemy.GetWeapon();
  isAttacking = true;
  _enemy.Pose("isAttack");
  // The flag is read when the state ends: once Finish has cleared it, the weapon is left alone.
  _enemy.InState().AtEnd({&_enemy, [this, weapon] {
                            if (isAttacking) weapon->Stop();
                          }});
  ShowWarning();
  _enemy.agent->ResetPath();
  weapon->Attack({}, type);
}

void EnemyAttacks::SpecialAttack() {
  const Ref<ICustomEnemyAttack> attack = _enemy.FindBelow<ICustomEnemyAttack>(true);
  _enemy.InState().AtEnd({&_enemy, [attack] {
                            if (attack) attack->ExitAbruptly();
                          }});
  _enemy.StartStateCoroutine(RunSpecialAttack(attack));
}

// With no attack found it goes straight to Finish, so the state is still answered.
Routine EnemyAttacks::RunSpecialAttack(Ref<ICustomEnemyAttack> attack) {
  if (attack) co_await attack->Attack(_enemy.GetTarget(), &_enemy);
  Finish();
}

void EnemyAttacks::Finish() {
  // Only Swing sets the flag, so a special attack leaves the animator's bool untouched.
  if (std::exchange(isAttacking, false)) _enemy.SetAnimatorBool("isAttack", false);
  _enemy.Transition("AttackFinished");
  if (_enemy.currentTarget.IsTargetValid()) _enemy.senses->ResetAggro(_enemy.GetTarget());
}

Routine EnemyAttacks::Leap() {
  const Ref<EnemyLeapBehaviour> leaper = _enemy.Find<EnemyLeapBehaviour>();
  if (const Ref<SceneObject> target = _enemy.currentTarget.targetTransform(); leaper && target)
    co_await leaper->LeapTo(target->Position(), &_enemy);
  PauseAfterAttack();
}

void EnemyAttacks::PauseAfterAttack() { _enemy.Occupy(InterAttackDelay(GetPostAttackDelay())); }

Routine EnemyAttacks::InterAttackDelay(float seconds) {
  Activity pause(_enemy);
  pause.Set(this, &EnemyAttacks::isBetweenAttacks, true);
  _enemy.Transition("Stop");
  _enemy.SetVelocity({});
  co_await Seconds(seconds);
  _enemy.onAtkRecover();
  pause.End();
  _enemy.Transition(_enemy.currentTarget.IsTargetValid() ? "Chase" : "Wander");
}

float EnemyAttacks::GetPostAttackDelay() const {
  // A set delay wins outright. Otherwise a duration of 2 with a variance of 1 gives 1.5 to 2.5
  // seconds.
  if (_enemy.postAttackDelay) return *_enemy.postAttackDelay;
  return _enemy.interAttackDuration + Random::Current().Range(-0.5f, 0.5f) * _enemy.interAttackVariance;
}

std::optional<EnemyAttackData> EnemyAttacks::GetAttackIdx() {
  const List<EnemyAttackData>& variations = _enemy.attackVariationData;
  if (variations.IsEmpty()) return {};
  if (!_enemy.randomizedAttackPatern)
    return variations[std::exchange(currentAttackVariationId, (currentAttackVariationId + 1) % variations.Count())];
  float total = 0;
  for (const EnemyAttackData& variation : variations) total += variation.atkProbability;
  // Each weight is taken off the draw until it drops below 0. With weights 1 and 3, a draw of 2.5
  // leaves 1.5, then -1.5, and picks the second. If all weights are 0, nothing is picked.
  float left = Random::Current().Range(0.0f, total);
  for (const EnemyAttackData& variation : variations)
    if ((left -= variation.atkProbability) < 0) return variation;
  return {};
}

}  // namespace gearlock
