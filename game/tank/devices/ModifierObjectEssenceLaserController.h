#pragma once
#include "game/tank/devices/Device.h"

namespace gearlock {

class GameEvent;
class GameEventInt;

/// Gathers a charge from each defeated boarder, and spends each on a shot of the laser on the tank's body.
class ModifierObjectEssenceLaserController : public Device {
  ENGINE_CLASS(ModifierObjectEssenceLaserController, Device)

 public:
  void OnEnemyDefeated(Ref<SceneObject> enemy);
  void AddCharge();
  /// Boarders that are cleared away after the battle power nothing.
  void EventGameOver() { _isOver = true; }

 private:
  void RPCEnemyDefeat(Vector3 pos);
  Routine Absorb(Vector3 from);
  Routine ShootAll();

  int damageDealt = 5;
  Ref<SceneObject> absorbParticlePrefab, absorbTransform;
  Ref<SceneObject> testCharge, testShoot;  // shown during the wind-up, and after it
  Ref<GameEventInt> eventLaserShot;
  Ref<GameEvent> _onRecharge;

  int charge = 0;
  bool isReadyToAttack = true, _isOver = false;
};

}  // namespace gearlock
