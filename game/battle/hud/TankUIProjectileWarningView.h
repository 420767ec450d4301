#pragma once
#include "game/core/Core.h"

namespace gearlock {

/// The signs that warn of an enemy projectile near the players' tank.
/// Unfinished: it doesn't watch for projectiles yet.
class TankUIProjectileWarningView : public Component {
  ENGINE_CLASS(TankUIProjectileWarningView, Component)

 public:
  static inline GameLocal<Ref<TankUIProjectileWarningView>> instance;

  List<Ref<SceneObject>> warningSigns;

 private:
  void OnWake() override {
    if (!instance) instance = this;
  }
};

}  // namespace gearlock
