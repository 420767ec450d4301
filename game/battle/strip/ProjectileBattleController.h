#pragma once
#include "game/core/Core.h"

namespace gearlock {

/// Acts on all projectiles in the air at once.
class ProjectileBattleController : public Component {
  ENGINE_CLASS(ProjectileBattleController, Component)

 public:
  void StopTime(bool isStop);
  /// Wipes them out.
  void SetAllProjectileToOne();

 private:
  void OnDestroyed() override { StopTime(false); }
};

}  // namespace gearlock
