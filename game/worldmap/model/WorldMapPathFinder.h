#pragma once
#include "game/worldmap/model/HexCoordinates.h"
#include "game/worldmap/model/WorldMapModel.h"

namespace gearlock {

class WorldMapCellModel;
class WorldMapEventModel;

struct PathResult {
  WorldMapCells Paths;                   // without the cell that the tank starts on
  Shared<WorldMapEventModel> Events;     // what it stops for
  List<WorldDirection> BranchDirection;  // the ways on, where it stops at a fork
};

/// Finds how far the tank rolls before something needs the players. Places are cube coordinates.
class WorldMapPathFinder {
 public:
  using Directions = List<WorldDirection>;

  /// Up to a fork, the road's end or an event that has not run: onto its cell, but one short of an enemy. The first
  /// step takes the first road in `movePriority`, fork or not.
  PathResult PathMovement(const WorldMapModel& map, Vector3Int start, const Directions& movePriority);
  bool CheckPositionIsBranching(const WorldMapModel& map, Vector3Int start, const Directions& directions);

  /// None where the map has no cell.
  static Shared<WorldMapCellModel> GetGridNeighbour(const WorldMapModel& map, Vector3Int position,
                                                    WorldDirection direction);
  static WorldMapCells GetGridNeighbour(const WorldMapModel& map, Vector3Int position, const Directions& directions);

  PathResult LastResult;

 private:
  static bool LeadsOntoRoad(const WorldMapModel& map, Vector3Int position, WorldDirection direction);
  static Directions WaysOn(const WorldMapModel& map, Vector3Int position, const Directions& priority, bool isFirstStep);
};

}  // namespace gearlock
