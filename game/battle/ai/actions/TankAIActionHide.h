#pragma once
#include "game/battle/ai/TankAIAction.h"

namespace gearlock {

/// Closes the enemy tank's shell.
class TankAIActionHide : public TankAIAction {
  ENGINE_CLASS(TankAIActionHide, TankAIAction)

 public:
  void StartAction(TankAIPatternController& controller) override;
  void Announce(TankAIPatternController& controller) const override;

 private:
  float _seconds = 0;  // until it opens by itself
};

}  // namespace gearlock
