#pragma once
#include "game/core/Core.h"

namespace gearlock {

class EnemyBehaviour;

struct EnemySpawnerData {
  Ref<EnemyBehaviour> enemy;  // a template
  bool isContinuous = false;
  int maxActiveEnemy = 0, maxSpawnedEnemy = 0;  // continuous: at once, and in all
  float spawnInterval = 0;  // seconds between two of a continuous entry; else how long a killed one stays away
  WiredEvent<> onKilled;
  ENGINE_STRUCT(EnemySpawnerData, enemy, isContinuous, maxActiveEnemy, maxSpawnedEnemy, spawnInterval, onKilled)

  void SetSpawnerId(int id) { spawnerId = id; }

  int spawnerId = 0;          // within its stage
  bool isRespawning = false;  // it was passed over last time
};

/// Puts enemies where it stands. On a client it does nothing: the host's enemies come as mirrors.
class EnemySpawner : public Component {
  ENGINE_CLASS(EnemySpawner, Component)

 public:
  void Spawn(bool useSpawnAnimation);
  Ref<EnemyBehaviour> SpawnAnEnemy(Ref<EnemyBehaviour> enemyTemplate, Ref<SceneObject> parent, bool useSpawnAnimation);
  /// The first entry's enemy, beside the spawner and not counted.
  void ForceSpawn();
  void MassKill();
  List<EnemySpawnerData>& getSpawnData() { return spawnData; }

  bool isActivelySpawning = false;  // continuous entries wait while it is not set

 private:
  void SpawnOnce(int entry, bool useSpawnAnimation);
  Routine SpawnContinuously(int entry);

  List<EnemySpawnerData> spawnData;
  bool isOverrideWanderArea = false;
  float overrideWanderArea = 0;

  List<int> activeEnemyTracker;  // how many live of each continuous entry
};

class EnemyVariable : public DataAsset {
  ENGINE_CLASS(EnemyVariable, DataAsset)

 public:
  Ref<EnemyBehaviour> Value;
};

class EnemiesVariable : public DataAsset {
  ENGINE_CLASS(EnemiesVariable, DataAsset)

 public:
  List<Ref<EnemyBehaviour>> Value;
};

}  // namespace gearlock
