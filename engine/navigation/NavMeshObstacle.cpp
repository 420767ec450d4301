/*
 * Reports obstacles and surfaces to the navigation system. An obstacle signs in and out and its
 * setters report nothing, since the system compares its corners with those last carved. A surface
 * reports its object, so that the tiles round the colliders there are built anew.
 */
#include "engine/navigation/NavMeshObstacle.h"

#include "engine/navigation/NavMeshSurface.h"
#include "engine/navigation/NavigationSystem.h"
#include "engine/object/Describe.h"

namespace engine {

DESCRIBE(NavMeshObstacle) {
  description.Field("center", _center);
  description.Field("size", _size);
  description.Field("carving", _carving);
  OPERATIONS(SetCenter, SetSize, SetIsCarving);
}
DESCRIBE(NavMeshSurface) {
  description.Field("walkable", _walkable);
  description.Field("area", _area);
  OPERATIONS(SetIsWalkable);
}

void NavMeshObstacle::OnEnabled() { NavigationSystem::Current().Add(*this); }
void NavMeshObstacle::OnDisabled() { NavigationSystem::Current().Remove(*this); }

void NavMeshSurface::OnEnabled() { NavigationSystem::Current().SurfaceChanged(GetObject()); }
void NavMeshSurface::OnDisabled() { NavigationSystem::Current().SurfaceChanged(GetObject()); }

void NavMeshSurface::SetIsWalkable(bool walkable) {
  _walkable = walkable;
  // One that is off has no say about the ground; OnEnabled reports it later.
  if (IsActiveAndEnabled()) NavigationSystem::Current().SurfaceChanged(GetObject());
}

}  // namespace engine
