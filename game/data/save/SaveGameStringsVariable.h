#pragma once
#include "game/core/Core.h"

namespace gearlock {

/// Ids that the player has unlocked. An id can be saved now and become usable only with the next load.
class SaveGameStringsVariable : public DataAsset {
  ENGINE_CLASS(SaveGameStringsVariable, DataAsset)

 public:
  List<std::string> PlaythroughData;  // usable now
  List<std::string> UnlockedData;     // written to the store
  Chain<void(std::string)> OnUpdate;

  void Unlock(std::string newData, bool immediateUpdate);
  bool IsUnlocked(const std::string& dataName) const { return UnlockedData.Contains(dataName); }
  bool IsUnlockedInThisPlaythrough(const std::string& name) const { return Exist(name); }
  bool Exist(const std::string& value) const { return PlaythroughData.Contains(value); }

  // These send no notice.
  void SetBothViews(const List<std::string>& ids) { UnlockedData = PlaythroughData = ids; }
  void ClearEmptyData();
  /// The saved view keeps its ids.
  void Clear() { PlaythroughData.Clear(); }
};

}  // namespace gearlock
