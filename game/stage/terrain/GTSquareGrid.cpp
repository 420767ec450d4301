/*
 * Makes the normals of neighbouring squares agree, so that light runs across their borders without
 * a break. The cliff passes set crests and seams from a square's downhill direction; the smoothing
 * pass then averages corners, joins the middles of edges and hands the results to the layers'
 * vertices. They rewrite the mesh's own normals in place, through vertex numbers in which -1 marks
 * a missing vertex.
 */
#include "game/stage/terrain/GTSquareGrid.h"

#include "game/stage/terrain/GTSetting.h"

namespace gearlock {

using enum GTSquare::GTVertType;
using Shape = GTSquare::Shape;

static bool HasOneCliff(const GTSquare& square) { return square.Downhill() != Vector3(); }

void GTSquareGrid::CreateCliffEdgeNormal() {
  for (const GTSquare& square : _squares) {
    if (!HasOneCliff(square)) continue;
    for (const Type crest : {NTop, ETop, STop, WTop})
      if (const int vertex = square.GetVertId(crest); vertex >= 0)
        _normals[vertex] = (Vector3::Up() + square.Downhill()).Normalized();
  }
}

void GTSquareGrid::SmoothingCliffSeamsNormal() {
  for (const GTSquare& square : _squares) {
    if (!HasOneCliff(square)) continue;
    const auto normal = [&](Type type) -> Vector3& { return _normals[square.GetVertId(type)]; };
    if (square.GetShape() == Shape::WestToEast) {
      // Reads what CreateCliffEdgeNormal stored for the crests, so that pass must have run.
      normal(WSeamTop1Right) = normal(ETop);
      normal(WSeamTop1Left) = normal(WTop);
    }
    // An intensity of 0 keeps the normal, and 1 turns it straight down.
    for (const Type type : {WSeamTopBetweenLeft, WSeamTopBetweenRight, WSeamTopBetween2Left, WSeamTopBetween2Right})
      normal(type) = Lerp(normal(type), -Vector3::Up(), GTSetting::cliffShadowIntensity()).Normalized();
  }
}

void GTSquareGrid::SmoothingGroundSurface() {
  for (int x = 0; x <= _size.x; ++x)
    for (int z = 0; z <= _size.y; ++z)
      Average({VertexOf(x - 1, z - 1, NE), VertexOf(x - 1, z, SE), VertexOf(x, z - 1, NW), VertexOf(x, z, SW)});
  // Starting at -1 reaches the west and south borders as the far side of a square outside. The
  // corners are averaged before this, since SmoothEdge reads them.
  for (const int edge : {1, 0})
    for (int x = -1; x < _size.x; ++x)
      for (int z = -1; z < _size.y; ++z) SmoothEdge(x, z, edge);
  // Comes last, because the copies need the final normals of the ground.
  for (const GTSquare& square : _squares)
    for (const auto& [copy, ground] : square.TextureVertToBaseVertMap()) _normals[copy] = _normals[ground];
}

int GTSquareGrid::VertexOf(int x, int z, Type type) const {
  // With 3 by 2 squares, (1, 1) is at 1 * 2 + 1 = 3.
  return x >= 0 && x < _size.x && z >= 0 && z < _size.y ? _squares[x * _size.y + z].GetVertId(type) : -1;
}

void GTSquareGrid::Average(std::initializer_list<int> vertices) {
  Vector3 sum;
  float count = 0;
  for (const int vertex : vertices) {
    if (vertex < 0) continue;
    sum += _normals[vertex];
    ++count;
  }
  // Without a single vertex nothing is written, so a count of 0 never divides.
  for (const int vertex : vertices)
    if (vertex >= 0) _normals[vertex] = sum / count;
}

void GTSquareGrid::SmoothEdge(int x, int z, int edge) {
  // Edge 1 pairs with edge 3 of (x + 1, z), and edge 0 with edge 2 of (x, z + 1).
  const struct { int x, z, edge; } sides[] = {{x, z, edge}, {x + edge, z + 1 - edge, edge + 2}};
  int lower[2], upper[2];
  for (const int i : {0, 1}) {
    lower[i] = VertexOf(sides[i].x, sides[i].z, GTSquare::Lower(sides[i].edge));
    upper[i] = VertexOf(sides[i].x, sides[i].z, GTSquare::Upper(sides[i].edge));
  }
  for (const int i : {0, 1}) {
    if (lower[i] < 0) continue;
    const GTSquare& square = _squares[sides[i].x * _size.y + sides[i].z];
    if (square.IsSplit(sides[i].edge)) {
      Average({lower[0], lower[1]});
      Average({upper[0], upper[1]});
      return;
    }
    // Without a cliff the middle lies between two corners and takes the mean of their normals.
    const auto end = [&](int step) { return _normals[square.GetVertId(GTSquare::Corner(sides[i].edge + step))]; };
    _normals[lower[i]] = _normals[upper[i]] = (end(0) + end(1)) / 2;
  }
}

}  // namespace gearlock
