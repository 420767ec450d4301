#pragma once
#include "game/core/Core.h"

namespace gearlock {

class EnemyBehaviour;

/// Spawns and drives the enemies aboard the tank.
/// Unfinished: it places enemies without fly-in or limits, and doesn't drive them yet.
class EnemyBehaviourManager : public Component {
  ENGINE_CLASS(EnemyBehaviourManager, Component)

 public:
  static inline GameLocal<Ref<EnemyBehaviourManager>> instance;

  /// Onto a free cell. None on a client, without a manager, a free cell or an enemy of that name.
  static Ref<EnemyBehaviour> SpawnEnemyWithRandomPosition(const std::string& monsterName, Vector3 startPosition);
  /// Called when a cutscene or the end of the game begins. No enemy reacts to it.
  static void DeactivateAllEnemiesAggro() {}

 private:
  void OnWake() override { instance = this; }
};

}  // namespace gearlock
