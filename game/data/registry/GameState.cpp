/*
 * Registers a tag that has no fields to describe.
 */
#include "game/data/registry/GameState.h"

#include "engine/object/Describe.h"

namespace gearlock {

DESCRIBE(GameState) {}

}  // namespace gearlock
