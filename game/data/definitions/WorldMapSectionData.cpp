#include "game/data/definitions/WorldMapSectionData.h"

#include "engine/object/ContentFaults.h"
#include "game/worldmap/model/WorldMapCellModel.h"

namespace gearlock {

DESCRIBE(WorldMapGridPatchData) { FIELDS(_grids); }

DESCRIBE(WorldMapSectionData) {
  FIELDS(_mapName, _biome, _active, _isProcedural, _grids, _zoomoutOffset, _maxTruePosition, _minTruePosition,
         _zoomoutOrtoSize);
}

DESCRIBE(WorldmapSectionSingle) { FIELDS(data); }

bool WorldMapSectionData::HasEnd() const {
  return _isProcedural || _grids.Any([](const Shared<WorldMapCellModel>& cell) { return cell->IsEdge; });
}

void WorldMapSectionData::CheckContent(ContentFaults& faults) const {
  if (_active && !HasEnd())
    faults.Add(fmt::format("the road of \"{}\" has no end: an enemy marked as the edge", _mapName));
}

WorldMapSectionData::WorldMapSectionData(const WorldMapSectionData& source) : Record() {
  *this = source;
  for (Shared<WorldMapCellModel>& cell : _grids) cell = cell->Copy();
}

}  // namespace gearlock
