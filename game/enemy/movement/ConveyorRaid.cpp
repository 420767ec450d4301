/*
 * Sends an enemy to the nearest loose belt, has it jump there and toss the belt away.
 * ChasingConveyorCorout picks the target and lets Approach walk until the enemy is in range with
 * an attack ticket. Where the path ends short, a nearby obstacle becomes the target instead. The
 * steps share the enemy's current target, which can be lost during a wait, so HasTarget is asked
 * again before its position is read.
 */
#include "game/enemy/movement/ConveyorRaid.h"

#include "engine/navigation/NavMeshAgent.h"
#include "engine/physics/Physics.h"
#include "game/character/CharacterView.h"
#include "game/data/registry/GlobalConstant.h"
#include "game/enemy/EnemyBehaviour.h"
#include "game/enemy/EnemyBehaviourManager.h"
#include "game/gameplay/grab/GrabableComponent.h"
#include "game/tank/belts/ConveyorBeltSet.h"
#include "game/tank/belts/PipeAssembler.h"

namespace gearlock {

namespace {
ConveyorBeltSet& LooseBelts() { return *GlobalConstant::instance()->conveyorBeltSetGrabableGrounded; }
}  // namespace

Routine ConveyorRaid::ChasingConveyorCorout() {
  co_await NextFrame();
  _enemy.currentTarget.SetTarget(LooseBelts().GetNearestConveyorBelt(_enemy.Position()));
  std::optional<EnemyAttackData> variation;
  if (HasTarget()) {
    // Without a variation the enemy's own attackRange counts, and the final signal is a bare
    // "Attack"; with atkIdx 2 it is "Attack2".
    variation = _enemy.attacks->GetAttackIdx();
    if (!_enemy.agent->IsOnNavMesh()) _enemy.movement->AdjustAgentPosition(5);
    _enemy.agent->ResetPath();
    co_await Approach(variation ? variation->atkRange : _enemy.attackRange);
  }
  if (!HasTarget()) {
    _enemy.Transition("Stop");
    co_return;
  }

  // The landing point is fixed before the jump, so the flight doesn't follow a target that moves.
  const Vector3 landing = _enemy.currentTarget.targetTransform()->Position();
  _enemy.movement->Face(landing);
  _enemy.attacks->ShowWarning();
  Activity jump(_enemy);
  _enemy.movement->TakeOff(jump);
  co_await _enemy.movement->JumpTo(landing);
  const bool isStillThere = ThrowConveyorByJump();
  co_await Frames(2);  // until the mesh has closed where the belt lay
  // Puts the enemy back on the mesh with its agent on before the next state takes over.
  jump.End();
  _enemy.Transition(!isStillThere ? "Stop" : "Attack" + (variation ? std::to_string(variation->atkIdx) : ""));
}

Routine ConveyorRaid::Approach(float range) {
  while (true) {
    const bool hasTicket = EnemyBehaviourManager::RequestAttackTicket();
    if (!HasTarget()) co_return;
    if (IsWithin(range) && (!_enemy.extraRangeCondition || _enemy.extraRangeCondition()) && hasTicket) co_return;
    _enemy.movement->HeadForTarget();
    // At least one frame passes in each round, or the outer loop would never yield. The path
    // status means nothing until the path has been worked out.
    do {
      _enemy.fatigueTimer += Time::Delta();
      co_await NextFrame();
    } while (_enemy.agent->IsPathPending());
    if (_enemy.agent->PathStatus() == NavMeshPathStatus::Partial) co_await DestroyObstaclesBlockingDestination(range);
  }
}

Routine ConveyorRaid::DestroyObstaclesBlockingDestination(float range) {
  if (!_enemy.agent->HasPath()) co_return;
  _enemy.movement->SetDestination(_enemy.agent->Path().corners.Last());
  // A belt cuts its own place out of the mesh, so the way to it may end short with nothing in between.
  while (HasTarget() && !IsWithin(range) && !_enemy.movement->HasArrived()) co_await NextFrame();
  if (!HasTarget() || IsWithin(range)) co_return;
  // The enemy stands at the end of a partial path and is still out of range, so something nearby
  // is taken to be in the way.
  _enemy.agent->ResetPath();
  TurnOnNearestObstacle();
  co_await Frames(2);
}

void ConveyorRaid::TurnOnNearestObstacle() {
  Ref<IEnemyTarget> nearest;
  float least = std::numeric_limits<float>::infinity();
  for (const Ref<Collider>& collider : Physics::OverlapBox(_enemy.Position(), {2, 2, 2})) {
    const float distance = Distance(collider->Position(), _enemy.Position());
    if (!collider->Find<IEnemyTarget>() || distance > least) continue;
    nearest = collider->Find<IEnemyTarget>();
    least = distance;
  }
  // With nothing to break, the cleared target ends Approach, and the raid ends with "Stop".
  if (!nearest) return _enemy.currentTarget.ClearTarget();
  _enemy.senses->AggroNewTarget(nearest);
  _enemy.StartRoutine(_enemy.senses->RedirectAfterObstacleDestruction(_enemy.GetTarget()));
}

/// A belt that somebody has picked up meanwhile is out of reach.
bool ConveyorRaid::HasTarget() const {
  const EnemyTarget& target = _enemy.currentTarget;
  return target.IsTargetValid() &&
         (target.targetType != EnemyTargetType::conveyor || LooseBelts().Items().Contains(target.targetConveyor()));
}

bool ConveyorRaid::IsWithin(float range) const {
  // Needs a target, so HasTarget comes first. Height counts in the distance.
  return Distance(_enemy.Position(), _enemy.currentTarget.targetTransform()->Position()) <= range;
}

bool ConveyorRaid::ThrowConveyorByJump() {
  if (!HasTarget()) return false;
  // An obstacle that became the target isn't tossed, but still counts as there, so the attack
  // follows.
  if (_enemy.currentTarget.targetType == EnemyTargetType::conveyor)
    _enemy.currentTarget.targetConveyor()->CompGrabable()->TossToRandomPositon(100);
  return true;
}

}  // namespace gearlock
