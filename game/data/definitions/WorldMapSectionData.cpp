/*
 * Describes the drawn map sections and checks that an active one can be finished. The check
 * searches the cells from the start; copying a section duplicates those cells.
 */
#include "game/data/definitions/WorldMapSectionData.h"

#include "engine/object/ContentFaults.h"
#include "game/worldmap/model/HexMetrics.h"
#include "game/worldmap/model/WorldMapCellModel.h"

namespace gearlock {

DESCRIBE(WorldMapGridPatchData) { FIELDS(_grids); }

DESCRIBE(WorldMapSectionData) {
  FIELDS(_mapName, _biome, _active, _isProcedural, _grids, _zoomoutOffset, _maxTruePosition, _minTruePosition,
         _zoomoutOrtoSize);
}

DESCRIBE(WorldmapSectionSingle) { FIELDS(data); }

bool WorldMapSectionData::HasEnd() const {
  // A procedural section passes without a look at its cells.
  if (_isProcedural) return true;
  List<Shared<WorldMapCellModel>> reached = _grids;
  reached.RemoveWhere([](const Shared<WorldMapCellModel>& cell) { return !cell->IsStartPoint; });
  // Goes by index because the loop body appends to the list: each road cell reached is searched in
  // its turn, until no new one turns up.
  for (int i = 0; i < reached.Count(); ++i) {
    if (reached[i]->IsEdge) return true;
    // Only these three ways are followed, so a road that must turn back west to reach the edge
    // doesn't count.
    for (const WorldDirection way : {WorldDirection::NorthEast, WorldDirection::East, WorldDirection::SouthEast}) {
      const HexCoordinates from = reached[i]->Coordinate;
      const Vector3Int step = HexMetrics::MoveValue(way);
      for (const Shared<WorldMapCellModel>& cell : _grids)
        if (cell->Coordinate == HexCoordinates{from.x + step.x, from.z + step.z} && cell->IsRoad() &&
            !reached.Contains(cell))
          reached.Add(cell);
    }
  }
  return false;
}

void WorldMapSectionData::CheckContent(ContentFaults& faults) const {
  if (_active && !HasEnd())
    faults.Add(fmt::format("the road of \"{}\" leads to no end: an enemy marked as the edge", _mapName));
}

WorldMapSectionData::WorldMapSectionData(const WorldMapSectionData& source) : Record() {
  *this = source;
  // The assignment above copies only the shared pointers. Without this loop, editing a cell of the
  // copy would change the source too.
  for (Shared<WorldMapCellModel>& cell : _grids) cell = cell->Copy();
}

}  // namespace gearlock
