#pragma once
#include <fmt/format.h>

#include "game/core/Core.h"

namespace gearlock {

/// A cell's place on the world map, in cube coordinates. z is the row; x leans half a cell for each row.
struct HexCoordinates {
  int x = 0, z = 0;
  bool operator==(const HexCoordinates&) const = default;
  ENGINE_STRUCT(HexCoordinates, x, z)

  static HexCoordinates FromOffsetFlatCoordinates(int x, int z) { return {x - z / 2, z}; }
  int Y() const { return -x - z; }
  Vector2Int Vec2Coord() const { return {x, z}; }
  std::string ToString() const { return fmt::format("({}, {}, {})", x, Y(), z); }
};

/// Rows run from west to east, so no cell has a neighbour to the north or south.
ENGINE_ENUM(WorldDirection, North, NorthEast, East, SouthEast, South, SouthWest, West, NorthWest);

}  // namespace gearlock
