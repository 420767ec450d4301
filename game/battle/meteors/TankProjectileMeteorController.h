#pragma once
#include "game/core/ui/BaseController.h"

namespace gearlock {

class TankProjectileMeteorView;
class TankProjectileMidAirSet;
class TankProjectileMidAirView;

/// Lets a meteor fall towards the players' floor in step with each enemy projectile that comes near. It explodes when
/// the projectile hits or is stopped.
class TankProjectileMeteorController : public BaseControllerScenebound {
  ENGINE_CLASS(TankProjectileMeteorController, BaseControllerScenebound)

 public:
  void ClearAllProjectile();

 private:
  struct MeteorPairData {
    Ref<TankProjectileMidAirView> midair;
    Ref<TankProjectileMeteorView> meteor;
  };

  void OnUpdate() override;
  void TryAddMeteor(const Ref<TankProjectileMidAirView>& projectile);

  Ref<TankProjectileMeteorView> meteorPrefab;
  Ref<TankProjectileMidAirSet> tpMidAirEnemySet;
  float minDistance = 0.5f;  // share of the strip at which a meteor appears

  List<MeteorPairData> managedProjectile;
};

}  // namespace gearlock
