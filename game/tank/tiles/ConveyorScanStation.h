#pragma once
#include "game/core/AssetPath.h"
#include "game/tank/tiles/TileEffector.h"

namespace engine {
class Animator;
}

namespace gearlock {

class ConveyorHologramResultBox;
class GameEvent;
class HologramResultBoxSet;
class HologramScanStationSet;

/// A floor tile whose belt appears as a hologram in the box that it is paired with. What rides the hologram wears the
/// belt.
class ConveyorScanStation : public TileEffector {
  ENGINE_CLASS(ConveyorScanStation, TileEffector)

 public:
  /// With a box that is still free, in the next frame.
  void Pairing();
  void PairWith(Ref<ConveyorHologramResultBox> box);
  void ReleasePair();

  void OnConveyorEnter(Ref<PipeAssembler> enteringConveyor) override;
  void OnConveyorExit(Ref<PipeAssembler> exitingConveyor) override;
  void ThrowActiveConveyor();
  void OnResultBoxPassed();

 private:
  ASSET(GameEvent, HologramSpawnEvent, "EventTrigger/Gameplay/Trigger_Gameplay_Hologram_Spawn");

  void OnEnabled() override;
  void OnDisabled() override;
  Routine PairSoon();
  void CopyConveyorStateToResult();

  Ref<Animator> animator;
  Ref<HologramScanStationSet> runtimeSetActive;
  Ref<HologramResultBoxSet> resultBoxSet;

  List<Ref<PipeAssembler>> conveyors;  // in order of arrival
  Ref<ConveyorHologramResultBox> pairedResultBox;
};

/// Pairs all stations and boxes anew, at random.
class TankHologramManager : public Component {
  ENGINE_CLASS(TankHologramManager, Component)

 public:
  void InitializePairing();

 private:
  Ref<HologramScanStationSet> hologramScanStationSet;
  Ref<HologramResultBoxSet> hologramResultBoxSet;
};

}  // namespace gearlock
