/*
 * Registers a component that has no fields for content to set.
 */
#include "game/presentation/effects/OneShotEffect.h"

namespace gearlock {

DESCRIBE(OneShotEffect) {}

}  // namespace gearlock
