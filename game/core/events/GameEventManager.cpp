/*
 * Keeps a single manager and records each event trigger at most once.
 */
#include "game/core/events/GameEventManager.h"

namespace gearlock {

DESCRIBE(GameEventManager) {}
DESCRIBE(EventTriggerer) {
  FIELDS(trigger);
  OPERATIONS(Trigger);
}
DESCRIBE(GameEventCutsceneData) {}
DESCRIBE(GameEventScreenResolutionChange) {}

void GameEventManager::OnWake() {
  // A second manager destroys its whole object and returns before it can replace the first.
  if (instance) return Destroy(&GetObject());
  instance = this;
  if (!GetObject().Parent()) SceneManager::KeepAcrossLoads(GetObject());
}

void GameEventManager::TriggerEvent(EventTriggerEnum evt) {
  if (!HasEventHappened(evt)) completedTriggers.Add(evt);
}

}  // namespace gearlock
