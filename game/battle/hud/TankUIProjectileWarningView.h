#pragma once
#include "game/core/Core.h"

namespace gearlock {

class GameEventBool;
class TankProjectileMidAirSet;

/// The signs that warn of an enemy projectile near the players' tank.
/// They show while one is to the left of this object.
class TankUIProjectileWarningView : public Component {
  ENGINE_CLASS(TankUIProjectileWarningView, Component)

 public:
  static inline GameLocal<Ref<TankUIProjectileWarningView>> instance;

  void UpdateWarningSignVisibility();

  List<Ref<SceneObject>> warningSigns;

 private:
  void OnWake() override {
    if (!instance) instance = this;
  }
  void OnUpdate() override { UpdateWarningSignVisibility(); }

  Ref<TankProjectileMidAirSet> tpEnemySet;
  Ref<GameEventBool> _warningTrigger;

  bool isWarningOn = false;
};

}  // namespace gearlock
