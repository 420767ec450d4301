#pragma once
#include "game/core/Core.h"

namespace gearlock {

class GameEventTankShoot;
class ItemResourceInstanceData;

/// Where a tank is hit.
class UITankHitboxView : public Component {
  ENGINE_CLASS(UITankHitboxView, Component)

 public:
  void OnGetHit(Shared<ItemResourceInstanceData> data);

 private:
  Ref<GameEventTankShoot> onGetHitEvent;
};

}  // namespace gearlock
