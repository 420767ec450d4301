#pragma once
#include "game/stage/terrain/GTSquare.h"

namespace gearlock {

/// The squares of one build of a terrain, and the passes that make their normals agree. They run in this order.
class GTSquareGrid {
 public:
  /// `squares` come column by column, each from south to north.
  GTSquareGrid(std::vector<GTSquare> squares, Vector2Int size, MeshData& mesh)
      : _squares(std::move(squares)), _size(size), _normals(mesh.normals) {}

  /// Crests lean towards the low side.
  void CreateCliffEdgeNormal();
  /// The band under a crest lies in its shadow.
  void SmoothingCliffSeamsNormal();
  void SmoothingGroundSurface();

 private:
  using Type = GTSquare::GTVertType;

  /// -1 where there is no such square or vertex.
  int VertexOf(int x, int z, Type type) const;
  void Average(std::initializer_list<int> vertices);
  /// The edge between a square and its neighbour to the north (0) or east (1). Either may lie outside.
  void SmoothEdge(int x, int z, int edge);

  std::vector<GTSquare> _squares;
  Vector2Int _size;
  std::vector<Vector3>& _normals;
};

}  // namespace gearlock
