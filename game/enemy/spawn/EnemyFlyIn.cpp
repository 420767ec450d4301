/*
 * Brings one enemy through the air to its landing tile. Launch locks the cell, shows the countdown
 * and starts Fly, which waits out the delay, reports the take-off, moves the trail along OnArc and
 * then lands the enemy. Until Land takes it, the enemy stays in _plan, from where OnDisabled
 * returns it to the pool if the flight ends early. Both ways out go through ReleaseCell.
 */
#include "game/enemy/spawn/EnemyFlyIn.h"

#include "engine/tween/Ease.h"
#include "game/battle/effects/SpecialEffects.h"
#include "game/character/CharacterView.h"
#include "game/core/events/GameEvent.h"
#include "game/core/events/TypedEvents.h"
#include "game/data/registry/GlobalConstant.h"
#include "game/data/registry/VariableGetter.h"
#include "game/enemy/EnemyBehaviour.h"
#include "game/enemy/EnemyBehaviourManager.h"
#include "game/enemy/spawn/EnemySpawnIndicator.h"
#include "game/enemy/spawn/MonsterPool.h"
#include "game/gameplay/grid/ItemGridPositionManager.h"

namespace gearlock {

DESCRIBE(EnemyFlyIn) {}

using Grid = ItemGridPositionManager;

void EnemyFlyIn::Launch(Plan plan) {
  _plan = std::move(plan);
  Grid::LockPosition(Grid::GetIntGridPositionAt(_plan.tile));
  _holdsCell = true;
  const GlobalConstant& constants = *GlobalConstant::instance();
  if (constants.enemySpawnIndicator) {
    _indicator =
        Copy(constants.enemySpawnIndicator, {.parent = &GetObject(), .position = _plan.tile + Vector3::Up() * 0.03f});
    _indicator->Find<EnemySpawnIndicator>()->StartDisplaySpawnDelay(_plan.delay);
  }
  StartRoutine(Fly());
}

Routine EnemyFlyIn::Fly() {
  const Ref<GlobalConstant> constants = GlobalConstant::instance();
  if (constants->enemySpawnParticleTrail)
    _trail = Copy(constants->enemySpawnParticleTrail, {.parent = &GetObject(), .position = _plan.from});
  co_await Seconds(_plan.delay);
  // Asked again before landing, since the manager can go or be disabled during the flight. In that
  // case the enemy stays in _plan for OnDisabled.
  if (IsWelcome()) {
    RaiseIfSet(VariableGetter::GetMonsterSpawnIndicatorShowedEvent());
    _plan.onTakeOff();
  }
  for (float time = 0; time < constants->itemResourceFallDuration; time += Time::Delta()) {
    if (_trail) _trail->SetPosition(OnArc(time / constants->itemResourceFallDuration));
    co_await NextFrame();
  }
  if (_trail) _trail->SetPosition(_plan.tile);
  if (IsWelcome()) Land();
  ReleaseCell();
  Destroy(&GetObject(), 1);  // when the trail has faded
}

// Moves evenly from start to tile in the plane while the height rises to a peak and falls again.
// The peak lies above the mean height of both ends by the flight distance, kept between
// itemResTossHeight and 10. With both ends at height 0, a distance of 6 and a toss height of 2,
// the peak is 6; a share of 0.25 gives OutQuad(0.5) = 0.75 and a height of 4.5.
Vector3 EnemyFlyIn::OnArc(float share) const {
  const float arc = Clamp(Distance(_plan.from, _plan.tile), GlobalConstant::instance()->itemResTossHeight, 10.0f);
  const float peak = arc + (_plan.from.y + _plan.tile.y) / 2;
  Vector3 position = Lerp(_plan.from, _plan.tile, share);
  position.y = share < 0.5f ? Lerp(_plan.from.y, peak, Evaluate(Ease::OutQuad, share * 2))
                            : Lerp(peak, _plan.tile.y, Evaluate(Ease::InQuad, share * 2 - 1));
  return position;
}

bool EnemyFlyIn::IsWelcome() const {
  return EnemyBehaviourManager::instance && EnemyBehaviourManager::instance->IsEnabled();
}

void EnemyFlyIn::Land() {
  SpecialEffects::Poof(_plan.tile, 1);
  // Taken out of the plan so that OnDisabled can't send a landed enemy back to the pool.
  const Ref<EnemyBehaviour> enemy = std::exchange(_plan.enemy, {});
  if (!enemy) return;
  enemy->SetPosition(_plan.tile);
  enemy->spawningSpot = _plan.tile;
  enemy->SetActive(true);
  enemy->movement->SetWalkmapAgentPos(_plan.tile);
  enemy->senses->AggroNewTarget(EnemyBehaviour::GetRandomPlayerCharacter());
  enemy->SetAsBoss(_plan.isBoss);
  RaiseIfSet(VariableGetter::GetMonsterSpawnEvent(), enemy);
}

void EnemyFlyIn::ReleaseCell() {
  // Fly and OnDisabled both get here, and the exchange lets the cell be unlocked once.
  if (std::exchange(_holdsCell, false)) Grid::UnlockPosition(Grid::GetIntGridPositionAt(_plan.tile));
  if (_indicator) Destroy(_indicator);
}

/// An enemy that has not landed goes back to its pool.
void EnemyFlyIn::OnDisabled() {
  ReleaseCell();
  if (const Ref<EnemyBehaviour> enemy = std::exchange(_plan.enemy, {})) {
    enemy->isAlive = false;
    EnemyBehaviourManager::NoteEnemySetPerKind(enemy->GetEnemyName(), false, enemy);
    if (MonsterPool::Instance) MonsterPool::Instance->ReturnToPool(enemy);
  }
}

}  // namespace gearlock
