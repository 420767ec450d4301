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

GameLocal<std::unordered_map<std::string, MeshData>> shapesOfPieces;

/// Nobody sees how many corners a rivet has, but the graphics card would have to draw them.
const MeshData& ShapeOf(const MeshPiece& piece) {
  constexpr float small = 0.8f;
  const bool isRound = piece.shape == "Sphere" || piece.shape == "Cylinder";
  const bool isSmall = isRound && std::max(piece.size.x, piece.size.z) < small;
  const auto [place, isNew] = shapesOfPieces->try_emplace(isSmall ? "Small" + piece.shape : piece.shape);
  if (isNew) place->second = MeshData::Shape(place->first);
  return place->second;
}

void AddPiece(MeshData& mesh, const MeshPiece& piece) {
  const MeshData& shape = ShapeOf(piece);
  if (shape.vertices.empty()) throw std::runtime_error("no shape is named \"" + piece.shape + "\"");
  const Matrix4 place = Matrix4::TRS(piece.position, Quaternion::Euler(piece.rotation), piece.size);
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

  piece.size += Vector3(2, 2 / height, 2) * width;
  piece.color = Palette::Find("ink").value_or(Color::Black());
  if (piece.shape == "Cylinder") piece.shape = "SharpCylinder";
  std::vector<int>& corners = mesh.parts[size_t(std::max(0, piece.material))];
  const size_t first = corners.size();
  AddPiece(mesh, piece);
  std::reverse(corners.begin() + long(first), corners.end());
}

}  // namespace

Mesh::Mesh() {
  static std::atomic<uint64_t> last{0};
  id = ++last;
  shadowId = ++last;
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
  for (const MeshPiece& piece : pieces) most += ShapeOf(piece).vertices.size() * (outline > 0 ? 2 : 1);
  MeshData made;
  made.vertices.reserve(most);
  made.normals.reserve(most);
  made.coordinates.reserve(most);
  made.colors.reserve(most);
  for (const MeshPiece& piece : pieces) AddPiece(made, piece);
  if (outline > 0)
    for (const MeshPiece& piece : pieces) AddOutline(made, piece, outline);
  SetData(std::move(made));
  for (MeshPiece piece : pieces) {
    if (piece.shape == "RoundedBox") piece.shape = "Box";
    if (piece.shape == "Sphere" || piece.shape == "Cylinder") piece.shape = "Small" + piece.shape;
    AddPiece(shadow, piece);
  }
}

void Mesh::SetData(MeshData value) {
  data = std::move(value);
  Change();
}
void Mesh::SetVertices(std::vector<Vector3> vertices) {
  data.vertices = std::move(vertices);
  Change();
}
void Mesh::SetNormals(std::vector<Vector3> normals) {
  data.normals = std::move(normals);
  Change();
}
void Mesh::SetTextureCoordinates(std::vector<Vector2> coordinates) {
  data.coordinates = std::move(coordinates);
  Change();
}
void Mesh::SetColors(std::vector<Color> colors) {
  data.colors = std::move(colors);
  Change();
}
void Mesh::SetTriangles(std::vector<int> corners, int part) {
  if (part < 0) throw std::out_of_range("a mesh has no part " + std::to_string(part));
  if (part >= PartCount()) data.parts.resize(size_t(part) + 1);
  data.parts[size_t(part)] = std::move(corners);
  Change();
}
void Mesh::SetPartCount(int count) {
  data.parts.resize(size_t(std::max(0, count)));
  Change();
}
void Mesh::RecalculateNormals() {
  if (!data.IsSound()) return;
  data.RecalculateNormals();
  Change();
}
void Mesh::Clear() { SetData({}); }

Bounds Mesh::GetBounds() const {
  if (!areBoundsKnown) {
    bounds = data.GetBounds();
    areBoundsKnown = true;
  }
  return bounds;
}

}  // namespace engine
