#pragma once
#include "game/tank/devices/Device.h"

namespace gearlock {

class GameEventTankShoot;
class ItemResourceData;
class TankThrowableHazzard;

/// Fires at the enemy by itself, and throws something onto the floor with each shot.
class ModifierObjectAutoCannonController : public Device {
  ENGINE_CLASS(ModifierObjectAutoCannonController, Device)

 public:
  void Begin();
  void SetSpawnActive(bool isActive) { _spawnActive = isActive; }
  void EventGameOver();
  /// One shot with its wind-up. Clients show the host's.
  void Attack(int direction, Vector3 tossTarget) { StartRoutine(SetAttackCorout(direction, tossTarget)); }

 private:
  Routine KeepShooting();
  Routine SetAttackCorout(int direction, Vector3 tossTarget);
  /// The origin when no cell is free.
  Vector3 GetTossRandomPositon(float idealDistance) const;

  float shootTimeWindup = 2, shootCooldown = 10;  // seconds
  Ref<ItemResourceData> projectileData;
  Ref<SceneObject> testCharge, testShoot;  // shown during the wind-up, and after it
  Ref<GameEventTankShoot> eventTankShoot;
  Ref<TankThrowableHazzard> hazardPrefab;
  bool _spawnActive = true;
};

}  // namespace gearlock
