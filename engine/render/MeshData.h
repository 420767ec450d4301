#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "engine/math/Color.h"
#include "engine/math/Rect.h"

namespace engine {

/// Corners and triangles of a body. A triangle is seen from the side from which its corners run clockwise.
struct MeshData {
  std::vector<Vector3> vertices;
  std::vector<Vector3> normals;         // one a vertex, or none
  std::vector<Vector2> coordinates;     // on the texture, from the lower left; one a vertex, or none
  std::vector<Color> colors;            // one a vertex, or none
  std::vector<std::vector<int>> parts;  // each with a material of its own: three corners a triangle

  void RecalculateNormals();
  Bounds GetBounds() const;
  /// Corners that no vertex answers are no triangles.
  bool IsSound() const;

  /// Gives each triangle its own vertices and normal, so that edges show.
  MeshData Faceted() const;

  /// All one unit high and wide, about their centre; "Cylinder" and "Capsule" are two units high.
  /// Box, Sphere, Cylinder, Capsule, Plane (10 units, faces up), Quad (faces back), Wedge, Cone, Disc (faces up),
  /// RoundedBox; and Bend (faces up), 30 degrees of a flat ring of radius 1, clockwise from the left. Empty for other
  /// names.
  static MeshData Shape(const std::string& name);
};

}  // namespace engine
