#include "engine/render/MeshFronts.h"

#include <atomic>
#include <limits>

#include "engine/object/Scratch.h"
#include "engine/render/Mesh.h"

namespace engine {
namespace {

/// Corners in dots of a small picture; z is the distance from the viewer.
struct FlatTriangle {
  Vector3 a, b, c;
  float area;  // twice; below 0 when it faces the viewer

  FlatTriangle(const Vector3& a, const Vector3& b, const Vector3& c)
      : a(a), b(b), c(c), area((b.x - a.x) * (c.y - a.y) - (b.y - a.y) * (c.x - a.x)) {}

  bool IsSeenFromBehind() const { return area > -1e-4f; }

  /// Calls `visit(dot, nearest distance within it)` until that returns true. `reach` 0 takes the dots whose middle is
  /// covered, 0.5 all that are touched.
  template <class Visitor>
  bool AnyDot(int width, int height, float reach, Visitor&& visit) const {
    const Vector3 least = Min(a, Min(b, c)), most = Max(a, Max(b, c));
    const int left = std::max(0, int(std::ceil(least.x - 0.5f - reach)));
    const int right = std::min(width - 1, int(std::floor(most.x - 0.5f + reach)));
    const int bottom = std::max(0, int(std::ceil(least.y - 0.5f - reach)));
    const int top = std::min(height - 1, int(std::floor(most.y - 0.5f + reach)));
    struct Side {
      float x, y, rest;  // above 0 within
    };
    const auto side = [&](const Vector3& from, const Vector3& to) {
      const float x = to.y - from.y, y = from.x - to.x;
      return Side{x, y, -x * from.x - y * from.y + reach * (std::abs(x) + std::abs(y))};
    };
    const Side sides[] = {side(a, b), side(b, c), side(c, a)};
    const float slopeX = ((b.z - a.z) * (c.y - a.y) - (c.z - a.z) * (b.y - a.y)) / area;
    const float slopeY = ((c.z - a.z) * (b.x - a.x) - (b.z - a.z) * (c.x - a.x)) / area;
    const float slope = reach * (std::abs(slopeX) + std::abs(slopeY));
    for (int row = bottom; row <= top; ++row) {
      const float y = float(row) + 0.5f;
      float from = float(left), to = float(right);
      for (const Side& one : sides) {
        const float at = -(one.y * y + one.rest);  // one.x * x is above it within
        if (one.x > 0) from = std::max(from, std::ceil(at / one.x - 0.5f));
        if (one.x < 0) to = std::min(to, std::floor(at / one.x - 0.5f));
        if (one.x == 0 && at > 0) to = -1;
      }
      const float start = a.z + slopeX * (0.5f - a.x) + slopeY * (y - a.y) - slope;
      const int end = int(std::max(to, -1.0f));
      for (int column = int(std::min(from, float(width))); column <= end; ++column)
        if (visit(row * width + column, Clamp(start + slopeX * float(column), least.z, most.z))) return true;
    }
    return false;
  }
};

/// Only what lies behind all dots around its own is hidden, so that no edge comes out frayed.
void TakeFarthestAround(std::vector<float>& distances, size_t width) {
  Scratch<float> inRow;
  inRow.assign(distances.size(), std::numeric_limits<float>::max());
  for (size_t dot = 1; dot + 1 < distances.size(); ++dot)
    inRow[dot] = std::max({distances[dot - 1], distances[dot], distances[dot + 1]});
  distances.assign(distances.size(), std::numeric_limits<float>::max());
  for (size_t dot = width; dot + width < distances.size(); ++dot)
    distances[dot] = std::max({inRow[dot - width], inRow[dot], inRow[dot + width]});
}

}  // namespace

MeshData FrontOf(const MeshData& mesh, const Vector3& toViewer) {
  constexpr float size = 256;  // dots along the longer side
  const Vector3 right = Cross(toViewer, std::abs(toViewer.y) < 0.9f ? Vector3::Up() : Vector3::Right()).Normalized();
  const Vector3 up = Cross(right, toViewer);
  Scratch<Vector3> points;
  Vector3 least = Vector3::One() * std::numeric_limits<float>::max(), most = least * -1;
  for (const Vector3& vertex : mesh.vertices) {
    points.emplace_back(Dot(vertex, right), Dot(vertex, up), -Dot(vertex, toViewer));
    least = Min(least, points.back());
    most = Max(most, points.back());
  }
  const float scale = size / std::max({most.x - least.x, most.y - least.y, 1e-6f});
  const Vector3 margin(1, 1, 0);  // an empty dot on each side
  for (Vector3& point : points) point = (point - least) * scale + margin;
  const int width = int((most.x - least.x) * scale) + 3, height = int((most.y - least.y) * scale) + 3;

  MeshData front;
  front.parts.resize(mesh.parts.size());
  Scratch<int> kept, places;  // of its corners; and where each one went
  places.assign(mesh.vertices.size(), -1);
  Scratch<float> nearest;
  for (size_t part = 0; part < mesh.parts.size(); ++part) {
    const std::vector<int>& corners = mesh.parts[part];
    const auto triangle = [&](size_t i) {
      return FlatTriangle(points[size_t(corners[i])], points[size_t(corners[i + 1])], points[size_t(corners[i + 2])]);
    };
    nearest.assign(size_t(width) * height, std::numeric_limits<float>::max());
    for (size_t i = 0; i + 2 < corners.size(); i += 3)
      if (const FlatTriangle one = triangle(i); !one.IsSeenFromBehind())
        one.AnyDot(width, height, 0, [&](int dot, float distance) {
          nearest[size_t(dot)] = std::min(nearest[size_t(dot)], distance);
          return false;
        });
    TakeFarthestAround(nearest, size_t(width));
    Scratch<int> seen;
    for (size_t i = 0; i + 2 < corners.size(); i += 3) {
      const FlatTriangle one = triangle(i);
      const auto isSeen = [&](int dot, float distance) { return distance <= nearest[size_t(dot)]; };
      if (!one.IsSeenFromBehind() && one.AnyDot(width, height, 0.5f, isSeen))
        seen.insert(seen.end(), &corners[i], &corners[i] + 3);
    }
    for (int& corner : seen) {
      int& place = places[size_t(corner)];
      if (place < 0) {
        place = int(kept.size());
        kept.push_back(corner);
      }
      corner = place;
    }
    front.parts[part].assign(seen.begin(), seen.end());
  }
  const auto keep = [&](const auto& all, auto& some) {
    if (all.empty()) return;
    some.reserve(kept.size());
    for (const int corner : kept) some.push_back(all[size_t(corner)]);
  };
  keep(mesh.vertices, front.vertices);
  keep(mesh.normals, front.normals);
  keep(mesh.coordinates, front.coordinates);
  keep(mesh.colors, front.colors);
  return front;
}

void MeshFronts::BeginFrame(bool isHurried) {
  constexpr int trianglesInPlay = 1000;  // take about half a millisecond
  ++_frame;
  _trianglesLeft = isHurried ? trianglesInPlay : std::numeric_limits<int>::max();
  std::erase_if(_fronts, [this](const auto& one) {
    constexpr int longest = 600;
    return _frame - one.second.lastFrame > (one.second.id ? longest : 1);
  });
}

MeshFronts::Front MeshFronts::Whole(const Mesh& mesh) { return {&mesh.Data(), mesh.Id(), mesh.Version()}; }

MeshFronts::Front MeshFronts::Find(const Mesh& mesh, const Vector3& toViewer) {
  const MeshData& whole = mesh.Data();
  constexpr size_t few = 100, many = 9000;  // corners; more would take over two milliseconds
  size_t corners = 0;
  for (const std::vector<int>& part : whole.parts) corners += part.size();
  const Vector3 way = toViewer.Normalized();
  if (corners < few || corners > many || !(way.LengthSquared() > 0.5f) || !whole.IsSound()) return Whole(mesh);

  const auto step = [](float x) { return uint64_t(std::lround((x + 1) * 500)); };  // nobody sees so small a turn
  const Key key{mesh.Id(), mesh.Version(), step(way.x) << 40 | step(way.y) << 20 | step(way.z)};
  Entry& entry = _fronts.try_emplace(key, Entry{.firstFrame = _frame}).first->second;
  entry.lastFrame = _frame;
  if (!entry.id && entry.firstFrame < _frame && _trianglesLeft > 0) {
    static std::atomic<uint64_t> last{1ull << 63};  // beyond those of whole meshes
    _trianglesLeft -= int(corners / 3);
    entry.data = FrontOf(whole, way);
    entry.id = ++last;
  }
  return entry.id ? Front{&entry.data, entry.id, 1} : Whole(mesh);
}

}  // namespace engine
