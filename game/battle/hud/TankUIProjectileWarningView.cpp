#include "game/battle/hud/TankUIProjectileWarningView.h"

namespace gearlock {

DESCRIBE(TankUIProjectileWarningView) { FIELDS(warningSigns); }

}  // namespace gearlock
