#pragma once
#include "game/core/Core.h"

namespace gearlock {

/// Saved counts by id, such as the progress of achievements.
class SaveGameStringIntegersVariable : public DataAsset {
  ENGINE_CLASS(SaveGameStringIntegersVariable, DataAsset)

 public:
  Map<std::string, int> PlaythroughData;  // what this run sees
  Map<std::string, int> UnlockedData;     // written to the store
  Chain<void()> OnUpdate;

  void Init() { Clear(); }
  void Clear();
  void Add(const std::string& idName, bool immediateUpdate) {
    Set(idName, GetUnlockValue(idName) + 1, immediateUpdate);
  }
  void Set(const std::string& idName, int newValue, bool immediateUpdate);
  int GetPlahtroughValue(const std::string& idName) const { return PlaythroughData.Get(idName); }
  int GetUnlockValue(const std::string& idName) const { return UnlockedData.Get(idName); }
};

}  // namespace gearlock
