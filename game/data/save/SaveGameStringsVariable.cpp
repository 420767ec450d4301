/*
 * Unlocks ids in the saved view and, on request, in the one usable now.
 */
#include "game/data/save/SaveGameStringsVariable.h"

namespace gearlock {

DESCRIBE(SaveGameStringsVariable) {
  FIELDS(PlaythroughData, UnlockedData);
  OPERATIONS(Unlock, Clear, ClearEmptyData);
}

// An id that is saved but not yet usable passes the first check, so a later call with
// immediateUpdate can still make it usable without saving it twice.
void SaveGameStringsVariable::Unlock(std::string newData, bool immediateUpdate) {
  if (Exist(newData)) return;
  if (immediateUpdate) PlaythroughData.Add(newData);
  if (!IsUnlocked(newData)) UnlockedData.Add(newData);
  OnUpdate(newData);
}

void SaveGameStringsVariable::ClearEmptyData() {
  for (List<std::string>* view : {&PlaythroughData, &UnlockedData})
    view->RemoveWhere([](const std::string& id) { return id.empty(); });
}

}  // namespace gearlock
