#include "game/tank/belts/PowerReceiver.h"

#include "engine/object/Describe.h"
#include "game/tank/belts/ConnectibleObject.h"

namespace gearlock {

DESCRIBE(PowerReceiver) {
  REQUIRES(ConnectibleObject);
  FIELDS(maxPowerStorage, powerOnMinThreshold, onTurnedOn, onTurnedOff);
  OPERATIONS(ReceivePulse);
}

void PowerReceiver::OnWake() { Find<ConnectibleObject>()->SetOnPoweredOn({this, &Self::ReceivePulse}); }

void PowerReceiver::OnUpdate() {
  if (_currentPower >= 0) _currentPower -= Time::Delta();
  if (currentConnectionIsPowered && _currentPower <= maxPowerStorage - 1) {
    _currentPower += 1;
    currentConnectionIsPowered = false;
  }

  const bool hasEnough = _currentPower >= powerOnMinThreshold;
  if (std::exchange(isActivated, hasEnough) == hasEnough) return;
  if (hasEnough)
    onTurnedOn();
  else
    onTurnedOff();
}

}  // namespace gearlock
