/*
 * Scores how much an enemy resents the targets it knows and turns the scores into its current
 * target. Changes go into aggroTable, and CalculateAggroTarget then hands the highest scorer to
 * the enemy's currentTarget. ResetAllAggro and DeactivateAggroSystem clear that target directly,
 * without a new count. IncreaseAggro works only on targets that another method has already entered
 * in the table.
 */
#include "game/enemy/senses/EnemySenses.h"

#include "game/character/CharacterView.h"
#include "game/data/registry/CharacterSet.h"
#include "game/data/registry/VariableGetter.h"
#include "game/enemy/EnemyBehaviour.h"

namespace gearlock {

void EnemySenses::SetupInitialAgro() {
  if (const Ref<CharacterSet> heroes = VariableGetter::GetActiveGameCharacterSet())
    for (const Ref<CharacterView>& hero : heroes->items)
      if (hero) aggroTable.Set(hero, 0);
}

void EnemySenses::IncreaseAggro(Ref<IEnemyTarget> target, float amount) {
  float* aggro = aggroTable.Find(target);
  if (!aggro) return;
  *aggro += amount;
  CalculateAggroTarget();
}

void EnemySenses::ResetAggro(Ref<IEnemyTarget> target) {
  if (target) aggroTable.Set(target, 0);
  CalculateAggroTarget();
}

void EnemySenses::ResetAllAggro() {
  for (auto& entry : aggroTable) entry.value = 0;
  _enemy.currentTarget.ClearTarget();
}

// With the other scores at 0, a single point wins. A known target is counted twice here, inside
// IncreaseAggro and again at the end, so a hero can win twice running and the chase starts at
// once.
void EnemySenses::AggroNewTarget(Ref<IEnemyTarget> target) {
  ResetAllAggro();
  if (aggroTable.Contains(target))
    IncreaseAggro(target, 1);
  else if (target)
    aggroTable.Add(target, 1);
  CalculateAggroTarget();
}

void EnemySenses::DeactivateAggroSystem() { _enemy.currentTarget.ClearTarget(); }

void EnemySenses::CalculateAggroTarget() {
  Ref<IEnemyTarget> winner;
  float highest = 0;
  for (const auto& [target, aggro] : aggroTable) {
    if (!target || aggro <= highest) continue;
    winner = target;
    highest = aggro;
  }
  // Read before SetTarget replaces it. A winner that is not a CharacterView leaves hero null,
  // which clears the target.
  const Ref<CharacterView> before = _enemy.GetTarget(), hero = winner.As<CharacterView>();
  _enemy.currentTarget.SetTarget(hero);
  if (hero && hero == before) _enemy.Chase();
}

Routine EnemySenses::LostTargetCoroutine() {
  if (_enemy.attacks->IsBetweenAttacks()) co_return;
  co_await Seconds(1);
  if (!_enemy.currentTarget.IsTargetValid() && !_enemy.IsOnCutscene()) _enemy.Transition("Wander");
}

Routine EnemySenses::RedirectAfterObstacleDestruction(Ref<IEnemyTarget> previous) {
  while (_enemy.currentTarget.IsTargetValid()) co_await NextFrame();
  if (!previous) co_return;
  AggroNewTarget(previous);
  IncreaseAggro(previous, 1);
}

}  // namespace gearlock
