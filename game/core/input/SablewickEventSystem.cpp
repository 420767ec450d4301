#include "game/core/input/SablewickEventSystem.h"

namespace gearlock {

DESCRIBE(SablewickEventSystem) {}
DESCRIBE(SablewickEventSystemProvider) {
  FIELDS(eventSystem, upSelectable, downSelectable, leftSelectable, rightSelectable);
}

void SablewickEventSystem::UpdateEvents() {
  const Ref<EventSystem> before = Current();
  SetCurrent(this);
  ComponentHooks::Guard(*this, "UpdateEvents", [&] { EventSystem::UpdateEvents(); });
  // A click may have closed the screen that the other one served.
  if (before && before->IsActiveAndEnabled()) SetCurrent(before);
}

}  // namespace gearlock
