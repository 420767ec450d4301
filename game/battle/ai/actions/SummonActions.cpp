/*
 * Sends boarders and special-attack drones at the players' tank as steps of an enemy pattern.
 * Named enemies are spawned directly, while spending from the buffer is only signalled through a
 * trigger event. Summoning and clearing a drone work as a pair around the static
 * IsSpecialAttackOn: the first sets it and fits the drone to crew size and difficulty, the second
 * resets it and ends the active drones.
 */
#include "game/battle/ai/actions/SummonActions.h"

#include "game/battle/ai/TankAIPatternController.h"
#include "game/battle/drones/SpecialAttackDroneController.h"
#include "game/character/Crew.h"
#include "game/core/events/TypedEvents.h"
#include "game/data/definitions/DifficultyVariable.h"
#include "game/data/registry/EnemySet.h"
#include "game/data/registry/GlobalConstant.h"
#include "game/data/registry/VariableGetter.h"
#include "game/enemy/EnemyBehaviour.h"
#include "game/enemy/EnemyBehaviourManager.h"

namespace gearlock {

DESCRIBE(TankAIActionSummonEnemy) {
  FIELDS(SpawnEnemy, countedAsMonsterValueBufferReduction, isLimitedByMaxEnemy);
  description.Names("boarder", "SpawnEnemy", SpawnEnemy);
}
DESCRIBE(TankAIActionSummonEnemyFromBuffer) { FIELDS(isForced); }
DESCRIBE(TankAIActionSummonDrone) {
  FIELDS(DroneSpawned, DroneStatingHealthPerPlayer, DroneAdditionalHealthPerDifficulty, DroneStartingSpeedPerPlayer,
         DroneAdditionalSpeedPerDifficulty, ImageOnDroneName, isUsingWindup, isUsingRecovery);
  description.Names("boarder", "DroneSpawned", DroneSpawned);
}
DESCRIBE(TankAIActionClearDrone) {}

namespace {

constexpr Vector3 kBoardersComeFrom{48, -3, 31};

}  // namespace

void TankAIActionSummonEnemy::StartAction(TankAIPatternController&) {
  const GlobalConstant& rules = *GlobalConstant::instance();
  int count = SpawnEnemy.Count();
  // The free places are counted once, before the loop. With a maximum of 8, 6 enemies active and 5
  // names listed, min(5, 2) spawns the first two; at or over the maximum the count is 0 or less
  // and nothing spawns.
  if (isLimitedByMaxEnemy) count = std::min(count, rules.enemyMaximumSpawned() - rules.activeEnemySet->items.Count());
  for (int i = 0; i < count; ++i) {
    EnemyBehaviourManager::SpawnEnemyWithRandomPosition(SpawnEnemy[i], kBoardersComeFrom);
    if (countedAsMonsterValueBufferReduction) EnemyBehaviourManager::ReduceBuffer(SpawnEnemy[i]);
  }
}

void TankAIActionSummonEnemyFromBuffer::StartAction(TankAIPatternController&) {
  if (isForced)
    VariableGetter::GetSpawnEnemyFromBufferForceTrigger()->Raise(true);
  else
    VariableGetter::GetSpawnEnemyFromBufferTrigger()->Raise();
}

void TankAIActionSummonDrone::StartAction(TankAIPatternController& controller) {
  if (DroneSpawned.empty()) return;
  const Ref<EnemyBehaviour> enemy =
      EnemyBehaviourManager::SpawnEnemyWithRandomPosition(DroneSpawned, kBoardersComeFrom);
  if (!enemy) return;

  const auto players = static_cast<float>(CrewSize());
  const float difficulty = VariableGetter::GetDifficultyData()->CurrentBattleDifficulty;
  // If the curve gives 40 for this crew, at 10 per difficulty and difficulty 3, health is 40 + 30
  // = 70.
  const int health =
      RoundToInt(DroneStatingHealthPerPlayer.Evaluate(players) + DroneAdditionalHealthPerDifficulty * difficulty);
  const float speed = DroneStartingSpeedPerPlayer.Evaluate(players) + DroneAdditionalSpeedPerDifficulty * difficulty;
  const float duration = (isUsingWindup ? controller.GetScalledWindupTime() : 0) +
                         (isUsingRecovery ? controller.GetScalledRecoveryTime() : 0);
  // Set only after a successful spawn, so a failed one doesn't mark an attack as running.
  SpecialAttackDroneController::IsSpecialAttackOn = true;
  if (const auto drone = enemy->Find<SpecialAttackDroneController>())
    drone->Initialize(SpecialAttackDroneController::BodyOf(controller.Model().Slot()), ImageOnDroneName, duration,
                      health, speed);
}

void TankAIActionClearDrone::StartAction(TankAIPatternController&) {
  SpecialAttackDroneController::IsSpecialAttackOn = false;
  // The loop walks a copy, so a drone that leaves the set as it ends can't disturb it.
  for (const auto& drone : List(SpecialAttackDroneSet::GetActiveDroneSet()->Items())) drone->Suicide();
}

}  // namespace gearlock
