/*
 * Describes a component without fields; its reaction to stopped particles is inline.
 */
#include "game/core/pool/ParticlePoolObject.h"

namespace gearlock {

DESCRIBE(ParticlePoolObject) {}

}  // namespace gearlock
