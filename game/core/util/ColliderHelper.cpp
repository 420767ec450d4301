/*
 * Only registers the component; its forwarding is written inline in the class.
 */
#include "game/core/util/ColliderHelper.h"

namespace gearlock {

DESCRIBE(ColliderHelper) {}

}  // namespace gearlock
