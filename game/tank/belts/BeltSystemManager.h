#pragma once
#include "game/core/Core.h"

namespace gearlock {

class FloatVariable;
class GameEvent;
class PipeAssembler;

/// Sets the speed of all belts from the battle effects, and wears them out where the difficulty asks for it.
class BeltSystemManager : public Component {
  ENGINE_CLASS(BeltSystemManager, Component)

 public:
  void GameStart();
  void UpdateConveyorSpeed();
  float GetBreakDelay() const;
  void NotifyConveyorPassingItem(Ref<PipeAssembler> belt);
  void UpdateChargingStationAvailability();

  // These warn loose belts, which break some items later; never while there is no station to repair them.
  void BreakRandomConveyor(int count) { BreakRandomConveyor(count, false, false); }
  void BreakRandomConveyorFromInteruption(int count);
  void BreakRandomConveyor(int count, bool isFromInteruption, bool guaranteedHitConnected);

  void TemporaryFixRandomConveyor(int count);
  void TossRandomConnectedConveyor(int count);

 private:
  void OnEnabled() override;
  void OnStart() override;
  void OnUpdate() override;
  void OnDisabled() override;

  Ref<GameEvent> onSpeedChangedEvent;
  Ref<FloatVariable> varConveyorBeltSpeed;
  float defaultRandomTossDistance = 10;

  float counterUntilNextDelay = -1;  // seconds
  bool _initiliazed = false;
  bool _isChargingStationAvailable = true;
};

}  // namespace gearlock
