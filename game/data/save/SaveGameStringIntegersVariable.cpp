/*
 * Changes saved counts by id, in the stored view and, on request, in the view of the current run.
 */
#include "game/data/save/SaveGameStringIntegersVariable.h"

namespace gearlock {

DESCRIBE(SaveGameStringIntegersVariable) {
  FIELDS(PlaythroughData, UnlockedData);
  OPERATIONS(Clear, Add, Set);
}

void SaveGameStringIntegersVariable::Clear() {
  PlaythroughData.Clear();
  UnlockedData.Clear();
}

// With a stored count of 4, Add without immediateUpdate makes it 5, while the run still sees its
// old value.
void SaveGameStringIntegersVariable::Set(const std::string& idName, int newValue, bool immediateUpdate) {
  UnlockedData.Set(idName, newValue);
  if (immediateUpdate) PlaythroughData.Set(idName, newValue);
  OnUpdate();
}

}  // namespace gearlock
