#pragma once
#include "engine/render/Mesh.h"
#include "engine/render/Painter.h"
#include "engine/render/Renderer.h"

namespace engine {

/// Shows a body. Content names either a mesh or one of the simple shapes.
class MeshRenderer : public Renderer {
  ENGINE_CLASS(MeshRenderer, Renderer)

 public:
  Ref<Mesh> GetMesh() const;
  void SetMesh(const Ref<Mesh>& value) { mesh = value; }
  void SetShadowCasting(bool casts) { castsShadow = casts; }
  bool IsShadowCasting() const { return castsShadow; }
  bool receivesDiscs = true;  // projectors draw on it

  Bounds GetBounds() const override;
  Vector3 SortingPoint() const override { return GetBounds().center; }
  bool IsSolid() const override;
  void Paint(Painter& painter, const View& view) override;
  void CheckContent(ContentFaults& faults) const override;
  /// The parts of the mesh with the surfaces that cover them.
  int CoatCount() const;
  std::pair<int, Surface> Coat(int index) const;

 private:
  mutable Ref<Mesh> mesh;
  std::string shape;
  Color color = Color::White();
  bool castsShadow = true;
};

}  // namespace engine
