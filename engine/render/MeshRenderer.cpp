#include "engine/render/MeshRenderer.h"

#include "engine/object/Describe.h"
#include "engine/render/Painter.h"

namespace engine {

DESCRIBE(MeshRenderer) {
  FIELDS(mesh, shape, color, castsShadow, receivesDiscs);
  OPERATIONS(SetMesh, SetShadowCasting);
}

Ref<Mesh> MeshRenderer::GetMesh() const {
  if (!mesh && !shape.empty()) mesh = Mesh::Shape(shape);
  return mesh;
}

Bounds MeshRenderer::GetBounds() const {
  const Ref<Mesh> body = GetMesh();
  if (!body) return {Position(), {}};
  const Bounds own = body->GetBounds();
  const Matrix4& place = GetObject().LocalToWorld();
  Bounds bounds(place.TransformPoint(own.center), {});
  for (int corner = 0; corner < 8; ++corner)
    bounds.Encapsulate(place.TransformPoint(
        own.center + Scale(own.extents, {corner & 1 ? 1.0f : -1.0f, corner & 2 ? 1.0f : -1.0f, corner & 4 ? 1.0f : -1.0f})));
  return bounds;
}

bool MeshRenderer::IsSolid() const {
  for (const Ref<Material>& material : materials)
    if (material && (material->kind == SurfaceKind::SeeThrough || material->kind == SurfaceKind::Glow)) return false;
  return color.a >= 1;
}

void MeshRenderer::Paint(Painter& painter, const View&) {
  const Ref<Mesh> body = GetMesh();
  if (!body) return;
  const Matrix4& place = GetObject().LocalToWorld();
  // One material more than the mesh has parts covers the last part again: a coat of rust.
  const int parts = body->PartCount();
  for (int i = 0; i < std::max(parts, materials.Count()); ++i) {
    Surface surface = GetSurface(i);
    surface.color = surface.color * color;
    painter.DrawMesh(body->Data(), body->Id(), body->Version(), std::min(i, parts - 1), place, surface);
  }
}

}  // namespace engine
