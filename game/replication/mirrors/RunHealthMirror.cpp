#include "game/replication/mirrors/RunHealthMirror.h"

#include "engine/net/Describe.h"
#include "game/data/definitions/TankData.h"
#include "game/replication/HealthTankNetworkController.h"

namespace gearlock {

DESCRIBE(RunHealthMirror) { REPLICATED(_maxHealth, _health); }

void RunHealthMirror::OnLateUpdate() {
  if (!IsSpawned()) return;
  // In a battle both tanks have a mirror of their own, which knows of the end before the last value is here.
  if (!HasStateAuthority() && HealthTankNetworkController::instance) return;
  HealthTankNetworkController::Mirror(*this, _maxHealth, TankData::GetTankMaxHealth(false));
  HealthTankNetworkController::Mirror(*this, _health, TankData::GetTankHealth(false));
}

}  // namespace gearlock
