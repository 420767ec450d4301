/*
 * Makes a RuntimeSet of conveyor charging stations an asset class, with a getter for the set of
 * active stations.
 */
#pragma once
#include "game/core/AssetPath.h"
#include "game/core/observable/RuntimeSet.h"

namespace gearlock {

class ConveyorChargingStation;

class ChargingStationSet : public RuntimeSet<Ref<ConveyorChargingStation>> {
  ENGINE_CLASS(ChargingStationSet, RuntimeSet)

 public:
  ASSET(ChargingStationSet, GetActiveStationSet, "RuntimeSets/ChargingStationActiveSet");
};

}  // namespace gearlock
