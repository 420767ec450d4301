/*
 * Turns a grid of flags into a flat mesh, and stretches upright pictures to suit a tilted camera.
 * A click flips one flag and then rebuilds the whole mesh, so the mesh holds nothing that the grid
 * does not. The stretching is a separate component and shares no state with the grid.
 */
#include "game/stage/terrain/Isometric3D.h"

#include "engine/render/MeshRenderer.h"
#include "game/stage/terrain/GTSetting.h"

namespace gearlock {

DESCRIBE(Isometric3D) {
  FIELDS(material, size);
  REQUIRES(MeshRenderer);
  OPERATIONS(GetClick, CreateGround);
}
DESCRIBE(IsoBillboardObjectHeight) {
  FIELDS(adjustHeightOnPlay);
  OPERATIONS(AdjustHeightToIsoMetric);
}

void Isometric3D::GetClick(Vector3 clickPos) {
  // Once the grid has cells, later changes of size no longer reach it.
  if (image.IsEmpty()) image = List<List<bool>>(RoundToInt(size.x), List<bool>(RoundToInt(size.z)));
  const int x = RoundToInt(clickPos.x), z = RoundToInt(clickPos.z);
  if (x >= 0 && x < image.Count() && z >= 0 && z < image[x].Count()) image[x][z] = !image[x][z];
  CreateGround();
}

void Isometric3D::CreateGround() {
  MeshData data;
  std::vector<int>& corners = data.parts.emplace_back();
  for (int x = 0; x < image.Count(); ++x)
    for (int z = 0; z < image[x].Count(); ++z) {
      if (!image[x][z]) continue;
      // Taken before the four corners are added: the second cell drawn starts at 4, and its
      // triangles are 4, 5, 6 and 6, 5, 7.
      const int first = static_cast<int>(data.vertices.size());
      for (const Vector2 corner : {Vector2(0, 1), Vector2(1, 1), Vector2(0, 0), Vector2(1, 0)}) {
        data.vertices.push_back({x + corner.x, 0, z + corner.y});
        data.coordinates.push_back(corner);
        data.normals.push_back(Vector3::Up());
      }
      corners.insert(corners.end(), {first, first + 1, first + 2, first + 2, first + 1, first + 3});
    }
  Find<MeshRenderer>()->SetMesh(mesh.Set(GetObject(), std::move(data)));
}

void IsoBillboardObjectHeight::OnStart() {
  if (adjustHeightOnPlay) AdjustHeightToIsoMetric();
}

void IsoBillboardObjectHeight::AdjustHeightToIsoMetric() {
  Vector3 scale = GetObject().LocalScale();
  // At 60 degrees the cosine is 0.5 and y becomes 2. The value is set and not multiplied, so
  // calling this again changes nothing.
  scale.y = 1 / std::cos(GridmoldSetting::isoAngle() * DegreesToRadians);
  GetObject().SetLocalScale(scale);
}

}  // namespace gearlock
