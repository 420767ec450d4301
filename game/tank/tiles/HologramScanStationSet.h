#pragma once
#include "game/core/AssetPath.h"

namespace gearlock {

class ConveyorScanStation;

/// The stations that scan a belt and show it as a hologram elsewhere; they enter and leave by themselves.
/// Unfinished: there are no scan stations yet.
class HologramScanStationSet : public DataAsset {
  ENGINE_CLASS(HologramScanStationSet, DataAsset)

 public:
  ASSET(HologramScanStationSet, GetActiveSet, "RuntimeSets/HologramScanStationSet_Active");

  List<Ref<ConveyorScanStation>> items;

  List<Ref<ConveyorScanStation>> GetArray() const;
};

}  // namespace gearlock
