/*
 * Translates between templates and their places in the list, and writes those places into the
 * batched templates when the asset loads.
 */
#include "game/session/spawn/PrefabDatabase.h"

#include "engine/object/Describe.h"
#include "game/session/spawn/BatchedPrefabNetworkInstantiator.h"

namespace gearlock {

DESCRIBE(PrefabDatabase) {
  FIELDS(prefabList);
  OPERATIONS(AssignIndex);
}

Ref<SceneObject> PrefabDatabase::GetPrefab(int index) const {
  if (index >= 0 && index < prefabList.Count()) return prefabList[index];
  LogWarning(fmt::format("Index {} out of range.", index));
  return {};
}

// A null template counts as not listed, even if the list has empty slots.
int PrefabDatabase::GetIndex(const Ref<SceneObject>& prefab) const {
  const int index = prefab ? prefabList.IndexOf(prefab) : -1;
  if (index < 0) LogWarning("Prefab " + (prefab ? prefab->Name() : "") + " not found in database.");
  return index;
}

void PrefabDatabase::AssignIndex() {
  for (int i = 0; i < prefabList.Count(); ++i) {
    const auto batched = prefabList[i] ? prefabList[i]->Find<BatchedPrefabNetworkInstantiator>() : nullptr;
    if (!batched) continue;
    // For a template listed twice the last place wins: at 2 and 5 it is told 5, while GetIndex
    // answers 2. Both lead to the same template.
    batched->SetIndex(i);
    if (!batched->DatabaseUsed()) batched->SetDatabase(this);
  }
}

}  // namespace gearlock
