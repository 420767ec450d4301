/*
 * Implements how burn, corrosion, freeze and rage act on a tank over time. Each asset creates its
 * own instance, which the controller applies, stacks, updates and finally removes. Burn counts
 * ticks, while the other three share a timer that a repeat resets. Whatever ApplyBuff changes on
 * the tank has to be undone in OnBuffRemoved, because the controller calls that for every ending,
 * whether by time, by hazard or by clearing.
 */
#include "game/battle/buffs/TankBuffKinds.h"

#include "game/battle/buffs/TankBuffController.h"
#include "game/core/events/TypedEvents.h"
#include "game/data/registry/GlobalConstant.h"
#include "game/stage/hazards/HazardBurnManager.h"
#include "game/stage/hazards/HazardFreezeManager.h"
#include "game/stage/hazards/HazardRustManager.h"

namespace gearlock {

DESCRIBE(TankBuffBurn) { FIELDS(damagePerTick, tickInterval, totalTick, buffBurnEvent, buffBurnTickEvent); }
DESCRIBE(TankBuffCorrosive) { FIELDS(damageMultiplier, duration); }
DESCRIBE(TankBuffFreeze) { FIELDS(duration, buffFreezeEvent, aiSpeedEffector); }
DESCRIBE(TankBuffRage) { FIELDS(rageSpeed, duration); }

namespace {

class TankBuffBurnInstance : public TankBuffInstance {
 public:
  using TankBuffInstance::TankBuffInstance;

  void ApplyBuff(TankBuffController& controller) override {
    // The base call comes first because it creates hazardManager, which Ignite looks at.
    TankBuffInstance::ApplyBuff(controller);
    Ignite(1);
  }

  void AddBuffStack(TankBuffController&) override {
    // Only the count restarts, not _timer, so repeated hits can't delay the next tick. With
    // totalTick 5, a hit after 3 ticks allows 5 more, 8 in all.
    _tickCounter = 0;
    RaiseStack();
    Ignite(currentStack);
  }

  void UpdateBuffEffect(TankBuffController& controller) override {
    const TankBuffBurn& burn = burnData();
    _timer += Time::Delta();
    if (_timer < burn.tickInterval) return;
    // Subtracting keeps the remainder, so the pace doesn't drift: with an interval of 1, a timer
    // at 1.05 ticks and goes on from 0.05. An update makes at most one tick, even after a long
    // frame.
    _timer -= burn.tickInterval;
    ++_tickCounter;
    // Stack 3 at 2 per tick deals 6.
    controller.BurnDamageTank(currentStack * burn.damagePerTick);
    if (const auto fires = hazardManager.As<HazardBurnManager>()) fires->BurnTickEffect(currentStack);
    RaiseIfSet(burn.buffBurnTickEvent, currentStack);
    // If the damage above has already cleared the buffs, this call is ignored.
    if (_tickCounter >= burn.totalTick) controller.RemoveBuff(this);
  }

 private:
  /// The channel speaks of either tank, so the hazard doesn't listen to it.
  void Ignite(int stack) {
    if (const auto fires = hazardManager.As<HazardBurnManager>()) fires->StartBurn(stack);
    RaiseIfSet(burnData().buffBurnEvent, stack);
  }

  // The cast holds because TankBuffBurn::CreateInstance is what makes this instance, passing
  // itself as data.
  const TankBuffBurn& burnData() const { return *data.As<TankBuffBurn>(); }

  int _tickCounter = 0;
  float _timer = 0;
};

/// Lasts for its buff's `duration` from the latest time that it was applied.
template <class Buff>
class TimedBuffInstance : public TankBuffInstance {
 public:
  using TankBuffInstance::TankBuffInstance;

  void AddBuffStack(TankBuffController&) override {
    _timer = 0;
    RaiseStack();
  }

  void UpdateBuffEffect(TankBuffController& controller) override {
    _timer += Time::Delta();
    if (_timer >= Data().duration) controller.RemoveBuff(this);
  }

 protected:
  const Buff& Data() const { return *data.template As<Buff>(); }

 private:
  float _timer = 0;
};

class TankBuffCorrosiveInstance : public TimedBuffInstance<TankBuffCorrosive> {
 public:
  using TimedBuffInstance::TimedBuffInstance;

  void ApplyBuff(TankBuffController& controller) override {
    TankBuffInstance::ApplyBuff(controller);
    if (const auto rust = hazardManager.As<HazardRustManager>()) rust->StartRust(1);
    // The modifier is shared by the whole side, so it is scaled rather than set: 1 becomes 1.5
    // with a multiplier of 1.5, and removal divides it back to 1. Different corrosive buffs can
    // thus overlap and end in any order.
    DamageModifier(controller) *= Data().damageMultiplier;
  }

  // The multiplier must not be 0, and must not change while the buff is on, or the division won't
  // restore the old value.
  void OnBuffRemoved(TankBuffController& controller) override { DamageModifier(controller) /= Data().damageMultiplier; }

 private:
  static float& DamageModifier(const TankBuffController& controller) {
    GlobalConstant& rules = *GlobalConstant::instance();
    return controller.IsAlly() ? rules.AllyDamageModifier : rules.EnemyDamageModifier;
  }
};

class TankBuffFreezeInstance : public TimedBuffInstance<TankBuffFreeze> {
 public:
  using TimedBuffInstance::TimedBuffInstance;

  void ApplyBuff(TankBuffController& controller) override {
    TankBuffInstance::ApplyBuff(controller);
    Freeze(1);
    controller.AddAISpeedEffector(Data().aiSpeedEffector);
  }

  void AddBuffStack(TankBuffController& controller) override {
    // Checked before the stack rises, so effectors match stacks: with a maximum of 3, repeats at
    // stacks 1 and 2 add one each, and a repeat at 3 only restarts the time.
    if (currentStack < data->maxNumberOfStack) controller.AddAISpeedEffector(Data().aiSpeedEffector);
    // Has to precede Freeze, which reports the raised stack.
    TimedBuffInstance::AddBuffStack(controller);
    Freeze(currentStack);
  }

  void OnBuffRemoved(TankBuffController& controller) override {
    // Takes off the effectors of all stacks together, since the buff ends as a whole.
    controller.RemoveAllAISpeedEffector(Data().aiSpeedEffector);
  }

 private:
  void Freeze(int stack) {
    if (const auto ice = hazardManager.As<HazardFreezeManager>()) ice->StartFreeze(stack);
    RaiseIfSet(Data().buffFreezeEvent, stack);
  }
};

class TankBuffRageInstance : public TimedBuffInstance<TankBuffRage> {
 public:
  using TimedBuffInstance::TimedBuffInstance;

  void ApplyBuff(TankBuffController& controller) override {
    TankBuffInstance::ApplyBuff(controller);
    controller.SetTankSpeed(Data().rageSpeed);
  }

  // The speed from before isn't remembered here; the reset event leaves restoring it to its
  // listeners.
  void OnBuffRemoved(TankBuffController& controller) override { controller.ResetTankSpeed(); }
};

}  // namespace

Shared<TankBuffInstance> TankBuffBurn::CreateInstance() { return Make<TankBuffBurnInstance>(this); }
Shared<TankBuffInstance> TankBuffCorrosive::CreateInstance() { return Make<TankBuffCorrosiveInstance>(this); }
Shared<TankBuffInstance> TankBuffFreeze::CreateInstance() { return Make<TankBuffFreezeInstance>(this); }
Shared<TankBuffInstance> TankBuffRage::CreateInstance() { return Make<TankBuffRageInstance>(this); }

}  // namespace gearlock
