#pragma once
#include "game/core/AssetPath.h"
#include "game/tank/tiles/TileEffector.h"

namespace engine {
class Animator;
class ParticleSystem;
}  // namespace engine

namespace gearlock {

class ChargingStationSet;
class GameEvent;

/// The floor tile that recharges and mends the belt on it. Belts break only while there is one, and it hides itself in
/// a battle without wear.
class ConveyorChargingStation : public TileEffector {
  ENGINE_CLASS(ConveyorChargingStation, TileEffector)

 public:
  void OnConveyorEnter(Ref<PipeAssembler> enteringConveyor) override;
  void OnConveyorExit(Ref<PipeAssembler> exitingConveyor) override;

 private:
  ASSET(GameEvent, RepairStartTrigger, "EventTrigger/Gameplay/Trigger_Fix_Station_Start");
  ASSET(GameEvent, RepairInteruptedTrigger, "EventTrigger/Gameplay/Trigger_Fix_Station_End_Not_Perfect");
  ASSET(GameEvent, RepairCompletedTrigger, "EventTrigger/Gameplay/Trigger_Fix_Station_End_Perfect");

  void OnEnabled() override;
  void OnStart() override;
  void OnUpdate() override;
  void OnDisabled() override;
  void SetRepairVisual(bool isOn);

  Ref<ParticleSystem> chargeParticle;
  Ref<Animator> animator;
  Ref<ChargingStationSet> activeStationSet;

  List<Ref<PipeAssembler>> conveyors;  // only the first is charged
  bool isRepairing = false;
};

}  // namespace gearlock
