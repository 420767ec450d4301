#pragma once
#include "engine/net/NetworkBehaviour.h"
#include "game/core/Core.h"

namespace gearlock {

class EnemyState;
class ViewMirror;

/// Gives each of the host's enemies its mirror. One in every gameplay scene of a session.
class EnemyNetworkMgr : public NetworkBehaviour {
  ENGINE_CLASS(EnemyNetworkMgr, NetworkBehaviour)

 public:
  static inline GameLocal<Ref<EnemyNetworkMgr>> Instance;

  /// An enemy gets one mirror, however often it asks; a kind without a mirror of its own gets the first.
  void SpawnEnemy(const std::string& enemy_name, Ref<SceneObject> objToListen);
  static bool HasMirror(const std::string& kind);
  Ref<EnemyState> GetEnemyState(const std::string& name) const;

 private:
  void OnSpawned() override;

  List<Ref<SceneObject>> EnemyPrefab;  // the mirrors, each named like its enemy
  List<Ref<EnemyState>> AllEnemyStates;

  List<Ref<ViewMirror>> _mirrors;
};

}  // namespace gearlock
