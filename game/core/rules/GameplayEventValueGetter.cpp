/*
 * Pairs the number from the overridable Measure with an empty text, so callers read the result
 * from y.
 */
#include "game/core/rules/GameplayEventValueGetter.h"

#include "engine/data/Text.h"
#include "game/core/util/Pairs.h"

namespace gearlock {

DESCRIBE(GameplayEventValueGetter) {
  FIELDS(State_Variable_Path);
  OPERATIONS(TryExecute);
}

VectorStringDouble GameplayEventValueGetter::GetValue() { return {"", Measure()}; }

void GameplayEventValueGetter::TryExecute() { Logger::Log(FormatPattern("{0}", Measure())); }

}  // namespace gearlock
