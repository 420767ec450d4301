#pragma once
#include "game/core/Core.h"

namespace gearlock {

/// Spawns and drives the enemies aboard the tank.
class EnemyBehaviourManager : public Component {
  ENGINE_CLASS(EnemyBehaviourManager, Component)

 public:
  static inline GameLocal<Ref<EnemyBehaviourManager>> instance;

 private:
  void OnWake() override { instance = this; }
};

}  // namespace gearlock
