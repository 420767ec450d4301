#pragma once
#include "game/core/Core.h"

namespace gearlock {

/// Stores the pulses of power that its connection brings. It is on while it holds enough, and loses one a second.
class PowerReceiver : public Component {
  ENGINE_CLASS(PowerReceiver, Component)

 public:
  float currentPower() const { return _currentPower; }
  void SetOnTurnedOn(Callback<void()> listener) { onTurnedOn.AddOnce(listener); }
  void SetOnTurnedOff(Callback<void()> listener) { onTurnedOff.AddOnce(listener); }
  void ReceivePulse() { currentConnectionIsPowered = true; }

 private:
  void OnWake() override;
  void OnUpdate() override;

  float maxPowerStorage = 2, powerOnMinThreshold = 0.5f;
  WiredEvent<> onTurnedOn, onTurnedOff;

  float _currentPower = 0;
  bool currentConnectionIsPowered = false;  // a pulse is waiting
  bool isActivated = false;
};

}  // namespace gearlock
