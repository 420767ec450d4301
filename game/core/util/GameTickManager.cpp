/*
 * Collects reactions per object during the frame and runs the winners in the late update. The
 * first manager to wake becomes the instance; a later one destroys its own object.
 */
#include "game/core/util/GameTickManager.h"

namespace gearlock {

DESCRIBE(GameTickManager) {}

void GameTickManager::OnWake() {
  if (instance)
    Destroy(&GetObject());
  else
    instance = this;
}

void GameTickManager::AddAction(Ref<SceneObject> go, TickAction action) {
  tickActionBuffer.GetOrAdd(go).Add(std::move(action));
}

void GameTickManager::OnLateUpdate() {
  // What the reactions buffer in their turn waits for the next frame.
  for (const auto& [object, actions] : std::exchange(tickActionBuffer, {})) {
    // Priorities 1, 3 and 3 run both of the 3s. Starting from 0 means that a list with only
    // negative ones matches nothing.
    int highest = 0;
    for (const TickAction& buffered : actions) highest = std::max(highest, buffered.priority);
    for (const TickAction& buffered : actions)
      if (buffered.priority == highest) ComponentHooks::Guard(*this, "TickAction", buffered.action);
  }
}

}  // namespace gearlock
