/*
 * Makes the controller known to the engine, with no fields to describe.
 */
#include "game/presentation/hud/UIPlayerOnboardingController.h"

namespace gearlock {

DESCRIBE(UIPlayerOnboardingController) {}

}  // namespace gearlock
