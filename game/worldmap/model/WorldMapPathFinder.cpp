/*
 * Walks the road cell by cell from the tank's place and tells where and why it has to stop.
 * PathMovement asks WaysOn for the directions open at each cell and goes on while there is exactly
 * one. CheckPositionIsBranching looks at a single cell and applies its own test for a fork. Both
 * write LastResult, so each call replaces what the one before it found.
 */
#include "game/worldmap/model/WorldMapPathFinder.h"

#include "game/worldmap/model/HexMetrics.h"
#include "game/worldmap/model/WorldMapCellModel.h"
#include "game/worldmap/model/WorldMapEventModel.h"

namespace gearlock {

Shared<WorldMapCellModel> WorldMapPathFinder::GetGridNeighbour(const WorldMapModel& map, Vector3Int position,
                                                               WorldDirection direction) {
  const Vector3Int place = position + HexMetrics::MoveValue(direction);
  return map.Cells().GetCellData(place.x, place.z, false);
}

WorldMapCells WorldMapPathFinder::GetGridNeighbour(const WorldMapModel& map, Vector3Int position,
                                                   const Directions& directions) {
  WorldMapCells neighbours;
  // Missing cells stay in the list as null, so entry i belongs to directions[i];
  // CheckPositionIsBranching depends on this.
  for (const WorldDirection direction : directions) neighbours.Add(GetGridNeighbour(map, position, direction));
  return neighbours;
}

bool WorldMapPathFinder::LeadsOntoRoad(const WorldMapModel& map, Vector3Int position, WorldDirection direction) {
  // North and south lead back onto the same cell, on which a walk would never end.
  if (HexMetrics::MoveValue(direction) == Vector3Int()) return false;
  const Shared<WorldMapCellModel> cell = GetGridNeighbour(map, position, direction);
  return cell && cell->IsRoad();
}

// The first step stops at the first road in the priority, so it gives one way at most. Later steps
// gather all roads, then drop those with no second road cell in the same direction. The count is
// tested before each removal, so the last way stays even if it is short. The loop runs over a copy
// because it removes from the list.
WorldMapPathFinder::Directions WorldMapPathFinder::WaysOn(const WorldMapModel& map, Vector3Int position,
                                                          const Directions& priority, bool isFirstStep) {
  Directions ways;
  for (const WorldDirection direction : priority) {
    if (LeadsOntoRoad(map, position, direction)) ways.Add(direction);
    if (isFirstStep && !ways.IsEmpty()) break;
  }
  // A road that runs alongside for one cell makes no fork.
  for (const WorldDirection way : Directions(ways))
    if (ways.Count() > 1 && !LeadsOntoRoad(map, position + HexMetrics::MoveValue(way), way)) ways.Remove(way);
  return ways;
}

PathResult WorldMapPathFinder::PathMovement(const WorldMapModel& map, Vector3Int start,
                                            const Directions& movePriority) {
  LastResult = {};
  // Visited cells are not remembered, so movePriority must not hold a direction together with its
  // opposite: the cell just left would count as a way on.
  for (Vector3Int position = start; !LastResult.Events;) {
    // An empty path marks the first step. The one step that adds no cell meets an enemy, and that
    // ends the loop.
    const Directions ways = WaysOn(map, position, movePriority, LastResult.Paths.IsEmpty());
    // No way means the road's end and leaves BranchDirection empty; two or more mean a fork.
    if (ways.Count() != 1) {
      LastResult.BranchDirection = ways;
      break;
    }
    const Shared<WorldMapCellModel> next = GetGridNeighbour(map, position, ways.First());
    if (next->CellEvent && !next->CellEvent->HasExecuted()) LastResult.Events = next->CellEvent;
    // With an event on the third cell, the path has three cells, or two if the event is an enemy.
    if (!LastResult.Events.As<WorldMapEnemyEventModel>()) LastResult.Paths.Add(next);
    position += HexMetrics::MoveValue(ways.First());
  }
  return LastResult;
}

bool WorldMapPathFinder::CheckPositionIsBranching(const WorldMapModel& map, Vector3Int start,
                                                  const Directions& directions) {
  WorldMapCells roads = GetGridNeighbour(map, start, directions);
  for (Shared<WorldMapCellModel>& cell : roads)
    if (cell && !cell->IsRoad()) cell = nullptr;

  LastResult = {};
  for (int i = 0; i < directions.Count(); ++i) {
    if (!roads[i]) continue;
    WorldMapCells beyond = GetGridNeighbour(map, start + HexMetrics::MoveValue(directions[i]), directions);
    beyond.RemoveWhere([](const Shared<WorldMapCellModel>& cell) { return !cell || !cell->IsRoad(); });
    // A neighbour whose only road leads into another neighbour is part of that one's road, not a
    // branch. If A leads only to B, A is dropped and B alone makes no fork. Clearing A's entry
    // also keeps B when the two lead only into each other.
    const bool onlyLeadsIntoAnother = beyond.Count() == 1 && roads.Contains(beyond.First());
    if (onlyLeadsIntoAnother)
      roads[i] = nullptr;
    else
      LastResult.BranchDirection.Add(directions[i]);
  }
  return LastResult.BranchDirection.Count() > 1;
}

}  // namespace gearlock
