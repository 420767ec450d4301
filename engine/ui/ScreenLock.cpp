/*
 * Tells whether a control is locked out, by comparing the order of its canvas with those of all
 * enabled locks.
 */
#include "engine/ui/ScreenLock.h"

#include "engine/object/Describe.h"
#include "engine/ui/Canvas.h"

namespace engine {

DESCRIBE(ScreenLock) {}

static int OrderOf(const SceneObject& object) {
  const Ref<Canvas> canvas = object.FindAbove<Canvas>(true);
  return canvas ? canvas->LayerOrder() : 0;
}

bool ScreenLock::IsLockedOut(const SceneObject& object) {
  // Strictly lower, so a lock doesn't shut out controls on its own canvas.
  return _locks->Any([&](const Ref<ScreenLock>& lock) { return lock && OrderOf(object) < OrderOf(lock->GetObject()); });
}

}  // namespace engine
