#pragma once
#include "game/battle/buffs/TankBuff.h"

namespace gearlock {

class GameEvent;
class GameEventFloat;
class GameEventInt;
class GameEventTankBuff;
class ItemResourceInstanceData;
class StringsVariable;
class TankAIController;

/// Keeps the buffs on one tank: applies, stacks, ticks and ends them.
class TankBuffController : public Component {
  ENGINE_CLASS(TankBuffController, Component)

 public:
  using Effector = Ref<StackableEffectorAdditionMultiplicationPair>;

  static inline GameLocal<Ref<TankBuffController>> allyBuffController, enemyBuffController;

  /// Nothing happens outside a battle.
  static void TryAddBuff(Ref<TankBuff> buff, bool toAllyTank);
  /// The stack; 0 when the buff isn't on.
  static int IsBuffApplied(Ref<TankBuff> buff, bool toAllyTank);

  bool IsAlly() const { return isAlly; }
  void GetShot(Shared<ItemResourceInstanceData> itemData);
  void TryAddBuff(Ref<TankBuff> buff);
  int GetBuffAppliedStack(Ref<TankBuff> buff) const;
  /// One that has ended already is ignored.
  void RemoveBuff(Shared<TankBuffInstance> instance);
  void ClearBuff();

  // What buffs do to their tank.
  void DamageTank(int damage);
  void BurnDamageTank(int damage);
  void SetTankSpeed(float speed);
  void ResetTankSpeed();
  void SetTankDamageMultiplier(float multiplier);
  void AddAISpeedEffector(Effector effector);
  void RemoveAISpeedEffector(Effector effector);
  void RemoveAllAISpeedEffector(Effector effector);
  void ClearAISpeedEffector();

 private:
  void OnWake() override;
  void OnUpdate() override;
  Shared<TankBuffInstance> InstanceOf(const Ref<TankBuff>& buff) const;
  Ref<StringsVariable> BuffList() const;

  bool isAlly = false;
  Ref<TankAIController> tankAIController;  // none on the players' side
  Ref<GameEventInt> tankDamageAnyEvent, tankDamageBurnEvent;
  Ref<GameEventFloat> setTankDamageMultiplier, tankSetSpeedEvent;
  Ref<GameEvent> tankResetSpeedEvent;
  Ref<GameEventTankBuff> buffApply, buffEnd;

  List<Shared<TankBuffInstance>> appliedBuffs;  // in order of their first applying
};

}  // namespace gearlock
