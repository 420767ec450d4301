#pragma once
#include "game/core/Core.h"
#include "game/core/startup/IDynamicScriptable.h"

namespace gearlock {

/// The map of the current run.
class WorldMapCellVariable : public DataAsset, public IDynamicScriptable {
  ENGINE_CLASS(WorldMapCellVariable, DataAsset)

 public:
  bool Generated = false;

  /// The map itself stays.
  void Clear() override { Generated = false; }
};

}  // namespace gearlock
