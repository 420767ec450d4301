#pragma once
#include "engine/scene/Component.h"

namespace engine {

/// A box that may move, appear and vanish. A carving one cuts its place out of the mesh, which follows by the next
/// frame; agents walk into, not through, one that doesn't carve.
class NavMeshObstacle : public Component {
  ENGINE_CLASS(NavMeshObstacle, Component)

 public:
  Vector3 Center() const { return _center; }
  void SetCenter(const Vector3& center) { _center = center; }
  Vector3 Size() const { return _size; }
  void SetSize(const Vector3& size) { _size = size; }
  bool IsCarving() const { return _carving; }
  void SetIsCarving(bool carving) { _carving = carving; }

 private:
  friend class NavigationSystem;
  void OnEnabled() override;
  void OnDisabled() override;

  Vector3 _center, _size{1, 1, 1};
  bool _carving = false;
};

}  // namespace engine
