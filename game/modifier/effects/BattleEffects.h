#pragma once
#include "game/modifier/ModifierEffect.h"

namespace gearlock {

class GameEventFloat;
class GameEventInt;
class TankBuff;
class VFXSpawnerData;

/// Puts a named number among the battle effects, once however often it runs.
class ModifierEffectBuffDebuffEffect : public ModifierEffect {
  ENGINE_CLASS(ModifierEffectBuffDebuffEffect, ModifierEffect)

 public:
  void ExecuteEffect(Data data, Controller controller) override;
  void ExecuteEffectRemoved(Data data, Controller controller) override;
  std::string InfoBox() const;
  void CheckContent(ContentFaults& faults) const override;

 private:
  std::string Owner(Data data) const;

  std::string _buffID;
  double _value = 0;
};

/// Sets a flag among the battle effects; the last one set counts.
class ModifierEffectBuffDebuffEffectBool : public ModifierEffect {
  ENGINE_CLASS(ModifierEffectBuffDebuffEffectBool, ModifierEffect)
  void ExecuteEffect(Data data, Controller controller) override;
  void ExecuteEffectRemoved(Data data, Controller controller) override;
  void CheckContent(ContentFaults& faults) const override;
  std::string Owner(Data data, Controller controller) const;

  std::string _buffID;
  bool _value = false;
};

/// Takes away the number that another effect of the same modifier has put there.
class ModifierEffectBuffDebuffEffectRemoveAll : public ModifierEffect {
  ENGINE_CLASS(ModifierEffectBuffDebuffEffectRemoveAll, ModifierEffect)
  void ExecuteEffect(Data data, Controller controller) override;

  Ref<ModifierEffectBuffDebuffEffect> _removedEffect;
};

class ModifierEffectGiveTankDebuff : public ModifierEffect {
  ENGINE_CLASS(ModifierEffectGiveTankDebuff, ModifierEffect)
  void ExecuteEffect(Data data, Controller controller) override;

  bool isTargetSelf = true;
  Ref<TankBuff> tankBuffApplied;
};

// These raise the channel of the side that runs them.

class ModifierEffectRaiseEvent : public ModifierEffect {
  ENGINE_CLASS(ModifierEffectRaiseEvent, ModifierEffect)
  void ExecuteEffect(Data data, Controller controller) override;

  Ref<GameEvent> _eventRaiseForAlly, _eventRaiseForEnemy;
  bool _isEventCountedAsMODActivator = true;  // the icon flashes
};

class ModifierEffectRaiseEventFloat : public ModifierEffect {
  ENGINE_CLASS(ModifierEffectRaiseEventFloat, ModifierEffect)
  void ExecuteEffect(Data data, Controller controller) override;

  Ref<GameEventFloat> _eventRaiseForAlly, _eventRaiseForEnemy;
  float _value = 0;
  bool _isEventCountedAsMODActivator = true;
};

class ModifierEffectRaiseEventInt : public ModifierEffect {
  ENGINE_CLASS(ModifierEffectRaiseEventInt, ModifierEffect)
  void ExecuteEffect(Data data, Controller controller) override;

  Ref<GameEventInt> _eventRaiseForAlly, _eventRaiseForEnemy;
  int _value = 0;
  bool _isEventCountedAsMODActivator = true;
};

/// Gives an order to the effect spawners of an id, in which {0} stands for "Ally" or "Enemy".
class ModifierEffectVFXSpawner : public ModifierEffect {
  ENGINE_CLASS(ModifierEffectVFXSpawner, ModifierEffect)
  void ExecuteEffect(Data data, Controller controller) override;
  void ExecuteEffectOnProjectile(Shot itemData, Data data, Controller controller) override;
  void ExecuteEffectOnMonster(Ref<EnemyBehaviour> enemyBehavior, Data data, Controller controller) override;
  void ExecuteEffectRemoved(Data data, Controller controller) override;
  Shared<VFXSpawnerData> OrderFor(bool onPlayers) const;

  bool isTargetOnSelf = true;
  bool isEffectOnPlayerOnly = false;         // only such an effect is taken away again
  bool isTargetEventSpecificObject = false;  // on the shot or the monster instead
  Shared<VFXSpawnerData> vfxSpawnData;
};

}  // namespace gearlock
