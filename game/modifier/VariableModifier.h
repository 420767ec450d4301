#pragma once
#include "game/core/Core.h"

namespace gearlock {

class ModifierData;

/// The one modifier that a feature is showing.
class VariableModifier : public DataAsset {
  ENGINE_CLASS(VariableModifier, DataAsset)

 public:
  Ref<ModifierData> value;
};

}  // namespace gearlock
