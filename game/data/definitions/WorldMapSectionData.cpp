#include "game/data/definitions/WorldMapSectionData.h"

#include "game/worldmap/model/WorldMapCellModel.h"

namespace gearlock {

DESCRIBE(WorldMapGridPatchData) { FIELDS(_grids); }

DESCRIBE(WorldMapSectionData) {
  FIELDS(_mapName, _biome, _active, _isProcedural, _grids, _zoomoutOffset, _maxTruePosition, _minTruePosition,
         _zoomoutOrtoSize);
}

DESCRIBE(WorldmapSectionSingle) { FIELDS(data); }

WorldMapSectionData::WorldMapSectionData(const WorldMapSectionData& source) : Record() {
  *this = source;
  for (Shared<WorldMapCellModel>& cell : _grids) cell = cell->Copy();
}

}  // namespace gearlock
