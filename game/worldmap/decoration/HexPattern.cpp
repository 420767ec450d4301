/*
 * Decides whether a pattern fits around a pivot by testing each of its elements against the
 * scanned cell at the same offset.
 */
#include "game/worldmap/decoration/HexPattern.h"

namespace gearlock {

// Beyond the scan only a road is refused, so a pattern may reach over the edge. An occupied cell
// is refused before its type is looked at, but only by elements that want the cell for themselves.
bool HexPatternElement::Accepts(const HexPatternScanElement* cell) const {
  if (!cell) return requirementType != HexPatternElementType::road;
  if (isSpaceOccupied && cell->isOccupied) return false;
  switch (requirementType) {
    case HexPatternElementType::road:
      return cell->tileType == WorldMapECellType::Road;
    case HexPatternElementType::anyEmpty:
      // Water is an Empty cell with a sprite whose name contains "water", so the type alone would
      // let it through.
      return cell->tileType == WorldMapECellType::Empty && cell->tileSpriteOverride.find("water") == std::string::npos;
    case HexPatternElementType::specificTile:
      // With isNot the result is turned round: "sand" against a required "sand" gives true !=
      // true, which refuses the cell.
      return (cell->tileSpriteOverride == tileSpecificRequirement) != isNot;
    default:
      return true;
  }
}

// Positions in the scan must be offsets from the pivot, like those of the elements. A pattern
// without elements fits everywhere.
bool HexPattern::IsPatternMatch(const List<HexPatternScanElement>& scan) const {
  return std::ranges::all_of(patternElements, [&](const HexPatternElement& element) {
    const int index =
        scan.FindIndex([&](const HexPatternScanElement& cell) { return cell.position == element.position; });
    return element.Accepts(index < 0 ? nullptr : &scan[index]);
  });
}

}  // namespace gearlock
