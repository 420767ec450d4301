#pragma once
#include "game/tank/tiles/TileEffector.h"

namespace gearlock {

class ChargingStationSet;

/// The floor tile for worn belts. Belts break only while there is one.
/// Unfinished: it only tells that it is there, and repairs nothing yet.
class ConveyorChargingStation : public TileEffector {
  ENGINE_CLASS(ConveyorChargingStation, TileEffector)

 private:
  void OnEnabled() override;
  void OnDisabled() override;

  Ref<ChargingStationSet> activeStationSet;
};

}  // namespace gearlock
