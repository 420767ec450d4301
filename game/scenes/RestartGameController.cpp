/*
 * Destroys the roots of the active scene except its own, then loads scene 0.
 */
#include "game/scenes/RestartGameController.h"

namespace gearlock {

DESCRIBE(RestartGameController) {}

void RestartGameController::Restart() {
  for (const Ref<SceneObject>& root : SceneManager::ActiveRoots())
    if (root != &GetObject()) Destroy(root);
  SceneManager::Load(0);
}

}  // namespace gearlock
