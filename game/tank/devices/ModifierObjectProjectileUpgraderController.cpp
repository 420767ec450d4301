#include "game/tank/devices/ModifierObjectProjectileUpgraderController.h"

#include "engine/object/Describe.h"

namespace gearlock {

DESCRIBE(ModifierObjectProjectileUpgraderController) {}

}  // namespace gearlock
