/*
 * Describes the journal variable to the engine, with SetValue as its operation.
 */
#include "game/data/registry/QuestJournalVariable.h"

#include "engine/object/Describe.h"

namespace gearlock {

DESCRIBE(QuestJournalVariable) { OPERATIONS(SetValue); }

}  // namespace gearlock
