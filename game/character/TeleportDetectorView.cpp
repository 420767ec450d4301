/*
 * Sweeps a slightly slimmer copy of the collider's capsule from the far end of a dodge back to the
 * object, and keeps the colliders it meets until the next sweep.
 */
#include "game/character/TeleportDetectorView.h"

#include "engine/physics/Physics.h"

namespace gearlock {

DESCRIBE(TeleportDetectorView) {
  FIELDS(Collider);
  REQUIRED(Collider);
  OPERATIONS(Teleport);
}

void TeleportDetectorView::Teleport(Vector2 direction, float dodgeVelocity) {
  const Vector3 way(direction.x, 0, direction.y);
  const Vector3 center = Position() + way * dodgeVelocity + Collider->Center();
  // From the middle to the centre of either cap: height 2 and radius 0.5 give 0.5.
  const Vector3 half = Vector3::Up() * (Collider->Height() / 2 - Collider->Radius());
  HittedObject.Clear();
  for (const CastHit& hit : Physics::CapsuleCastAll(center + half, center - half, 0.95f * Collider->Radius(), -way,
                                                    Distance(Position(), center - half)))
    HittedObject.Add(hit.collider);
}

}  // namespace gearlock
