#pragma once
#include "engine/asset/Assets.h"
#include "engine/render/Mesh.h"

namespace engine {

/// A mesh that code builds for one object. It goes when that object does, also if its builder has left before.
class OwnMesh {
 public:
  Ref<Mesh> Set(SceneObject& object, MeshData data);

 private:
  Ref<Mesh> _mesh;
};

}  // namespace engine
