/*
 * Switches on the listed objects when the delayed call arrives, passing over entries that are
 * unset.
 */
#include "game/core/input/DelayedActivation.h"

namespace gearlock {

DESCRIBE(DelayedActivation) { FIELDS(activationDelay, objectsToActivate); }

void DelayedActivation::ActivateObjects() {
  for (const Ref<SceneObject>& object : objectsToActivate)
    if (object) object->SetActive(true);
}

}  // namespace gearlock
