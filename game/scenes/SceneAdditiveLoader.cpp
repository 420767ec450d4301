/*
 * On wake, requests each scene in loadedScenes additively, in list order.
 */
#include "game/scenes/SceneAdditiveLoader.h"

namespace gearlock {

DESCRIBE(SceneAdditiveLoader) { FIELDS(loadedScenes); }

void SceneAdditiveLoader::OnWake() {
  for (const std::string& scene : loadedScenes) SceneManager::Load(scene, true);
}

}  // namespace gearlock
