#include "engine/physics/Physics2D.h"

#include "engine/object/Describe.h"

namespace engine {

DESCRIBE(Collider2D) {
  description.Field("isTrigger", _isTrigger);
  description.Field("offset", _offset);
  OPERATIONS(SetIsTrigger);
}
DESCRIBE(BoxCollider2D) {
  description.Field("size", _size);
  OPERATIONS(SetSize);
}
DESCRIBE(CircleCollider2D) {
  description.Field("radius", _radius);
  OPERATIONS(SetRadius);
}
DESCRIBE(Rigidbody2D) {
  description.Field("isKinematic", _isKinematic);
  description.Field("gravityScale", _gravityScale);
  OPERATIONS(SetVelocity, SetIsKinematic, SetGravityScale);
}

}  // namespace engine
