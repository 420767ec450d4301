#include "engine/render/MeshRenderer.h"

#include "engine/object/ContentFaults.h"
#include "engine/object/Describe.h"
#include "engine/render/Painter.h"

namespace engine {

DESCRIBE(MeshRenderer) {
  FIELDS(mesh, shape, color, castsShadow, receivesDiscs);
  OPERATIONS(SetMesh, SetShadowCasting);
}

void MeshRenderer::CheckContent(ContentFaults& faults) const {
  if (!shape.empty() && !GetMesh()) faults.Add(fmt::format("there is no shape \"{}\"", shape));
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
        own.center +
        Scale(own.extents, {corner & 1 ? 1.0f : -1.0f, corner & 2 ? 1.0f : -1.0f, corner & 4 ? 1.0f : -1.0f})));
  return bounds;
}

bool MeshRenderer::IsSolid() const {
  const auto isSeenThrough = [](const Ref<Material>& material) {
    return material && (material->kind == SurfaceKind::SeeThrough || material->kind == SurfaceKind::Glow);
  };
  // Parts with pictures are drawn one by one, in order, so later ones can be paint on a solid first one.
  const Ref<Material> first = SharedMaterial();
  const bool isPainted = first && !isSeenThrough(first) && materials.Count() > 1 && first->GetTexture("_MainTex");
  return color.a >= 1 && (isPainted || !materials.Any(isSeenThrough));
}

int MeshRenderer::CoatCount() const {
  const Ref<Mesh> body = GetMesh();
  const int parts = body ? body->PartCount() : 0;
  return parts == 0 ? 0 : std::max(parts, materials.Count());
}

std::pair<int, Surface> MeshRenderer::Coat(int index) const {
  Surface surface = GetSurface(index);
  surface.color = surface.color * color;
  // One material more than the mesh has parts covers the last part again: a coat of rust.
  return {std::min(index, mesh->PartCount() - 1), surface};
}

void MeshRenderer::Paint(Painter& painter, const View&) {
  for (int i = 0; i < CoatCount(); ++i) {
    const auto [part, surface] = Coat(i);
    painter.DrawMesh(mesh->Data(), mesh->Id(), mesh->Version(), part, GetObject().LocalToWorld(), surface);
  }
}

}  // namespace engine
