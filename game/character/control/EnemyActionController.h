#pragma once
#include "game/character/control/ActionController.h"

namespace gearlock {

/// Lets scripts take an enemy over. The enemy turns and animates itself as it walks.
class EnemyActionController : public ActionController {
  ENGINE_CLASS(EnemyActionController, ActionController)

 public:
  /// A move that this one replaces never completes.
  void CommandMoveTo(Vector3 destination, Callback<void()> onComplete, float speedMod) override;
  void CommandLookAt(Vector2) override {}

 private:
  Routine Move(Vector3 destination);
};

}  // namespace gearlock
