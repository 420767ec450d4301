/*
 * Builds a wall from copied pieces along a list of pivots. Each pair of neighbouring pivots gives
 * a corner, one stretched filling that carries the collider and the obstacle, and a visible piece
 * for each step; a last corner closes the path. All children are destroyed first, so nothing else
 * may be kept under this object.
 */
#include "game/stage/terrain/TankWallGenerator.h"

#include "engine/navigation/NavMeshObstacle.h"
#include "engine/physics/Collider.h"
#include "game/core/util/RandomItem.h"

namespace gearlock {

DESCRIBE(TankWallGeneratorData) {
  FIELDS(cornerPrefab, sidePrefab, wallFill, frontPrefabs);
  REQUIRED(cornerPrefab, sidePrefab, wallFill, frontPrefabs);
}
DESCRIBE(TankWallGenerator) {
  FIELDS(wallUnitLength, data, pivots, wallSize, wallFillSize);
  REQUIRED(data);
  OPERATIONS(Generate, ClearChild);
}

void TankWallGenerator::ClearChild() {
  while (GetObject().ChildCount() > 0) DestroyNow(GetObject().Child(GetObject().ChildCount() - 1));
}

void TankWallGenerator::Generate() {
  ClearChild();
  for (int i = 0; i + 1 < pivots.Count(); ++i) {
    // A repeated pivot would make a stretch of no steps, and LayStretch divides by the steps.
    if (pivots[i] == pivots[i + 1]) continue;
    Place(data->cornerPrefab, PlaceOf(pivots[i]));
    LayStretch(pivots[i], pivots[i + 1]);
  }
  if (pivots.Count() > 1) Place(data->cornerPrefab, PlaceOf(pivots.Last()));
}

Vector3 TankWallGenerator::PlaceOf(Vector2Int pivot) const {
  // Gives the middle of a cell. With the default sizes, pivot (2, 0) lies 1.5 + 6 = 7.5 along x
  // from this object.
  return Position() + Vector3(wallSize.x / 2 + wallUnitLength * pivot.x, 0, wallSize.z / 2 + wallUnitLength * pivot.y);
}

Ref<SceneObject> TankWallGenerator::Place(const Ref<SceneObject>& piece, const Vector3& position) {
  return Copy(piece, {.parent = &GetObject(), .position = position, .rotation = Quaternion()});
}

// The pivots have to share a row or a column, because the filling is stretched along one axis
// only.
void TankWallGenerator::LayStretch(Vector2Int from, Vector2Int to) {
  const Vector3 start = PlaceOf(from), end = PlaceOf(to);
  const int stepsX = std::abs(from.x - to.x), stepsZ = std::abs(from.y - to.y), steps = std::max(stepsX, stepsZ);
  const bool isAlongZ = stepsZ >= stepsX;

  const float length = wallUnitLength * steps, withCorners = (steps + 1.0f) / steps;
  const Ref<SceneObject> fill = Place(data->wallFill, (start + end) / 2 + Vector3::Up() * (wallFillSize.y / 2));
  fill->SetLocalScale(isAlongZ ? Vector3(wallFillSize.x, wallSize.y, length)
                               : Vector3(length, wallSize.y, wallFillSize.z));
  // These sizes are in the filling's own scaled space. With 4 steps of 3 units the filling is 12
  // long, and 5 / 4 of that is 15, which reaches half a unit length past each pivot. Across, 3 / 2
  // of the visible 2 gives 3.
  const Vector3 solid = isAlongZ ? Vector3(wallSize.x / wallFillSize.x, 1, withCorners)
                                 : Vector3(withCorners, 1, wallSize.z / wallFillSize.z);
  fill->Find<BoxCollider>()->SetSize(solid);
  fill->Find<NavMeshObstacle>()->SetSize(solid);

  for (int i = 0; i < steps; ++i)
    Place(isAlongZ ? data->sidePrefab : RandomItem(data->frontPrefabs), Lerp(start, end, (i + 0.5f) / steps));
}

}  // namespace gearlock
