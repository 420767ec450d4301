#pragma once
#include "game/core/Core.h"

namespace gearlock {

struct Memory {
  std::string Name;
  double Value = 0;
  ENGINE_STRUCT(Memory, Name, Value)
};

class VariableMemory : public DataAsset {
  ENGINE_CLASS(VariableMemory, DataAsset)

 public:
  List<Memory> Memories;
};

/// Named numbers that content can set and take back.
class GameplayEventMemory : public DataAsset {
  ENGINE_CLASS(GameplayEventMemory, DataAsset)

 public:
  void NewMemory(const std::string& key, float value) { Datas.Set(key, value); }
  /// Only while it holds exactly this value.
  void RemoveMemory(const std::string& key, float value);
  void Clear() { Datas.Clear(); }

  Map<std::string, float> Datas;
};

}  // namespace gearlock
