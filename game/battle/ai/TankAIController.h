#pragma once
#include <optional>

#include "game/battle/ai/TankAIConstant.h"
#include "game/core/ui/BaseController.h"

namespace gearlock {

/// Drives one of the two tanks of a battle.
/// Unfinished: it runs no AI and fires nothing yet.
class TankAIController : public BaseControllerScenebound {
  ENGINE_CLASS(TankAIController, BaseControllerScenebound)

 public:
  bool IsEnemy() const { return _isEnemy; }
  /// Counts from the next battle preparation.
  void ChangeTarget(bool isEnemy) { _isEnemy = isEnemy; }
  /// When set, the tank fires by it instead of running states.
  const std::optional<TankAIConstant>& ConstantAi() const { return _constantAi; }
  void SetConstantAi(std::optional<TankAIConstant> value) { _constantAi = std::move(value); }

 private:
  bool _isEnemy = true;

  std::optional<TankAIConstant> _constantAi;
};

}  // namespace gearlock
