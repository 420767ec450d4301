#pragma once
#include "game/core/Core.h"

namespace gearlock {

class EnemyBehaviour;
class GameEvent;
class GameStage;
class ItemResourceInstanceData;
class ModifierController;
class ModifierData;
class ModifierOnTankController;

/// One thing that a modifier does. Content writes it out inside the modifier's list, or names one that stands alone.
/// "Own" is always the side of the controller that runs it. Both sides run the same object, counters included.
class ModifierEffect : public DataAsset {
  ENGINE_CLASS(ModifierEffect, DataAsset)

 public:
  using Data = Ref<ModifierData>;
  using Controller = Ref<ModifierController>;
  using Shot = Shared<ItemResourceInstanceData>;
  using Effects = List<Ref<ModifierEffect>>;

  virtual void ExecuteEffect(Data, Controller) {}
  // An effect that doesn't care what the trigger was about acts as in a plain list.
  virtual void ExecuteEffectOnProjectile(Shot itemData, Data data, Controller controller);
  virtual void ExecuteEffectOnStage(Ref<GameStage> stage, Data data, Controller controller);
  virtual void ExecuteEffectOnModOnTank(Ref<ModifierOnTankController> modifierOnTank, Data data, Controller controller);
  virtual void ExecuteEffectOnMonster(Ref<EnemyBehaviour> enemyBehavior, Data data, Controller controller);
  /// Undoes what it has set up. Also called on one that never ran.
  virtual void ExecuteEffectRemoved(Data, Controller) {}
  /// Tells the icon what the effect counts.
  virtual void UpdateModStats(Data data, Controller controller);
  /// Appends itself, then the effects inside it that share its modifier's life.
  virtual void GetAllModifier(Effects& all) { all.Add(this); }
  virtual void ClearValue(Data, Controller) {}

  /// Each of these has the effect report anew.
  List<Ref<GameEvent>> EventForUpdateMODStats() const { return _eventForUpdateMODStats; }

  /// Calls one entry point of every effect of a list.
  template <class EntryPoint, class... Arguments>
  static void RunAll(const Effects& effects, EntryPoint entryPoint, const Arguments&... arguments) {
    for (const Ref<ModifierEffect>& effect : effects)
      if (effect) ((*effect).*entryPoint)(arguments...);
  }
  /// Appends the GetAllModifier of each.
  static void Flatten(const Effects& effects, Effects& into);

 private:
  List<Ref<GameEvent>> _eventForUpdateMODStats;
};

// What an effect may report to its modifier's icon.

class IModifierEffectBoolConditionHandler {
 public:
  virtual ~IModifierEffectBoolConditionHandler() = default;
  virtual bool IsUsedAsBoolConditionHandler() const = 0;
  virtual void GetBoolConditionHandlerInfo(Ref<ModifierData>, Ref<ModifierController>, bool& isActive) = 0;
};

class IModifierEffectConditionRangeHandler {
 public:
  virtual ~IModifierEffectConditionRangeHandler() = default;
  virtual bool IsUsedAsRangeConditionHandler() const = 0;
  virtual void GetRangeConditionHandlerInfo(Ref<ModifierData>, Ref<ModifierController>, float& current,
                                            float& maximum) = 0;
};

class IModifierEffectCounterHandler {
 public:
  virtual ~IModifierEffectCounterHandler() = default;
  virtual bool IsUsedAsCounterHandler() const = 0;
  virtual void GetCounterHandlerInfo(Ref<ModifierData>, Ref<ModifierController>, int& current, int& max) = 0;
};

class IModifierEffectStackHandler {
 public:
  virtual ~IModifierEffectStackHandler() = default;
  virtual bool IsUsedAsStackHandler() const = 0;
  virtual void GetStackHandlerInfo(Ref<ModifierData>, Ref<ModifierController>, int& current) = 0;
};

}  // namespace gearlock
