/*
 * Copies each template whose side has no enabled controller yet; the players' template asks
 * TryGetActiveController(false), which looks for a players' controller.
 */
#include "game/modifier/ModifierControllerLoader.h"

#include "engine/object/Describe.h"
#include "game/modifier/ModifierController.h"

namespace gearlock {

DESCRIBE(ModifierControllerLoader) {
  FIELDS(_templates);
  REQUIRED(_templates);
}

void ModifierControllerLoader::OnWake() {
  for (const Ref<ModifierController>& controller : _templates)
    if (!ModifierController::TryGetActiveController(!controller->IsPlayer())) Copy(controller);
}

}  // namespace gearlock
