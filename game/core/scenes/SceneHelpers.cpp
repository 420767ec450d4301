/*
 * Small components that act on scenes as they come up: one collects garbage and then signals the
 * transition, one empties its scene and loads the first, one loads further scenes.
 */
#include "game/core/scenes/SceneHelpers.h"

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

DESCRIBE(RestartGameController) {}

void RestartGameController::Restart() {
  // Spares its own object, which is still running this method.
  for (const Ref<SceneObject>& root : SceneManager::ActiveRoots())
    if (root != &GetObject()) Destroy(root);
  SceneManager::Load(0);
}

DESCRIBE(SceneAdditiveLoader) { FIELDS(loadedScenes); }

void SceneAdditiveLoader::OnWake() {
  for (const std::string& scene : loadedScenes) SceneManager::Load(scene, true);
}

}  // namespace gearlock
