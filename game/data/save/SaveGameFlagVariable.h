#pragma once
#include "game/core/util/Pairs.h"

namespace gearlock {

/// Named facts of the story.
class SaveGameFlagVariable : public DataAsset {
  ENGINE_CLASS(SaveGameFlagVariable, DataAsset)

 public:
  List<StringDoublePair> Values;  // 1 means set
  Chain<void()> OnUpdate;

  bool GetFlag(const std::string& name) const;
  void SetFlag(const std::string& name, bool value);
  void Clear() { Values.Clear(); }
};

}  // namespace gearlock
