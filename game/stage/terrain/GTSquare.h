#pragma once
#include "engine/render/MeshData.h"
#include "game/core/Core.h"

namespace gearlock {

class GTBaseTextureData;
class GTTextureData;

/// A corner of the terrain's squares.
struct GTPoint {
  Vector2Int ID;
  int textureType = 0;  // 0 for none, or the number of a layer from 1
  int varianceID = 0;   // picks among the cells of an atlas that fit
  float height = 0;     // in steps
  ENGINE_STRUCT(GTPoint, ID, textureType, varianceID, height)
};

/// Turns four points into ground, and into a cliff where an edge between them is too steep.
///
/// Corners count clockwise from the north-west. Edge k runs from corner k to the next: north, east, south, west.
class GTSquare {
 public:
  // clang-format off
  enum GTVertType {
    NW, NE, SE, SW,
    N, E, S, W,  // the lower vertex in the middle of an edge
    NTop, ETop, STop, WTop,
    NWall, EWall, SWall, WWall,  // their copies for the wall
    NWallTop, EWallTop, SWallTop, WWallTop,
    Center,
    WSeamTop1Left, WSeamTop1Right, WSeamTop2Left, WSeamTop2Right,
    WSeamTopBetweenLeft, WSeamTopBetweenRight, WSeamTopBetween2Left, WSeamTopBetween2Right,
    WSeamBot1Left, WSeamBot1Right, WSeamBot2Left, WSeamBot2Right,
    Count
  };
  // clang-format on
  enum class Shape { Empty, Flat, WestToEast, NorthToSouth, Corner, TwoCorners };
  enum MeshPart { kGround, kWalls, kSeams, kFirstLayer };

  static GTVertType Corner(int corner) { return GTVertType(corner & 3); }
  static GTVertType Lower(int edge) { return GTVertType(N + (edge & 3)); }
  static GTVertType Upper(int edge) { return GTVertType(NTop + (edge & 3)); }

  /// Adds its triangles to the mesh.
  GTSquare(const std::array<GTPoint, 4>& cornerPoints, MeshData& mesh, const GTBaseTextureData& look, bool isVisible);
  /// Repeats its ground once for each layer that is painted on one of its corners.
  void ApplyVarianceTexture(const List<Ref<GTTextureData>>& layers);

  /// -1 when it has no such vertex.
  int GetVertId(GTVertType type) const { return _vertIds[type]; }
  Shape GetShape() const { return _shape; }
  bool IsSplit(int edge) const { return _isSplit[edge & 3]; }
  /// On the floor, from the high side of a straight or corner cliff to the low one.
  Vector3 Downhill() const { return _downhill; }
  /// Vertices of layers, each with the one of the ground that it copies.
  const std::vector<std::pair<int, int>>& TextureVertToBaseVertMap() const { return _textureVertToBaseVertMap; }

 private:
  struct Quad {
    GTVertType topLeft, topRight, botLeft, botRight;
  };
  using Corners = std::array<bool, 4>;

  static Quad WallBetween(int leftEdge, int rightEdge);
  float Height(int corner) const { return _cornerPoints[corner & 3].height; }
  bool Falls(int edge) const { return IsSplit(edge) && Height(edge) > Height(edge + 1); }
  bool Rises(int edge) const { return IsSplit(edge) && Height(edge) < Height(edge + 1); }
  Shape FindShape() const;
  Corners AtlasPattern() const;

  void CreateFlatSquare();
  void CreateWestToEastSquare();
  void CreateNorthToSouthSquare();
  void CreateCornerSplitSquare();
  void CreateTwoCornerDownSquare();

  Vector3 GetVertPosition(GTVertType type) const;
  Vector3 AlongEdge(int edge, int corner) const;
  float ShareOfEdge(int edge, bool isUpper) const;
  int Append(const Vector3& position, const Vector2& coordinate = {});
  void AddVerts(std::initializer_list<GTVertType> types);
  void AddWallVerts(int edge, bool isOnLeftSide);
  void AddTris(std::initializer_list<GTVertType> types);
  void AddWallTris(const Quad& quad);
  void AddWallSeamVertAndTris(const Quad& quad, const Vector3& leftNormal, const Vector3& rightNormal);
  void ApplyBaseTexture();
  void ApplyUVToVert(int vertIdx, GTVertType type, const Vector2& NWTexCoord, const Vector2& SETexCoord);

  std::array<GTPoint, 4> _cornerPoints;
  MeshData* _mesh;
  const GTBaseTextureData* _look;
  float _slope;
  std::array<int, Count> _vertIds;
  Corners _isSplit{};
  Shape _shape = Shape::Empty;
  int _cutCorner = 0;  // the one that a cliff of the shape Corner cuts off
  Vector3 _downhill;
  std::vector<GTVertType> _trisByType;  // of the ground
  std::vector<std::pair<int, int>> _textureVertToBaseVertMap;
};

}  // namespace gearlock
