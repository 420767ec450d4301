#pragma once
#include "engine/asset/Asset.h"
#include "engine/object/List.h"
#include "engine/object/Struct.h"
#include "engine/render/MeshData.h"

namespace engine {

/// A simple shape that is part of a mesh; see MeshData::Shape for their names.
struct MeshPiece {
  std::string shape = "Box";
  Vector3 position, rotation, size{1, 1, 1};
  Color color = Color::White();
  int material = 0;
  ENGINE_STRUCT(MeshPiece, shape, position, rotation, size, color, material)
};

/// A body, put together from simple shapes by content or from arrays by code.
class Mesh : public DataAsset {
  ENGINE_CLASS(Mesh, DataAsset)

 public:
  Mesh();
  /// One of the simple shapes, shared by all who ask; none for an unknown name.
  static Ref<Mesh> Shape(const std::string& name);

  const MeshData& Data() const { return _data; }
  void SetData(MeshData value);

  // Arrays may be written in any order; the mesh is drawn while every corner names a vertex.
  void SetVertices(std::vector<Vector3> vertices);
  void SetNormals(std::vector<Vector3> normals);
  void SetTextureCoordinates(std::vector<Vector2> coordinates);
  void SetColors(std::vector<Color> colors);
  void SetTriangles(std::vector<int> corners, int part = 0);
  void SetPartCount(int count);
  int PartCount() const { return int(_data.parts.size()); }
  int VertexCount() const { return int(_data.vertices.size()); }
  void RecalculateNormals();
  void Clear();
  Bounds GetBounds() const;

  /// A plainer body with the same shadow, under an id of its own; often the mesh itself.
  const MeshData& ShadowData() const { return _shadow.vertices.empty() ? _data : _shadow; }
  uint64_t ShadowId() const { return _shadow.vertices.empty() ? _id : _shadowId; }

  uint64_t Id() const { return _id; }
  uint64_t Version() const { return _version; }

 protected:
  void OnLoaded() override;

 private:
  void Change() {
    ++_version;
    _shadow = {};
    _areBoundsKnown = false;
  }

  List<MeshPiece> pieces;
  float outline = 0;  // width of an ink line around each piece that is thick enough to carry one

  MeshData _data, _shadow;
  uint64_t _id, _shadowId, _version = 1;
  mutable Bounds _bounds;
  mutable bool _areBoundsKnown = false;
};

}  // namespace engine
