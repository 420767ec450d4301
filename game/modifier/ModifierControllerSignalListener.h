#pragma once
#include "game/core/Core.h"

namespace gearlock {

class EnemyBehaviour;
class ItemResourceInstanceData;
class ModifierController;
class ModifierData;
class ModifierEffectListener;

/// The listener effects that wait for one signal of a controller. One that is registered n times runs n times a signal:
/// that is its modifier's stack. A signal reaches those that were registered when it came.
class ModifierControllerSignalListener : public Record {
 public:
  struct Registration {
    Ref<ModifierData> modifier;
    Ref<ModifierEffectListener> listener;
    bool operator==(const Registration&) const = default;
  };

  explicit ModifierControllerSignalListener(Ref<ModifierController> controller) : _controller(controller) {}

  List<Registration> Listeners() const { return _listeners; }
  void RegisterEffectListener(Ref<ModifierData> effectOwner, Ref<ModifierEffectListener> effect);
  /// The whole stack.
  void UnregisteEffectListener(Ref<ModifierData> effectOwner, Ref<ModifierEffectListener> effect);
  void RemoveAllEffectListener(Ref<ModifierData> removedMod);
  int GetEffectRegisteredCountFromModifier(Ref<ModifierData> mod, Ref<ModifierEffectListener> effect) const;

  void ExecuteEffect();
  void ExecuteEffectOnProjectile(Shared<ItemResourceInstanceData> itemData);
  /// Counts no use.
  void ExecuteEffectOnMonster(Ref<EnemyBehaviour> enemyBehavior);

  void Reset();
  void RemoveBattleOnlyListener();

 private:
  template <class Predicate>
  void Drop(Predicate isDropped);

  Ref<ModifierController> _controller;
  List<Registration> _listeners;
};

}  // namespace gearlock
