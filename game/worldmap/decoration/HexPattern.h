#pragma once
#include "game/worldmap/model/WorldMapECellType.h"

namespace gearlock {

ENGINE_ENUM(HexPatternElementType, anything, road, anyEmpty, specificTile, COUNT);

/// What a pattern sees of one cell near its pivot.
struct HexPatternScanElement {
  Vector2Int position;
  WorldMapECellType tileType = WorldMapECellType::Empty;
  std::string tileSpriteOverride;
  bool isOccupied = false;
};

/// What a pattern asks of one cell, and what it does to it.
struct HexPatternElement {
  Vector2Int position;  // from the pivot
  HexPatternElementType requirementType = HexPatternElementType::anything;
  std::string tileSpecificRequirement;
  bool isSpaceOccupied = false;  // takes the cell for itself
  std::string objectSpawned, tileOverride;
  bool isNot = false;  // any tile but the specific one
  ENGINE_STRUCT(HexPatternElement, position, requirementType, tileSpecificRequirement, isSpaceOccupied, objectSpawned,
                tileOverride, isNot)

  /// `cell` is null where the scan has none.
  bool Accepts(const HexPatternScanElement* cell) const;
};

/// A few cells that are decorated together.
struct HexPattern {
  static constexpr int PATTERN_RADIUS = 2;

  List<HexPatternElement> patternElements{HexPatternElement{.requirementType = HexPatternElementType::anyEmpty}};
  ENGINE_STRUCT(HexPattern, patternElements)

  bool IsPatternMatch(const List<HexPatternScanElement>& scan) const;
};

}  // namespace gearlock
