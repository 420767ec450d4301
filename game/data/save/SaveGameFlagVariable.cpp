/*
 * Keeps story flags as named numbers and raises OnUpdate when one is set. A name without an entry
 * reads as false, just like one with 0.
 */
#include "game/data/save/SaveGameFlagVariable.h"

#include "game/data/save/NamedValues.h"

namespace gearlock {

DESCRIBE(SaveGameFlagVariable) {
  FIELDS(Values);
  OPERATIONS(SetFlag, Clear);
}

bool SaveGameFlagVariable::GetFlag(const std::string& name) const {
  const StringDoublePair* flag = FindNamed(Values, name);
  return flag && flag->y == 1;
}

void SaveGameFlagVariable::SetFlag(const std::string& name, bool value) {
  FindOrAddNamed(Values, name).y = value ? 1 : 0;
  OnUpdate();
}

}  // namespace gearlock
