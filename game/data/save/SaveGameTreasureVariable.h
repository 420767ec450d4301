#pragma once
#include "game/core/util/Pairs.h"

namespace gearlock {

/// How often each chest has been opened.
class SaveGameTreasureVariable : public DataAsset {
  ENGINE_CLASS(SaveGameTreasureVariable, DataAsset)

 public:
  List<StringIntPair> Values;
  Chain<void()> OnUpdate;

  void AddOpenedChest(const std::string& chestName);
  int GetOpenedTimes(const std::string& chestName) const;
  void Clear() { Values.Clear(); }
};

}  // namespace gearlock
