/*
 * Holds one number per key; taking back an older value leaves a newer one under the same key in
 * place.
 */
#include "game/core/rules/GameplayEventMemory.h"

namespace gearlock {

DESCRIBE(VariableMemory) { FIELDS(Memories); }

DESCRIBE(GameplayEventMemory) {
  FIELDS(Datas);
  OPERATIONS(NewMemory, RemoveMemory, Clear);
}

void GameplayEventMemory::RemoveMemory(const std::string& key, float value) {
  if (const float* held = Datas.Find(key); held && *held == value) Datas.Remove(key);
}

}  // namespace gearlock
