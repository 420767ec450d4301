/*
 * Creates enemies from the entries in spawnData, unless the role is client. Spawn makes a single
 * enemy for a plain entry and starts a routine for a continuous one; both use SpawnAnEnemy and
 * pass the enemy's death on to the entry's onKilled. Plain entries then go to
 * EnemyBehaviourManager for their respawn, while continuous ones lower their count in
 * activeEnemyTracker, which makes room for the next.
 */
#include "game/enemy/spawn/EnemySpawner.h"

#include "game/enemy/EnemyBehaviour.h"
#include "game/enemy/EnemyBehaviourManager.h"
#include "game/session/Role.h"

namespace gearlock {

DESCRIBE(EnemyVariable) { FIELDS(Value); }
DESCRIBE(EnemiesVariable) { FIELDS(Value); }
DESCRIBE(EnemySpawner) {
  FIELDS(spawnData, isOverrideWanderArea, overrideWanderArea, isActivelySpawning);
  OPERATIONS(Spawn, ForceSpawn, MassKill);
}

void EnemySpawner::Spawn(bool useSpawnAnimation) {
  if (Role::IsClient()) return;
  activeEnemyTracker.Resize(spawnData.Count());
  for (int entry = 0; entry < spawnData.Count(); ++entry) {
    if (spawnData[entry].isContinuous)
      StartRoutine(SpawnContinuously(entry));
    else
      SpawnOnce(entry, useSpawnAnimation);
  }
}

void EnemySpawner::SpawnOnce(int entry, bool useSpawnAnimation) {
  EnemySpawnerData& data = spawnData[entry];
  data.isRespawning = EnemyBehaviourManager::IsRespawning(data);
  if (data.isRespawning) return;
  // The handler keeps the index and looks the entry up when the enemy dies, so no reference into
  // spawnData has to last that long.
  SpawnAnEnemy(data.enemy, &GetObject(), useSpawnAnimation)->onKilled +=
      {this, [this, entry] {
         spawnData[entry].onKilled();
         EnemyBehaviourManager::ManageRespawn(spawnData[entry]);
       }};
}

Routine EnemySpawner::SpawnContinuously(int entry) {
  const Ref<SceneObject> parent = NewObject("Continuous", &GetObject());
  for (int created = 0; created < spawnData[entry].maxSpawnedEnemy; ++created) {
    // Waits until spawning is switched on, there is room and the interval has passed. The timer
    // also runs while the entry is full: with an interval of 5 and two allowed at once, a kill
    // after 8 seconds brings the next enemy without a further interval. While spawning is switched
    // off the timer stands still.
    for (float timer = 0; !isActivelySpawning || activeEnemyTracker[entry] >= spawnData[entry].maxActiveEnemy ||
                          timer < spawnData[entry].spawnInterval;) {
      co_await NextFrame();
      if (isActivelySpawning) timer += Time::Delta();
    }
    ++activeEnemyTracker[entry];
    SpawnAnEnemy(spawnData[entry].enemy, parent, false)->onKilled += {this, [this, entry] {
                                                                        --activeEnemyTracker[entry];
                                                                        spawnData[entry].onKilled();
                                                                      }};
    co_await NextFrame();
  }
}

Ref<EnemyBehaviour> EnemySpawner::SpawnAnEnemy(Ref<EnemyBehaviour> enemyTemplate, Ref<SceneObject> parent,
                                               bool useSpawnAnimation) {
  if (Role::IsClient()) return {};
  const Ref<EnemyBehaviour> enemy =
      Copy(enemyTemplate, {.parent = parent, .position = Position(), .rotation = Quaternion()});
  if (isOverrideWanderArea) enemy->movement->InitOverrideData(overrideWanderArea);
  enemy->movement->SetWalkmapAgentPos(Position());
  enemy->spawningSpot = Position();
  if (useSpawnAnimation) enemy->StartSpawnAnimation();
  return enemy;
}

// The enemy becomes a sibling of the spawner, so MassKill, which looks below the spawner, doesn't
// reach it.
void EnemySpawner::ForceSpawn() {
  if (spawnData.IsEmpty()) return;
  if (const Ref<EnemyBehaviour> enemy = SpawnAnEnemy(spawnData.First().enemy, GetObject().Parent(), false))
    enemy->GetObject().SetRotation(GetObject().Rotation());
}

void EnemySpawner::MassKill() {
  for (const Ref<EnemyBehaviour>& enemy : GetObject().FindAllBelow<EnemyBehaviour>())
    enemy->TryGetDamaged(std::numeric_limits<int>::max());
}

}  // namespace gearlock
