#pragma once
#include "game/core/Core.h"

namespace gearlock {

/// The shape of a generated section.
/// Unfinished: it has only what missions read; there is no generator yet.
class WorldMapPCGSetting : public DataAsset {
  ENGINE_CLASS(WorldMapPCGSetting, DataAsset)

 public:
  float ExpectedMinutePlayTime() const { return static_cast<float>(minimumEnemyEncountered) * 3.3f; }

  int minimumEnemyEncountered = 0;  // on the default route
};

/// What a mission decides about a generated section.
struct WorldMapPCGCustomSetting {
  Ref<WorldMapPCGSetting> PCGShapeSetting;
  bool DisableMODDrop = false, DisableProjectileDrop = false, EnableMachineDrop = false;
  ENGINE_STRUCT(WorldMapPCGCustomSetting, PCGShapeSetting, DisableMODDrop, DisableProjectileDrop, EnableMachineDrop)
};

}  // namespace gearlock
