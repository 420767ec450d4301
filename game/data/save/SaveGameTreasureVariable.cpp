/*
 * Counts chest openings by name and notifies on each one. Reading the count of a chest without an
 * entry gives 0 and adds none, whereas opening it creates the entry.
 */
#include "game/data/save/SaveGameTreasureVariable.h"

#include "game/data/save/NamedValues.h"

namespace gearlock {

DESCRIBE(SaveGameTreasureVariable) {
  FIELDS(Values);
  OPERATIONS(AddOpenedChest, Clear);
}

void SaveGameTreasureVariable::AddOpenedChest(const std::string& chestName) {
  ++FindOrAddNamed(Values, chestName).y;
  OnUpdate();
}

int SaveGameTreasureVariable::GetOpenedTimes(const std::string& chestName) const {
  const StringIntPair* chest = FindNamed(Values, chestName);
  return chest ? chest->y : 0;
}

}  // namespace gearlock
