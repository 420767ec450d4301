/*
 * Keeps a list of the story triggers that have happened, entering each once, and lets scene
 * components add to it.
 */
#include "game/gameplay/GameEventManager.h"

#include "game/core/util/Singleton.h"
#include "game/gameplay/GameplayManager.h"

namespace gearlock {

DESCRIBE(GameEventManager) {}
DESCRIBE(EventTriggerer) {
  FIELDS(trigger);
  OPERATIONS(Trigger);
}
DESCRIBE(GameEventCutsceneData) {}
DESCRIBE(GameEventScreenResolutionChange) {}

void GameEventManager::OnWake() {
  if (ClaimInstance(instance, this)) KeepAcrossLoadsIfRoot(GetObject());
}

void GameEventManager::TriggerEvent(EventTriggerEnum evt) {
  if (!HasEventHappened(evt)) completedTriggers.Add(evt);
}

void EventTriggerer::Trigger() {
  // Without a gameplay manager the trigger is dropped, not kept for later.
  if (GameplayManager::Instance() && GameEventManager::instance) GameEventManager::instance->TriggerEvent(trigger);
}

}  // namespace gearlock
