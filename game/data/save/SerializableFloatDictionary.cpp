/*
 * Builds a map from the authored list once, on demand, so that a look-up need not walk the list
 * each time.
 */
#include "game/data/save/SerializableFloatDictionary.h"

namespace gearlock {

void SerializableFloatDictionary::Initialize() {
  if (std::exchange(initialized, true)) return;
  for (const Item& item : dictionary)
    if (!localDict.Contains(item.key)) localDict.Add(item.key, item.value);
}

float SerializableFloatDictionary::GetValue(const std::string& key) {
  Initialize();
  return localDict.Get(key);
}

}  // namespace gearlock
