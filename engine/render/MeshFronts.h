#pragma once
#include <cstdint>
#include <unordered_map>

#include "engine/render/MeshData.h"

namespace engine {

class Mesh;

/// Without the triangles that face away from a distant viewer or lie behind others of the same part. To such a viewer
/// nothing is missing.
MeshData FrontOf(const MeshData& mesh, const Vector3& toViewer);

/// The fronts of meshes that stand still before the camera. Most bodies are put together from many pieces that cover
/// each other, and what is covered costs the graphics card as much as what is seen.
class MeshFronts {
 public:
  struct Front {
    const MeshData* data;
    uint64_t id, version;
  };

  static Front Whole(const Mesh& mesh);
  /// In a hurry only a few are made in a frame.
  void BeginFrame(bool isHurried);
  /// The whole mesh when it was not seen from there in the frame before. `toViewer`: in the mesh's own space.
  Front Find(const Mesh& mesh, const Vector3& toViewer);
  void Forget() { _fronts.clear(); }

 private:
  struct Key {
    uint64_t mesh, version, direction;
    bool operator==(const Key&) const = default;
  };
  struct KeyHash {
    size_t operator()(const Key& k) const {
      return size_t((k.mesh * 31 + k.version) * 0x9E3779B97F4A7C15ull ^ k.direction * 0xC2B2AE3D27D4EB4Full);
    }
  };
  struct Entry {
    MeshData data;
    uint64_t id = 0;                    // 0: not made yet
    int firstFrame = 0, lastFrame = 0;  // in which somebody asked for it
  };

  std::unordered_map<Key, Entry, KeyHash> _fronts;
  int _frame = 0, _trianglesLeft = 0;
};

}  // namespace engine
