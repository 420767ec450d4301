#pragma once
#include "game/core/Core.h"

namespace gearlock {

/// A cell's place on the world map, in cube coordinates.
/// Unfinished: it knows no neighbours, distances or world positions yet.
struct HexCoordinates {
  int x = 0, z = 0;
  bool operator==(const HexCoordinates&) const = default;
  ENGINE_STRUCT(HexCoordinates, x, z)

  int Y() const { return -x - z; }
  Vector2Int Vec2Coord() const { return {x, z}; }
};

}  // namespace gearlock
