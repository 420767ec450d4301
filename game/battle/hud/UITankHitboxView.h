#pragma once
#include "game/core/Core.h"

namespace gearlock {

class GameEventTankShoot;
class ItemResourceInstanceData;
class TankProjectileMidAirView;

/// Where a tank is hit.
class UITankHitboxView : public Component {
  ENGINE_CLASS(UITankHitboxView, Component)

 public:
  void OnGetHit(Shared<ItemResourceInstanceData> data);
  void OnGetHit(Ref<TankProjectileMidAirView> midAir);

 private:
  Ref<GameEventTankShoot> onGetHitEvent;
};

}  // namespace gearlock
