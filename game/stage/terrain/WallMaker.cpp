/*
 * Builds a wall's mesh and its collider from one size, so that the two agree. Each entry of the
 * wall type list adds a front panel that shows its own column of the picture, and one quad closes
 * the top. The mesh has no back, sides or bottom. The material comes from the same texture data as
 * the columns and the height.
 */
#include "game/stage/terrain/WallMaker.h"

#include "engine/physics/Collider.h"
#include "engine/render/MeshRenderer.h"
#include "game/stage/terrain/GTSetting.h"
#include "game/stage/terrain/GTTextureData.h"

namespace gearlock {

DESCRIBE(WallMaker) {
  FIELDS(_wallTextureData, _wallType, _wallDepth);
  REQUIRED(_wallTextureData, _wallType);
  REQUIRES(MeshRenderer, BoxCollider);
  OPERATIONS(GenerateWall);
}
DESCRIBE(SkewedQuadGenerator) {}

void WallMaker::GenerateWall() {
  const float panel = GTSetting::gridSize().x;
  const Vector3 size(panel * _wallType.Count(), panel * _wallTextureData->heightToWidthTexRatio, _wallDepth);
  const Ref<BoxCollider> box = Find<BoxCollider>();
  box->SetSize(size);
  // The mesh starts at the object's origin and grows along positive axes, so the box has to be
  // moved by half its size.
  box->SetCenter(size / 2);

  MeshData data;
  std::vector<int>& corners = data.parts.emplace_back();
  for (int i = 0; i < _wallType.Count(); ++i) {
    const float left = panel * i, right = left + panel;
    const float u0 = _wallTextureData->GetUVBottomLeft(_wallType[i]).x,
                u1 = _wallTextureData->GetUVTopRight(_wallType[i]).x;
    // Neighbouring panels do not share corners, because their picture columns may differ at the
    // common edge.
    data.vertices.insert(data.vertices.end(), {{left, 0, 0}, {left, size.y, 0}, {right, size.y, 0}, {right, 0, 0}});
    data.coordinates.insert(data.coordinates.end(), {{u0, 0}, {u0, 1}, {u1, 1}, {u1, 0}});
    corners.insert(corners.end(), {4 * i, 4 * i + 2, 4 * i + 3, 4 * i, 4 * i + 1, 4 * i + 2});
  }
  // The top's corners follow those of the panels: after 3 panels they are 12 to 15. They are
  // separate from the front's, which keeps the edge between them sharp when the normals are worked
  // out.
  const int cap = 4 * _wallType.Count();
  data.vertices.insert(data.vertices.end(), {{0, size.y, 0}, {0, size.y, size.z}, size, {size.x, size.y, 0}});
  data.coordinates.insert(data.coordinates.end(), 4, {0, 1});
  corners.insert(corners.end(), {cap, cap + 1, cap + 2, cap, cap + 2, cap + 3});
  data.RecalculateNormals();

  const Ref<MeshRenderer> renderer = Find<MeshRenderer>();
  renderer->SetSharedMaterial(_wallTextureData->material);
  renderer->SetMesh(_mesh.Set(GetObject(), std::move(data)));
}

}  // namespace gearlock
