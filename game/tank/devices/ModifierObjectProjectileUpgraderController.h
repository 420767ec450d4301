#pragma once
#include "game/tank/devices/BeltDevice.h"

namespace gearlock {

class GameEvent;

/// Upgrades a passing projectile that has a next form, also on a broken belt.
class ModifierObjectProjectileUpgraderController : public BeltDevice {
  ENGINE_CLASS(ModifierObjectProjectileUpgraderController, BeltDevice)

 public:
  /// The latest one.
  static inline GameLocal<Ref<ModifierObjectProjectileUpgraderController>> Instance;

 private:
  void OnWake() override { Instance = this; }
  void OnEnabled() override;
  bool Process(Ref<ItemResourceView> item) override;
  void ShowReady(bool isReady) override;
  void ShowWork() override;

  Ref<GameEvent> onUpgradeEvent, onReadyEvent;
};

}  // namespace gearlock
