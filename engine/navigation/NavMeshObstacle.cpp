#include "engine/navigation/NavMeshObstacle.h"

#include "engine/navigation/NavMeshSurface.h"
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

}  // namespace engine
