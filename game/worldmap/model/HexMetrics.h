#pragma once
#include "game/worldmap/model/HexCoordinates.h"

namespace gearlock {

/// The sizes of the world map's cells. Flat coordinates count columns as the screen shows them, and rows.
class HexMetrics {
 public:
  static constexpr float innerRadius = 1.375f, outerRadius = 2.5f;
  static constexpr float kColumnPitch = innerRadius * 2, kRowPitch = outerRadius * 1.5f;
  /// Around a cell's middle; the first comes again at the end.
  static constexpr Vector3 corners[] = {{0, 0, 2.5f},         {1.375f, 0, 1.25f},  {1.375f, 0, -1.25f}, {0, 0, -2.5f},
                                        {-1.375f, 0, -1.25f}, {-1.375f, 0, 1.25f}, {0, 0, 2.5f}};

  static Vector3 HexCoord2WorldPos(int x, int z) { return HexFlatCoord2WorldPos(x + 0.5f * z, static_cast<float>(z)); }
  static Vector3 HexCoord2WorldPos(Vector2Int hex) { return HexCoord2WorldPos(hex.x, hex.y); }
  static Vector3 HexFlatCoord2WorldPos(int x, int z) { return HexCoord2WorldPos(x - z / 2, z); }
  static Vector3 HexFlatCoord2WorldPos(float x, float z) { return {x * kColumnPitch, 0, z * kRowPitch}; }
  static Vector2Int FlatCoord2HexCoord(float x, int z) { return {FloorToInt(x - 0.5f * z), z}; }
  /// Each cell owns a rectangle around its middle.
  static Vector2Int WorldPos2HexCoord(const Vector3& point) { return CellAt(point, innerRadius); }
  /// Leans further with each row, and so misses a cell's own middle beyond rows -2 to 2.
  static Vector2Int WorldPos2HexCoordWithOffset(const Vector3& point) { return CellAt(point, kRowPitch / 2); }
  /// From a cell to its neighbour, in cube coordinates.
  static Vector3Int MoveValue(WorldDirection direction);

 private:
  static Vector2Int CellAt(const Vector3& point, float leanPerRow);
};

}  // namespace gearlock
