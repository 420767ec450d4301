#pragma once
#include "game/core/Core.h"

namespace gearlock {

/// The machine that upgrades projectiles on their way along the belts.
/// Unfinished: it only tells that it is there, and upgrades nothing yet.
class ModifierObjectProjectileUpgraderController : public Component {
  ENGINE_CLASS(ModifierObjectProjectileUpgraderController, Component)

 public:
  /// The latest one.
  static inline GameLocal<Ref<ModifierObjectProjectileUpgraderController>> Instance;

 private:
  void OnWake() override { Instance = this; }
  void OnEnabled() override { Instance = this; }
};

}  // namespace gearlock
