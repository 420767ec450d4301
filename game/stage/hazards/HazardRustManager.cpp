#include "game/stage/hazards/HazardRustManager.h"

namespace gearlock {

DESCRIBE(HazardRustManager) {}

}  // namespace gearlock
