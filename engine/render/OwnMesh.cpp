#include "engine/render/OwnMesh.h"

#include "engine/object/Describe.h"

namespace engine {

class OwnMeshKeeper : public Component {
  ENGINE_CLASS(OwnMeshKeeper, Component)

 public:
  Ref<Mesh> mesh;

 private:
  void OnDestroyed() override { AssetStore::Destroy(mesh); }
};
DESCRIBE(OwnMeshKeeper) {}

Ref<Mesh> OwnMesh::Set(SceneObject& object, MeshData data) {
  if (!_mesh) _mesh = object.Add<OwnMeshKeeper>()->mesh = AssetStore::Create<Mesh>();
  _mesh->SetData(std::move(data));
  return _mesh;
}

}  // namespace engine
