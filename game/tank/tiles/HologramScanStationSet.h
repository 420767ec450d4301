#pragma once
#include "game/core/AssetPath.h"

namespace gearlock {

class ConveyorHologramResultBox;
class ConveyorScanStation;

/// The stations that scan a belt and show it as a hologram elsewhere; they enter and leave by themselves.
class HologramScanStationSet : public DataAsset {
  ENGINE_CLASS(HologramScanStationSet, DataAsset)

 public:
  ASSET(HologramScanStationSet, GetActiveSet, "RuntimeSets/HologramScanStationSet_Active");

  List<Ref<ConveyorScanStation>> items;

  void Add(Ref<ConveyorScanStation> station);
  void Remove(Ref<ConveyorScanStation> station);
  List<Ref<ConveyorScanStation>> GetArray() const;
  /// None of an empty set.
  Ref<ConveyorScanStation> GetRandomStation() const;
};

/// The boxes that show those holograms.
class HologramResultBoxSet : public DataAsset {
  ENGINE_CLASS(HologramResultBoxSet, DataAsset)

 public:
  List<Ref<ConveyorHologramResultBox>> items;

  void Add(Ref<ConveyorHologramResultBox> box);
  void Remove(Ref<ConveyorHologramResultBox> box);
  List<Ref<ConveyorHologramResultBox>> GetArray() const;
  // None when there is no such box.
  Ref<ConveyorHologramResultBox> GetRandomStation() const;
  Ref<ConveyorHologramResultBox> GetRandomUnpairedStation() const;
};

}  // namespace gearlock
