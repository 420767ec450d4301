#pragma once
#include "game/tank/devices/BeltDevice.h"

namespace gearlock {

class GameEvent;

/// Turns a passing projectile into another kind.
class ModifierObjectProjectileReplacerController : public BeltDevice {
  ENGINE_CLASS(ModifierObjectProjectileReplacerController, BeltDevice)

 public:
  struct ReplacingMap {
    bool isSpecificProjectile = false;  // else it applies to any
    Ref<ItemResourceData> initial, result;
    ENGINE_STRUCT(ReplacingMap, isSpecificProjectile, initial, result)
  };

 private:
  void OnEnabled() override;
  Routine DelayedRandomizedIntakeDirection();
  bool CanWork() const override;
  bool Process(Ref<ItemResourceView> item) override;
  void Replace(Ref<ItemResourceView> item, Ref<ItemResourceData> result);
  void ShowReady(bool isReady) override;
  void ShowWork() override;

  Ref<GameEvent> onReplacingEvent;
  List<Ref<SceneObject>> activatedObjectsOnReady;
  List<ReplacingMap> replacingMaps;        // the first that applies
  bool changeFormAfterItemPassed = false;  // the belt takes from another side after each
  bool isRandomized = false;               // else it may begin with another side
};

}  // namespace gearlock
