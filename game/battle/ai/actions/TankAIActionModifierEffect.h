#pragma once
#include "game/battle/ai/TankAIAction.h"

namespace gearlock {

class ModifierEffect;

/// Runs a modifier's effect for the enemy side, without any modifier.
class TankAIActionModifierEffect : public TankAIAction {
  ENGINE_CLASS(TankAIActionModifierEffect, TankAIAction)

 public:
  void StartAction(TankAIPatternController& controller) override;

 private:
  Ref<ModifierEffect> modEffect;
};

}  // namespace gearlock
