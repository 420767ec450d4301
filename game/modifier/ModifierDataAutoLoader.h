#pragma once
#include "game/modifier/ModifierData.h"

namespace gearlock {

class StringsVariable;

/// An aid for authors: adds the ids of a folder's modifiers to a list.
class ModifierDataAutoLoader : public DataAsset {
  ENGINE_CLASS(ModifierDataAutoLoader, DataAsset)

 public:
  /// What the list holds stays.
  void Scan();

 private:
  Ref<StringsVariable> resultingList;
  std::string path;
  bool specificTierOnly = false;
  int specificTier = 0;
  bool specificTypeOnly = false;
  ModifierType specificType = ModifierType::Machine;
};

}  // namespace gearlock
