/*
 * Gives the step from a cell to its neighbour, and finds the cell whose rectangle holds a point.
 */
#include "game/worldmap/model/HexMetrics.h"

namespace gearlock {

Vector3Int HexMetrics::MoveValue(WorldDirection direction) {
  switch (direction) {
    case WorldDirection::NorthEast:
      return {0, -1, 1};
    case WorldDirection::East:
      return {1, -1, 0};
    case WorldDirection::SouthEast:
      return {1, 0, -1};
    case WorldDirection::SouthWest:
      return {0, 1, -1};
    case WorldDirection::West:
      return {-1, 1, 0};
    case WorldDirection::NorthWest:
      return {-1, 0, 1};
    // North and South give a zero step, which stays on the same cell.
    default:
      return {};
  }
}

Vector2Int HexMetrics::CellAt(const Vector3& point, float leanPerRow) {
  // Adding half a pitch puts a cell's middle inside its range: z = 7.5 gives 9.375 / 3.75 = 2.5,
  // so row 2.
  const int row = FloorToInt((point.z + kRowPitch / 2) / kRowPitch);
  return {FloorToInt((point.x + innerRadius - leanPerRow * row) / kColumnPitch), row};
}

}  // namespace gearlock
