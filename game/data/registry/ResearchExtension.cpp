/*
 * Reads the two research settings from their shared variables on every call.
 */
#include "game/data/registry/ResearchExtension.h"

#include "game/core/observable/Variables.h"

namespace gearlock {

int ResearchExtension::GetItemMaxCount() { return ShowCount()->Value(); }

int ResearchExtension::GetTargetSection() { return TargetSection()->Value(); }

}  // namespace gearlock
