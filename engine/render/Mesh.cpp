#include "engine/render/Mesh.h"

#include <atomic>

#include "engine/asset/Assets.h"
#include "engine/math/Matrix.h"
#include "engine/math/Palette.h"
#include "engine/object/Describe.h"
#include "engine/object/GameLocal.h"
#include "engine/object/Map.h"

namespace engine {

DESCRIBE(Mesh) { FIELDS(outline, pieces); }

namespace {

GameLocal<Map<std::string, Ref<Mesh>>> shapes;

struct PieceShape {
  MeshData mesh;
  std::vector<Vector4> sides;  // of its triangles: the way out, and how far out they lie. None for a flat shape.

  /// All shapes are convex.
  bool Holds(const Vector3& point) const {
    constexpr float depth = 0.001f;
    return !sides.empty() && std::ranges::all_of(sides, [&](const Vector4& side) {
      return Dot(Vector3(side.x, side.y, side.z), point) < side.w - depth;
    });
  }
};
GameLocal<std::unordered_map<std::string, PieceShape>> shapesOfPieces;

/// Nobody sees how many corners a rivet has, but the graphics card would have to draw them.
std::string PlainestShape(const MeshPiece& piece) {
  constexpr float small = 0.8f;
  const bool isRound = piece.shape == "Sphere" || piece.shape == "Cylinder";
  return isRound && std::max(piece.size.x, piece.size.z) < small ? "Small" + piece.shape : piece.shape;
}

const PieceShape& ShapeOf(const MeshPiece& piece) {
  const auto [place, isNew] = shapesOfPieces->try_emplace(PlainestShape(piece));
  if (!isNew) return place->second;
  auto& [mesh, sides] = place->second;
  mesh = MeshData::Shape(place->first);
  const Vector3 size = mesh.GetBounds().extents;
  if (std::min({size.x, size.y, size.z}) == 0) return place->second;
  for (const std::vector<int>& corners : mesh.parts)
    for (size_t i = 0; i + 2 < corners.size(); i += 3) {
      const Vector3& a = mesh.vertices[size_t(corners[i])];
      const Vector3 b = mesh.vertices[size_t(corners[i + 1])], c = mesh.vertices[size_t(corners[i + 2])];
      const Vector3 out = Cross(b - a, c - a).Normalized();
      sides.push_back({out.x, out.y, out.z, Dot(out, a)});
    }
  return place->second;
}

Matrix4 PlaceOf(const MeshPiece& piece) {
  return Matrix4::TRS(piece.position, Quaternion::Euler(piece.rotation), piece.size);
}

void AddPiece(MeshData& mesh, const MeshPiece& piece) {
  const MeshData& shape = ShapeOf(piece).mesh;
  if (shape.vertices.empty()) throw std::runtime_error("no shape is named \"" + piece.shape + "\"");
  const Matrix4 place = PlaceOf(piece);
  const Matrix4 normals = place.Inverse().Transposed();
  const int first = int(mesh.vertices.size());
  for (size_t i = 0; i < shape.vertices.size(); ++i) {
    mesh.vertices.push_back(place.TransformPoint(shape.vertices[i]));
    mesh.normals.push_back(normals.TransformVector(shape.normals[i]).Normalized());
    mesh.coordinates.push_back(i < shape.coordinates.size() ? shape.coordinates[i] : Vector2());
    mesh.colors.push_back(piece.color);
  }
  const size_t part = size_t(std::max(0, piece.material));
  if (mesh.parts.size() <= part) mesh.parts.resize(part + 1);
  const bool isMirrored = piece.size.x * piece.size.y * piece.size.z < 0;
  for (size_t i = 0; i + 2 < shape.parts[0].size(); i += 3)
    for (const int corner : {0, isMirrored ? 2 : 1, isMirrored ? 1 : 2})
      mesh.parts[part].push_back(first + shape.parts[0][i + size_t(corner)]);
}

/// A slightly larger copy of the piece, inside out: only its rim shows.
void AddOutline(MeshData& mesh, MeshPiece piece, float width) {
  const float height = piece.shape == "Cylinder" || piece.shape == "Capsule" ? 2 : 1;
  const float thinnest = std::min({piece.size.x, piece.size.y * height, piece.size.z});
  const float widest = std::max({piece.size.x, piece.size.y * height, piece.size.z});
  if (thinnest < 2 * width || widest < 8 * width || piece.shape == "Quad" || piece.shape == "Disc") return;

  piece.shape = PlainestShape(piece);
  if (piece.shape.ends_with("Cylinder")) piece.shape.insert(piece.shape.size() - 8, "Sharp");
  piece.size += Vector3(2, 2 / height, 2) * width;
  piece.color = Palette::Find("ink").value_or(Color::Black());
  std::vector<int>& corners = mesh.parts[size_t(std::max(0, piece.material))];
  const size_t first = corners.size();
  AddPiece(mesh, piece);
  std::reverse(corners.begin() + long(first), corners.end());
}

/// Leaves out the triangles whose corners are all hidden.
void DropTriangles(std::vector<int>& corners, const auto& isHidden) {
  size_t kept = 0;
  for (size_t i = 0; i + 2 < corners.size(); i += 3)
    if (!isHidden(corners[i]) || !isHidden(corners[i + 1]) || !isHidden(corners[i + 2])) {
      std::copy_n(&corners[i], 3, &corners[kept]);
      kept += 3;
    }
  corners.resize(kept);
}

/// Pieces are stuck into each other. Triangles inside another piece of the same material are never seen, but would cost
/// as much as the others.
void DropHidden(MeshData& mesh, const List<MeshPiece>& pieces) {
  for (const MeshPiece& piece : pieces) {
    const PieceShape& shape = ShapeOf(piece);
    const Matrix4 toShape = PlaceOf(piece).Inverse();
    const float reach = Vector3(piece.size.x, piece.size.y * 2, piece.size.z).LengthSquared() / 4;
    const auto isInside = [&](int corner) {
      const Vector3& point = mesh.vertices[size_t(corner)];
      return (point - piece.position).LengthSquared() < reach && shape.Holds(toShape.TransformPoint(point));
    };
    DropTriangles(mesh.parts[size_t(std::max(0, piece.material))], isInside);
  }
}

}  // namespace

Mesh::Mesh() {
  static std::atomic<uint64_t> last{0};
  _id = ++last;
  _shadowId = ++last;
}

Ref<Mesh> Mesh::Shape(const std::string& name) {
  if (const Ref<Mesh> known = shapes->Get(name)) return known;
  MeshData data = MeshData::Shape(name);
  if (data.vertices.empty()) return {};
  Ref<Mesh> mesh = AssetStore::Create<Mesh>();
  mesh->SetName(name);
  mesh->SetData(std::move(data));
  shapes->Set(name, mesh);
  return mesh;
}

void Mesh::OnLoaded() {
  if (pieces.IsEmpty()) return;
  size_t most = 0;
  for (const MeshPiece& piece : pieces) most += ShapeOf(piece).mesh.vertices.size() * (outline > 0 ? 2 : 1);
  MeshData made;
  made.vertices.reserve(most);
  made.normals.reserve(most);
  made.coordinates.reserve(most);
  made.colors.reserve(most);
  for (const MeshPiece& piece : pieces) AddPiece(made, piece);
  constexpr float nearGround = 0.01f;
  const bool stands = std::abs(made.GetBounds().Min().y) < nearGround;
  if (outline > 0)
    for (const MeshPiece& piece : pieces) AddOutline(made, piece, outline);
  if (stands)  // then the floor hides the underside of its outline
    for (std::vector<int>& part : made.parts)
      DropTriangles(part, [&](int corner) { return made.vertices[size_t(corner)].y < -nearGround; });
  DropHidden(made, pieces);
  SetData(std::move(made));
  for (MeshPiece piece : pieces) {
    if (piece.shape == "RoundedBox") piece.shape = "Box";
    if (piece.shape == "Sphere" || piece.shape == "Cylinder") piece.shape = "Small" + piece.shape;
    AddPiece(_shadow, piece);
  }
}

void Mesh::SetData(MeshData value) {
  _data = std::move(value);
  Change();
}
void Mesh::SetVertices(std::vector<Vector3> vertices) {
  _data.vertices = std::move(vertices);
  Change();
}
void Mesh::SetNormals(std::vector<Vector3> normals) {
  _data.normals = std::move(normals);
  Change();
}
void Mesh::SetTextureCoordinates(std::vector<Vector2> coordinates) {
  _data.coordinates = std::move(coordinates);
  Change();
}
void Mesh::SetColors(std::vector<Color> colors) {
  _data.colors = std::move(colors);
  Change();
}
void Mesh::SetTriangles(std::vector<int> corners, int part) {
  if (part < 0) throw std::out_of_range("a mesh has no part " + std::to_string(part));
  if (part >= PartCount()) _data.parts.resize(size_t(part) + 1);
  _data.parts[size_t(part)] = std::move(corners);
  Change();
}
void Mesh::SetPartCount(int count) {
  _data.parts.resize(size_t(std::max(0, count)));
  Change();
}
void Mesh::RecalculateNormals() {
  if (!_data.IsSound()) return;
  _data.RecalculateNormals();
  Change();
}
void Mesh::Clear() { SetData({}); }

Bounds Mesh::GetBounds() const {
  if (!_areBoundsKnown) {
    _bounds = _data.GetBounds();
    _areBoundsKnown = true;
  }
  return _bounds;
}

}  // namespace engine
