#pragma once
#include <vector>

#include "game/core/Core.h"

namespace gearlock {

/// Templates that peers name to each other by their place in this list.
class PrefabDatabase : public DataAsset {
  ENGINE_CLASS(PrefabDatabase, DataAsset)

 public:
  /// None, with a warning, outside the list.
  Ref<SceneObject> GetPrefab(int index) const;
  /// The template's first place; -1, with a warning, for one that is not listed.
  int GetIndex(const Ref<SceneObject>& prefab) const;
  /// Tells each batched template its place, and its database unless it names one.
  void AssignIndex();

  List<Ref<SceneObject>> prefabList;
  std::vector<uint8_t> temporaryData;  // a batch put aside

 private:
  void OnLoaded() override { AssignIndex(); }
};

}  // namespace gearlock
