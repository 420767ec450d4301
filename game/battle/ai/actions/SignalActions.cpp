/*
 * Lets a pattern set off things outside itself. Effects and animations go through the pattern
 * controller, while the other actions raise events directly and ignore it.
 */
#include "game/battle/ai/actions/SignalActions.h"

#include "game/battle/ai/TankAIPatternController.h"
#include "game/core/events/TypedEvents.h"
#include "game/data/registry/GameplayExtension.h"
#include "game/data/registry/VariableGetter.h"
#include "game/presentation/effects/VFXSpawnerData.h"

namespace gearlock {

DESCRIBE(TankAIActionInternalInteruption) { FIELDS(_interuptionStrength); }
DESCRIBE(TankAIActionAddMod) {
  FIELDS(_modifierID, _isRemoving);
  REQUIRED(_modifierID);
  description.Names("modifier", "_modifierID", _modifierID);
}
DESCRIBE(TankAIActionRaiseEvent) {
  FIELDS(eventRaised);
  // StartAction raises the event without checking for it, so it has to be set.
  REQUIRED(eventRaised);
}
DESCRIBE(TankAIActionAddVFX) {
  FIELDS(spawnData);
  REQUIRED(spawnData);
}
DESCRIBE(TankAIActionAnimate) { FIELDS(AnimationReplacers); }

void TankAIActionInternalInteruption::StartAction(TankAIPatternController&) {
  // GetActionThreatLevel reports the same strength, so changing it shifts the threat measures too.
  GameplayExtension::GetInteruptionStartEvent()->Raise(_interuptionStrength);
}

// Both triggers take the same ID. Nothing here removes the modifier when the pattern ends; that
// takes another action with _isRemoving set.
void TankAIActionAddMod::StartAction(TankAIPatternController&) {
  (_isRemoving ? VariableGetter::GetEnemyRemoveModifierTrigger() : VariableGetter::GetEnemySetModifierTrigger())
      ->Raise(_modifierID);
}

void TankAIActionRaiseEvent::StartAction(TankAIPatternController&) { eventRaised->Raise(); }

void TankAIActionAddVFX::StartAction(TankAIPatternController& controller) { controller.SpawnVFX(spawnData); }

void TankAIActionAnimate::StartAction(TankAIPatternController& controller) {
  // Requests go out in list order within one call, with no wait between them.
  for (const AnimationReplacer& animation : AnimationReplacers) controller.StartAnimation(animation);
}

}  // namespace gearlock
