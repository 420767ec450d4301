/*
 * Spreads the work over frames: one passes before the collection and one after, and only then is
 * the trigger raised.
 */
#include "game/scenes/SceneGCCollector.h"

#include "game/core/events/GameEvent.h"
#include "game/data/registry/TransitionExtension.h"

namespace gearlock {

DESCRIBE(SceneGCCollector) {}

Routine SceneGCCollector::Collect() {
  co_await NextFrame();
  SceneManager::CollectGarbage();
  co_await NextFrame();
  TransitionExtension::GetGCSceneCollectedTrigger()->Raise();
}

}  // namespace gearlock
