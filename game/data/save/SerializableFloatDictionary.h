#pragma once
#include "game/core/Core.h"

namespace gearlock {

/// Numbers by key, authored as a list. The first look-up fixes them; of a repeated key the first counts.
struct SerializableFloatDictionary {
  struct Item {
    std::string key;
    float value = 0;
    ENGINE_STRUCT(Item, key, value)
  };
  ENGINE_STRUCT(SerializableFloatDictionary, dictionary)

  void Initialize();
  void AddValue(std::string key, float value) { dictionary.Add({std::move(key), value}); }
  /// 0 for an unknown key.
  float GetValue(const std::string& key);

 private:
  List<Item> dictionary;
  bool initialized = false;
  Map<std::string, float> localDict;
};

}  // namespace gearlock
