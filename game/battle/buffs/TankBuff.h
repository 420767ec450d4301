#pragma once
#include "game/battle/buffs/TankProjectileModifier.h"
#include "game/core/util/StackableEffector.h"

namespace gearlock {

class DebuffHazardManager;
class TankBuffController;
class TankBuffInstance;

/// What a projectile leaves on the tank that it hits, or a modifier gives to a tank.
class TankBuff : public TankProjectileModifier {
  ENGINE_CLASS(TankBuff, TankProjectileModifier)

 public:
  virtual Shared<TankBuffInstance> CreateInstance();

  Ref<SceneObject> vfxDamage;    // where a projectile that carries it reaches a tank
  Ref<SceneObject> vfxOnDebuff;  // on the tank while it lasts
  Ref<StackableEffectorAdditionMultiplicationPair> animationSpeedEffector;
  bool hasNoDuration = false;  // ends right after it is applied
  int maxNumberOfStack = 1;
};

/// One buff on one tank.
class TankBuffInstance : public Record {
 public:
  explicit TankBuffInstance(Ref<TankBuff> buff) : data(buff) {}

  /// Brings the buff's hazard aboard the players' tank, if it has one.
  virtual void ApplyBuff(TankBuffController& controller);
  /// The buff is applied once more while it is on.
  virtual void AddBuffStack(TankBuffController& controller) {}
  virtual void UpdateBuffEffect(TankBuffController& controller) {}
  virtual void OnBuffRemoved(TankBuffController& controller) {}

  Ref<TankBuff> data;
  int currentStack = 1;
  Ref<DebuffHazardManager> hazardManager;

 protected:
  void RaiseStack() { currentStack = std::min(currentStack + 1, data->maxNumberOfStack); }

 private:
  void SpawnHazard(TankBuffController& controller);
};

}  // namespace gearlock
