/*
 * Executes an assigned modifier effect on the enemy side's active modifier controller, fed with
 * the running pattern's modifier data.
 */
#include "game/battle/ai/actions/TankAIActionModifierEffect.h"

#include "game/battle/ai/TankAIPatternController.h"
#include "game/modifier/ModifierController.h"
#include "game/modifier/ModifierEffect.h"

namespace gearlock {

DESCRIBE(TankAIActionModifierEffect) {
  FIELDS(modEffect);
  // StartAction uses modEffect without a null check, so it has to be assigned.
  REQUIRED(modEffect);
}

void TankAIActionModifierEffect::StartAction(TankAIPatternController& controller) {
  const Ref<ModifierController> side = ModifierController::TryGetActiveController(true);
  if (!side) return Logger::Log("MOD Controller for enemy not found!");
  modEffect->ExecuteEffect(controller.PatternModData(), side);
}

}  // namespace gearlock
