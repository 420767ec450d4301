#include "engine/navigation/NavMeshAgent.h"

#include "engine/object/Describe.h"

namespace engine {

DESCRIBE(NavMeshAgent) {
  description.Field("speed", _speed);
  description.Field("acceleration", _acceleration);
  description.Field("angularSpeed", _angularSpeed);
  description.Field("stoppingDistance", _stoppingDistance);
  description.Field("radius", _radius);
  description.Field("height", _height);
  description.Field("baseOffset", _baseOffset);
  description.Field("updateRotation", _updateRotation);
  OPERATIONS(SetIsStopped, ResetPath, SetSpeed, SetUpdateRotation);
}

}  // namespace engine
