#include "game/battle/view/TankViewSet.h"

#include "game/battle/view/TankView.h"

namespace gearlock {

DESCRIBE(TankViewSet) {}

}  // namespace gearlock
