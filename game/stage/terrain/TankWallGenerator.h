#pragma once
#include "game/core/Core.h"

namespace gearlock {

class TankWallGeneratorData : public DataAsset {
  ENGINE_CLASS(TankWallGeneratorData, DataAsset)

 public:
  Ref<SceneObject> cornerPrefab, sidePrefab;
  Ref<SceneObject> wallFill;            // a unit cube with a box collider and an obstacle
  List<Ref<SceneObject>> frontPrefabs;  // chosen by chance
};

/// Lays a wall of pieces along a path of cells when its object wakes. They are its only children.
class TankWallGenerator : public Component {
  ENGINE_CLASS(TankWallGenerator, Component)

 public:
  void Generate();
  void ClearChild();

 private:
  void OnWake() override { Generate(); }
  Vector3 PlaceOf(Vector2Int pivot) const;
  Ref<SceneObject> Place(const Ref<SceneObject>& piece, const Vector3& position);
  void LayStretch(Vector2Int from, Vector2Int to);

  float wallUnitLength = 3;
  Ref<TankWallGeneratorData> data;
  List<Vector2Int> pivots;
  Vector3 wallSize{3, 8, 3};      // what collides
  Vector3 wallFillSize{2, 8, 2};  // what is seen of the filling
};

}  // namespace gearlock
