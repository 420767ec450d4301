#pragma once
// The kinds of buff. Times are in seconds; applying one that is on restarts it and raises its stack.
#include "game/battle/buffs/TankBuff.h"

namespace gearlock {

class GameEventInt;

/// Damage over time, for each stack.
class TankBuffBurn : public TankBuff {
  ENGINE_CLASS(TankBuffBurn, TankBuff)

 public:
  Shared<TankBuffInstance> CreateInstance() override;

  int damagePerTick = 0;
  float tickInterval = 0;
  int totalTick = 0;
  Ref<GameEventInt> buffBurnEvent, buffBurnTickEvent;  // carry the stack
};

/// The tank takes more damage, whatever the stack.
class TankBuffCorrosive : public TankBuff {
  ENGINE_CLASS(TankBuffCorrosive, TankBuff)

 public:
  Shared<TankBuffInstance> CreateInstance() override;

  float damageMultiplier = 1;
  float duration = 0;
};

/// Slows the enemy tank's AI, once for each stack.
class TankBuffFreeze : public TankBuff {
  ENGINE_CLASS(TankBuffFreeze, TankBuff)

 public:
  Shared<TankBuffInstance> CreateInstance() override;

  float duration = 0;
  Ref<GameEventInt> buffFreezeEvent;  // carries the stack
  Ref<StackableEffectorAdditionMultiplicationPair> aiSpeedEffector;
};

/// Sets the tank's speed.
class TankBuffRage : public TankBuff {
  ENGINE_CLASS(TankBuffRage, TankBuff)

 public:
  Shared<TankBuffInstance> CreateInstance() override;

  float rageSpeed = 1;
  float duration = 0;
};

}  // namespace gearlock
