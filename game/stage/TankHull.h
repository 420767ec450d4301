#pragma once
#include "game/core/Core.h"

namespace engine {
class BoxCollider;
class Sprite;
class SpriteRenderer;
}  // namespace engine

namespace gearlock {

/// The tank around a floor of any size, whose south-west corner is the origin. It faces east.
///
/// The floor and the walls are bodies. The rest is a picture that faces the camera, behind everything on the floor.
class TankHull : public Component {
  ENGINE_CLASS(TankHull, Component)

 public:
  /// None on a stage that is no tank.
  static inline GameLocal<Ref<TankHull>> Current;

  /// Width and depth of the floor in world units.
  Vector2 FloorSize() const;

 private:
  void OnWake() override;
  void OnEnabled() override;
  void OnDisabled() override;
  void FitBodies(const Vector2& floor);
  void FitPicture(const Vector2& floor);
  void Paint();

  Vector2Int cells{12, 7};
  Ref<SceneObject> _plates, _picture;
  Ref<BoxCollider> _floor;
  Ref<SceneObject> _walls;                // with four boxes, and an obstacle for the far edge
  List<Ref<SpriteRenderer>> _widened;     // authored for a floor of no width
  List<Ref<SpriteRenderer>> _heightened;  // and of no depth
  List<Ref<SpriteRenderer>> _painted;     // in the tank's colour: masks for the plain, the darker and the lighter shade
  Ref<SceneObject> _nose;
  Ref<SceneObject> _column;       // copied for each column of cells; its child "Panel" is a piece of the back wall
  List<Ref<Sprite>> _wallPanels;  // used in turn
  float _farEdge = 1;             // depth before the back wall where nobody walks: the dashboard would hide their head
};

}  // namespace gearlock
