/*
 * Describes the authored list of AI states to the engine and finds one in it by name.
 */
#include "game/data/definitions/StateDatabase.h"

#include "engine/object/Describe.h"
#include "game/battle/ai/TankAIState.h"
#include "game/data/registry/SetQueries.h"

namespace gearlock {

DESCRIBE(StateDatabase) { FIELDS(Datas); }

Ref<TankAIState> StateDatabase::Get(const std::string& name) const { return members::Named(Datas, name); }

}  // namespace gearlock
