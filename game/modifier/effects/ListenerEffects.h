#pragma once
#include "game/modifier/ModifierEffect.h"

namespace gearlock {

class IntVariable;
class ModifierControllerSignalListener;

/// Waits for a signal of the controller, and runs its effects at each one as often as it has itself been run.
/// Those effects are not reset or removed with the modifier, unless its EffectFunctions name them too.
class ModifierEffectListener : public ModifierEffect, public IModifierEffectStackHandler {
  ENGINE_CLASS(ModifierEffectListener, ModifierEffect)

 public:
  void ExecuteEffect(Data data, Controller controller) override;
  void ExecuteEffectRemoved(Data data, Controller controller) override;
  void ClearValue(Data, Controller) override { usageCounter = 0; }
  bool IsUsedAsStackHandler() const override { return _isUsedAsStackInfo; }
  void GetStackHandlerInfo(Data data, Controller controller, int& current) override;

  /// Counts a use. The signal that reaches the limit still runs the effects.
  void OnSignalTriggered(Data data, Controller controller);
  Effects EffectAppliedOnSignal() const { return effectAppliedOnSignal; }
  bool IsClearOnBattleEnd() const { return _isClearOnBattleEnd; }

 protected:
  using Signal = Shared<ModifierControllerSignalListener>;

  /// None when it doesn't listen on that controller's side.
  virtual Signal SignalOn(ModifierController&);
  virtual bool CountsAnewWhenRun() const { return false; }

 private:
  void UpdateEffectConditionInfo(Data data, Controller controller);

  bool isAutoDestroy = false;  // after usageLimit signals
  int usageLimit = 1;
  Effects effectAppliedOnSignal;
  bool _isClearOnBattleEnd = false;  // and at the next start
  bool _isUsedAsStackInfo = false;

  int usageCounter = 0;
};

class ModifierEffectListenerOnTankShoot : public ModifierEffectListener {
  ENGINE_CLASS(ModifierEffectListenerOnTankShoot, ModifierEffectListener)
  Signal SignalOn(ModifierController& controller) override;
  bool CountsAnewWhenRun() const override { return true; }

  bool addEffectToSelf = true;  // else the opposing tank's shots
};

class ModifierEffectListenerOnTankGetShot : public ModifierEffectListener {
  ENGINE_CLASS(ModifierEffectListenerOnTankGetShot, ModifierEffectListener)
  Signal SignalOn(ModifierController& controller) override;
  bool CountsAnewWhenRun() const override { return true; }

  bool addEffectToSelf = true;  // else hits on the opposing tank
};

ENGINE_ENUM(ModifierEffectAddListenerOnMonsterType, spawn, killed);

class ModifierEffectAddListenerOnMonster : public ModifierEffectListener {
  ENGINE_CLASS(ModifierEffectAddListenerOnMonster, ModifierEffectListener)
  Signal SignalOn(ModifierController& controller) override;

  bool monsterOnOwnTank = true;    // they board the players' tank alone
  bool onAnyMonsterEvent = false;  // on either side
  ModifierEffectAddListenerOnMonsterType eventType = ModifierEffectAddListenerOnMonsterType::spawn;
};

class ModifierEffectAddListenerOnScrap : public ModifierEffectListener {
  ENGINE_CLASS(ModifierEffectAddListenerOnScrap, ModifierEffectListener)
  Signal SignalOn(ModifierController& controller) override;

  bool scrapOnOwnTank = true;
};

/// Any channel: the players' or the enemy's, whichever side is meant.
class ModifierEffectAddListenerGeneric : public ModifierEffectListener {
  ENGINE_CLASS(ModifierEffectAddListenerGeneric, ModifierEffectListener)
  Signal SignalOn(ModifierController& controller) override;

  bool _isEventOnSelf = true;
  Ref<GameEvent> _onEnemyEvent, _onPlayerEvent;
};

/// Every write to a variable: the players' or the enemy's, whichever side is meant.
class ModifierEffectAddListenerValueChanged : public ModifierEffectListener {
  ENGINE_CLASS(ModifierEffectAddListenerValueChanged, ModifierEffectListener)

 public:
  void ExecuteEffect(Data data, Controller controller) override;
  void ExecuteEffectRemoved(Data data, Controller controller) override;

 private:
  Signal SignalOn(ModifierController& controller) override;
  Ref<IntVariable> VariableOn(const ModifierController& controller) const;
  Ref<GameEvent> ChangeTriggerOn(const ModifierController& controller);

  bool _isEventOnSelf = true;
  Ref<IntVariable> _onEnemyValue, _onPlayerValue;

  Ref<GameEvent> _enemyValueChangeTrigger, _playerValueChangeTrigger;
};

}  // namespace gearlock
