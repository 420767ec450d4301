#pragma once
#include "engine/net/NetworkBehaviour.h"
#include "game/core/Core.h"

namespace engine {
class Animator;
}  // namespace engine

namespace gearlock {

class ItemResourceColor;
class ProjectileScrapController;
class ProjectileScrapSet;

/// The scrap spawner: throws out a piece every few seconds and whenever it is punched, until the floor is full.
/// In a session only the host makes scrap.
class ProjectileCrafter : public NetworkBehaviour {
  ENGINE_CLASS(ProjectileCrafter, NetworkBehaviour)

 public:
  static const List<Ref<ProjectileCrafter>>& ActiveProjectileCrafter() { return *_activeProjectileCrafter; }

  /// Starts the timed spawning.
  void Begin();
  /// On a client nothing: two peers may disagree whether a fist has reached it.
  void OnPunched();
  void SetMaximumSpawn(int count);
  void SetSpawnActive(bool isActive) { _spawnActive = isActive; }
  /// False while spawning is paused or the floor is full.
  bool SpawnScrap();
  /// Whatever the cap says. A negative type picks one that the recipes need.
  void ForceSpawnScrap(int scrapType);
  void TossProjectile(bool autoTossToRecycler, Ref<ProjectileScrapController> newScrap);
  /// Clients make no scrap of it: theirs comes as network objects.
  void SendDataSpawnScrap(int type, Vector3 pos);
  void RPCSetSpawnScrapToClient(int type, Vector3 pos);

  // For tutorials.
  void CoordinateForceSpawnScrap(int scrapType);
  void SpawnAllRecipes(List<int> colors);
  void ForceSpawnRightScrap();
  void ForceScrapFromTargetColor(Ref<ItemResourceColor> color);
  void ForceSpawnWrongScrap();

  void OnActiveScrapChange();
  void SetCooldDown(bool isOnCooldown);
  void RPCSetCooldownState(bool isOnCooldown);
  void RPCPunched();

  bool startSpawn = false;  // all players have arrived

 private:
  void OnEnabled() override;
  void OnDisabled() override;
  Routine SpawnOverTime();
  bool IsFloorFull() const;

  static inline GameLocal<List<Ref<ProjectileCrafter>>> _activeProjectileCrafter;
  static inline GameLocal<Ref<ProjectileCrafter>> _forceSpawnCoordinator;

  Ref<ProjectileScrapController> projectileScrapTemplate, heavyProjectileScrapTemplate;
  Ref<Animator> animator;
  Ref<SceneObject> scrapSpawnPosition;
  float delayBetweenSpawn = 5;  // seconds
  float scrapTossDistance = 5;  // when no cell beside it is free
  int defaultMaximumScrapOnFloor = 6;
  Ref<ProjectileScrapSet> activeScrapSet;
  Ref<SceneObject> forceSpawnListeners;  // active on one spawner only

  bool isUseHeavy = false;
  bool isForcePurpleOnly = false;
  int maximumScrapOnFloor = 6;
  bool _spawnActive = true;
  float _spawnCounterTime = 0;
  Routine _spawning;
};

}  // namespace gearlock
