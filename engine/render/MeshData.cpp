#include "engine/render/MeshData.h"

#include "engine/math/Quaternion.h"

namespace engine {
namespace {

constexpr float kTurn = 6.28318530718f;

/// Four corners, clockwise as seen from outside.
void AddFace(MeshData& mesh, const Vector3& a, const Vector3& b, const Vector3& c, const Vector3& d) {
  const int first = static_cast<int>(mesh.vertices.size());
  mesh.vertices.insert(mesh.vertices.end(), {a, b, c, d});
  mesh.coordinates.insert(mesh.coordinates.end(), {{0, 0}, {0, 1}, {1, 1}, {1, 0}});
  mesh.parts[0].insert(mesh.parts[0].end(), {first, first + 1, first + 2, first, first + 2, first + 3});
}

void AddBox(MeshData& mesh, const Vector3& h) {
  AddFace(mesh, {-h.x, -h.y, -h.z}, {-h.x, h.y, -h.z}, {h.x, h.y, -h.z}, {h.x, -h.y, -h.z});
  AddFace(mesh, {h.x, -h.y, h.z}, {h.x, h.y, h.z}, {-h.x, h.y, h.z}, {-h.x, -h.y, h.z});
  AddFace(mesh, {-h.x, -h.y, h.z}, {-h.x, h.y, h.z}, {-h.x, h.y, -h.z}, {-h.x, -h.y, -h.z});
  AddFace(mesh, {h.x, -h.y, -h.z}, {h.x, h.y, -h.z}, {h.x, h.y, h.z}, {h.x, -h.y, h.z});
  AddFace(mesh, {-h.x, h.y, -h.z}, {-h.x, h.y, h.z}, {h.x, h.y, h.z}, {h.x, h.y, -h.z});
  AddFace(mesh, {-h.x, -h.y, h.z}, {-h.x, -h.y, -h.z}, {h.x, -h.y, -h.z}, {h.x, -h.y, h.z});
}

/// The picture runs along the bend, its upper edge first.
void AddBend(MeshData& mesh) {
  constexpr int steps = 3, rows = 2;  // so that straight lines on the picture show no kinks
  constexpr float inner = 0.425f;
  const auto at = [](int step, int row) {
    const float angle = kTurn / 12 * float(step) / steps, radius = inner + (1 - inner) * float(row) / rows;
    return Vector3(-std::cos(angle), 0, std::sin(angle)) * radius;
  };
  for (int step = 0; step < steps; ++step)
    for (int row = 0; row < rows; ++row) {
      AddFace(mesh, at(step + 1, row), at(step, row), at(step, row + 1), at(step + 1, row + 1));
      for (size_t corner = mesh.coordinates.size() - 4; corner < mesh.coordinates.size(); ++corner) {
        Vector2& place = mesh.coordinates[corner];
        place = {(place.x + float(row)) / rows, (place.y + float(steps - 1 - step)) / steps};
      }
    }
}

/// One flat face for each side, edge and corner, lit as if they were round.
void AddRoundedBox(MeshData& mesh) {
  constexpr float side = 0.5f, core = 0.38f;
  const auto add = [&](std::vector<Vector3> points) {
    const Vector3 across = Cross(points[1] - points[0], points[2] - points[0]);
    if (Dot(across, points[0]) < 0) std::reverse(points.begin(), points.end());
    const int first = static_cast<int>(mesh.vertices.size());
    for (const Vector3& p : points) {
      const Vector3 inner(Clamp(p.x, -core, core), Clamp(p.y, -core, core), Clamp(p.z, -core, core));
      mesh.vertices.push_back(p);
      mesh.normals.push_back((p - inner).Normalized());
      mesh.coordinates.push_back({p.x + side, p.y + side});
    }
    for (int i = 2; i < static_cast<int>(points.size()); ++i)
      mesh.parts[0].insert(mesh.parts[0].end(), {first, first + i - 1, first + i});
  };
  // Coordinates are turned in a circle, so that each of the three directions gets its share.
  const auto turned = [](int axis, float a, float b, float c) {
    return axis == 0 ? Vector3(a, b, c) : axis == 1 ? Vector3(c, a, b) : Vector3(b, c, a);
  };
  for (int axis = 0; axis < 3; ++axis)
    for (const float a : {-1.0f, 1.0f}) {
      const auto at = [&](float x, float y, float z) { return turned(axis, x, y, z); };
      add({at(a * side, -core, -core), at(a * side, core, -core), at(a * side, core, core), at(a * side, -core, core)});
      for (const float b : {-1.0f, 1.0f})
        add({at(a * side, b * core, -core), at(a * core, b * side, -core), at(a * core, b * side, core),
             at(a * side, b * core, core)});
    }
  for (const float x : {-1.0f, 1.0f})
    for (const float y : {-1.0f, 1.0f})
      for (const float z : {-1.0f, 1.0f})
        add({{x * side, y * core, z * core}, {x * core, y * side, z * core}, {x * core, y * core, z * side}});
}

/// A flat lid. Large triangles in its middle and small ones at its edge are quicker to draw than slivers to the centre.
void AddLid(MeshData& mesh, float radius, float height, int sides, bool isTop) {
  const int first = static_cast<int>(mesh.vertices.size());
  for (int side = 0; side < sides; ++side) {
    const float angle = kTurn * side / sides, x = std::sin(angle), z = std::cos(angle);
    mesh.vertices.push_back({x * radius, height, z * radius});
    mesh.normals.push_back({0, isTop ? 1.0f : -1.0f, 0});
    mesh.coordinates.push_back({(x + 1) / 2, (z + 1) / 2});
  }
  const auto add = [&](int a, int b, int c) {
    for (const int corner : {a, isTop ? b : c, isTop ? c : b}) mesh.parts[0].push_back(first + corner % sides);
  };
  const auto fill = [&](auto& self, int from, int to) -> void {
    const int middle = (from + to) / 2;
    if (middle == from) return;
    add(from, middle, to);
    self(self, from, middle);
    self(self, middle, to);
  };
  const int third = sides / 3;
  add(0, third, 2 * third);
  fill(fill, 0, third);
  fill(fill, third, 2 * third);
  fill(fill, 2 * third, sides);
}

/// Turns an outline (x: distance from the axis, y: height, from the bottom up) about the y axis. Round outlines are
/// smooth from row to row, others keep their edges.
void AddTurned(MeshData& mesh, const std::vector<Vector2>& outline, int sides, bool isRound) {
  const int rows = static_cast<int>(outline.size());
  const auto across = [&](int row) {  // at right angles to the outline between two rows, outwards
    const Vector2 way = outline[row + 1] - outline[row];
    return Vector2(way.y, -way.x).Normalized();
  };
  for (int row = 0; row + 1 < rows; ++row) {
    if (!isRound && outline[row].y == outline[row + 1].y) {
      AddLid(mesh, std::max(outline[row].x, outline[row + 1].x), outline[row].y, sides, outline[row + 1].x == 0);
      continue;
    }
    const int first = static_cast<int>(mesh.vertices.size());
    for (int side = 0; side <= sides; ++side) {
      const float angle = kTurn * side / sides, x = std::sin(angle), z = std::cos(angle);
      for (const int end : {row, row + 1}) {
        Vector2 normal = across(row);
        const int neighbour = end == row ? row - 1 : row + 1;
        if (isRound) {
          normal = neighbour >= 0 && neighbour + 1 < rows ? (normal + across(neighbour)).Normalized()
                                                          : Vector2(0, end == row ? -1.0f : 1.0f);
        }
        mesh.vertices.push_back({x * outline[end].x, outline[end].y, z * outline[end].x});
        mesh.normals.push_back({x * normal.x, normal.y, z * normal.x});
        mesh.coordinates.push_back({float(side) / sides, float(end) / (rows - 1)});
      }
    }
    for (int side = 0; side < sides; ++side) {
      const int a = first + side * 2, b = a + 2;
      auto& corners = mesh.parts[0];
      if (outline[row].x > 0) corners.insert(corners.end(), {b, b + 1, a});
      if (outline[row + 1].x > 0) corners.insert(corners.end(), {b + 1, a + 1, a});
    }
  }
}

std::vector<Vector2> Arc(float radius, float height, float from, float to, int steps) {
  std::vector<Vector2> points;
  for (int i = 0; i <= steps; ++i) {
    const float angle = (from + (to - from) * i / steps) * kTurn / 360;
    const float x = std::cos(angle) * radius;
    points.push_back({x < 1e-4f ? 0 : x, height + std::sin(angle) * radius});
  }
  return points;
}

}  // namespace

void MeshData::RecalculateNormals() {
  normals.assign(vertices.size(), {});
  for (const auto& part : parts)
    for (size_t i = 0; i + 2 < part.size(); i += 3) {
      const Vector3& a = vertices[part[i]];
      const Vector3 normal = Cross(vertices[part[i + 1]] - a, vertices[part[i + 2]] - a);  // longer for larger ones
      for (size_t corner = i; corner < i + 3; ++corner) normals[part[corner]] += normal;
    }
  for (Vector3& normal : normals) {
    const float length = normal.Length();
    normal = length > 0 ? normal / length : Vector3::Up();
  }
}

Bounds MeshData::GetBounds() const {
  if (vertices.empty()) return {};
  Vector3 min = vertices[0], max = min;
  for (const Vector3& v : vertices) {
    min = Min(min, v);
    max = Max(max, v);
  }
  return Bounds::MinMax(min, max);
}

bool MeshData::IsSound() const {
  for (const auto& part : parts)
    for (const int corner : part)
      if (corner < 0 || corner >= static_cast<int>(vertices.size())) return false;
  return true;
}

MeshData MeshData::Faceted() const {
  MeshData mesh;
  mesh.parts.resize(parts.size());
  for (size_t part = 0; part < parts.size(); ++part)
    for (const int corner : parts[part]) {
      mesh.parts[part].push_back(static_cast<int>(mesh.vertices.size()));
      mesh.vertices.push_back(vertices[corner]);
      if (!coordinates.empty()) mesh.coordinates.push_back(coordinates[corner]);
      if (!colors.empty()) mesh.colors.push_back(colors[corner]);
    }
  mesh.RecalculateNormals();
  return mesh;
}

/// The small and sharp ones have fewer corners; Mesh takes them for rivets, outlines and shadows.
MeshData MeshData::Shape(const std::string& name) {
  MeshData mesh;
  mesh.parts.resize(1);
  if (name == "Box") {
    AddBox(mesh, {0.5f, 0.5f, 0.5f});
  } else if (name == "Sphere" || name == "SmallSphere") {
    const int steps = name == "Sphere" ? 10 : 6;
    AddTurned(mesh, Arc(0.5f, 0, -90, 90, steps), steps * 2, true);
  } else if (name == "Capsule") {
    std::vector<Vector2> outline = Arc(0.5f, -0.5f, -90, 0, 6), top = Arc(0.5f, 0.5f, 0, 90, 6);
    outline.insert(outline.end(), top.begin(), top.end());
    AddTurned(mesh, outline, 24, true);
  } else if (name == "Cylinder" || name == "SmallCylinder") {
    // A narrow bevel catches the light.
    AddTurned(mesh, {{0, -1}, {0.5f, -1}, {0.5f, 0.96f}, {0.46f, 1}, {0, 1}}, name == "Cylinder" ? 24 : 14, false);
  } else if (name == "SharpCylinder" || name == "SmallSharpCylinder") {
    AddTurned(mesh, {{0, -1}, {0.5f, -1}, {0.5f, 1}, {0, 1}}, name == "SharpCylinder" ? 24 : 14, false);
  } else if (name == "Cone") {
    AddTurned(mesh, {{0, -0.5f}, {0.5f, -0.5f}, {0, 0.5f}}, 24, false);
  } else if (name == "Disc") {
    AddTurned(mesh, {{0.5f, 0}, {0, 0}}, 28, false);
  } else if (name == "Plane") {
    AddFace(mesh, {-5, 0, -5}, {-5, 0, 5}, {5, 0, 5}, {5, 0, -5});
  } else if (name == "Quad") {
    AddFace(mesh, {-0.5f, -0.5f, 0}, {-0.5f, 0.5f, 0}, {0.5f, 0.5f, 0}, {0.5f, -0.5f, 0});
  } else if (name == "Bend") {
    AddBend(mesh);
  } else if (name == "Wedge") {  // rises towards the front (z)
    constexpr float h = 0.5f;
    AddFace(mesh, {-h, -h, -h}, {-h, h, h}, {h, h, h}, {h, -h, -h});
    AddFace(mesh, {h, -h, h}, {h, h, h}, {-h, h, h}, {-h, -h, h});
    AddFace(mesh, {-h, -h, h}, {-h, -h, -h}, {h, -h, -h}, {h, -h, h});
    AddFace(mesh, {-h, -h, h}, {-h, h, h}, {-h, -h, -h}, {-h, -h, -h});
    AddFace(mesh, {h, -h, -h}, {h, h, h}, {h, -h, h}, {h, -h, h});
  } else if (name == "RoundedBox") {
    AddRoundedBox(mesh);
  } else {
    return {};
  }
  return mesh.normals.empty() ? mesh.Faceted() : mesh;
}

}  // namespace engine
