#pragma once
#include "game/core/Core.h"
#include "game/core/startup/IDynamicScriptable.h"
#include "game/worldmap/model/WorldMapCellModel.h"

namespace gearlock {

/// The map of the current run.
/// Unfinished: it stores cells, but nothing generates a map yet.
class WorldMapCellVariable : public DataAsset, public IDynamicScriptable {
  ENGINE_CLASS(WorldMapCellVariable, DataAsset)

 public:
  bool Generated = false;
  Vector2 CurrentSectionMinFlatCoord, CurrentSectionMaxFlatCoord;

  /// A missing cell is made as an empty one if asked for, else the answer is none.
  Shared<WorldMapCellModel> GetCellData(int x, int z, bool isInstantiateDummyIfNull);
  void ClearWorldHexes() { _worldHexDict.Clear(); }
  /// The map itself stays.
  void Clear() override { Generated = false; }

 private:
  Map<Vector2Int, Shared<WorldMapCellModel>> _worldHexDict;
};

}  // namespace gearlock
