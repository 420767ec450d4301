/*
 * Looks up an enemy tank's pattern by its name in the list that the asset holds.
 */
#include "game/data/definitions/PatternDatabase.h"

#include "engine/object/Describe.h"
#include "game/battle/ai/TankAIPattern.h"
#include "game/data/registry/SetQueries.h"

namespace gearlock {

DESCRIBE(PatternDatabase) { FIELDS(Datas); }

Ref<TankAIPattern> PatternDatabase::Get(const std::string& name) const { return members::Named(Datas, name); }

}  // namespace gearlock
