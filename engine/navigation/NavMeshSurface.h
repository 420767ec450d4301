#pragma once
#include "engine/scene/Component.h"

namespace engine {

/// Says of the solid colliders on its object and below that agents can walk on them, or that they can't.
/// Without one, ground is what lies on the layer "Ground".
class NavMeshSurface : public Component {
  ENGINE_CLASS(NavMeshSurface, Component)

 public:
  bool IsWalkable() const { return _walkable; }
  void SetIsWalkable(bool walkable);
  /// Number of the area, 0 to 31; queries name areas by their bits.
  int Area() const { return _area; }

 private:
  friend class NavigationSystem;
  void OnEnabled() override;
  void OnDisabled() override;

  bool _walkable = true;
  int _area = 0;
};

}  // namespace engine
