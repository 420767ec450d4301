#pragma once
#include "game/core/Core.h"

namespace engine {
class Material;
}  // namespace engine

namespace gearlock {

/// One cell of an atlas, and the corners of a square that its picture covers.
struct GTTextureOnGrid {
  Vector2Int _gridId;  // column and row, from the lower left
  bool _NW = false, _NE = false, _SW = false, _SE = false;
  ENGINE_STRUCT(GTTextureOnGrid, _gridId, _NW, _NE, _SW, _SE)
};

/// An atlas of the ground, or of a layer that is painted over it.
class GTTextureData : public DataAsset {
  ENGINE_CLASS(GTTextureData, DataAsset)

 public:
  /// `variance` picks among the cells that fit. Without any the full square stands in; without that the whole picture
  /// does, and the answer is false.
  bool GetTextureCoord(bool NW, bool NE, bool SE, bool SW, int variance, Vector2& NWTexPos, Vector2& SETexPos) const;

  Ref<Material> material;
  Vector2Int numOfGrid{1, 1};  // columns and rows
  List<GTTextureOnGrid> textOnGrids;
};

/// A picture of walls side by side, and one of the bands at a cliff's foot and crest.
class GTWallTextureData : public DataAsset {
  ENGINE_CLASS(GTWallTextureData, DataAsset)

 public:
  /// Of a column, which is clamped to those that exist.
  Vector2 GetUVBottomLeft(int id) const { return {static_cast<float>(Clamp(id, 0, Columns() - 1)) / Columns(), 0}; }
  Vector2 GetUVTopRight(int id) const { return GetUVBottomLeft(id) + Vector2(1.0f / Columns(), 1); }
  int Columns() const { return std::max(1, numGridX); }

  Ref<Material> material, seamMaterial;
  int numGridX = 1;
  float heightToWidthTexRatio = 1;  // a column is so many cells high
};

class GTBaseTextureData : public DataAsset {
  ENGINE_CLASS(GTBaseTextureData, DataAsset)

 public:
  Ref<GTTextureData> baseTexData;
  Ref<GTWallTextureData> baseWall;
  bool isWallSloped = true;
};

}  // namespace gearlock
