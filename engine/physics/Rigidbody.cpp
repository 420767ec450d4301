#include "engine/physics/Rigidbody.h"

#include "engine/object/Describe.h"

namespace engine {

DESCRIBE(Rigidbody) {
  description.Field("mass", _mass);
  description.Field("drag", _drag);
  description.Field("angularDrag", _angularDrag);
  description.Field("isKinematic", _isKinematic);
  description.Field("useGravity", _useGravity);
  description.Field("freezePosition", _freezePosition);
  description.Field("freezeRotation", _freezeRotation);
  OPERATIONS(SetVelocity, SetIsKinematic, SetUseGravity, SetMass, SetDrag, AddForce, AddImpulse);
}

}  // namespace engine
