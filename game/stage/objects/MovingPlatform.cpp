/*
 * Carries heroes by adding the platform's own displacement to them, late in the frame in which it
 * moved. A downward box cast first tells whether a hero is over the middle. Only then does an
 * overlap query collect the riders, who are moved through their nav agent or else by position.
 */
#include "game/stage/objects/MovingPlatform.h"

#include "engine/navigation/NavMeshAgent.h"
#include "engine/object/Describe.h"
#include "engine/physics/Physics.h"
#include "engine/physics/Rigidbody.h"

namespace gearlock {

DESCRIBE(MovingPlatform) { REQUIRES(BoxCollider); }

namespace {

constexpr float TRIGGER_AREA_MULTIPLIER = 0.7f;
// Heights count from the box centre. For a box 3 high the scaled half height is 1.05, so the cast
// sweeps down to 0.95, below the top at 1.5, while the overlap spans 2.95 to 5.05.
constexpr float BOX_CAST_YOFFSET = 7, BOX_CAST_DISTANCE = 5, BOX_OVERLAP_YOFFSET = 4;

/// Who is neither on the mesh nor on their own feet is flying, and stays behind.
void SyncPlatformMovement(SceneObject& rider, const Vector3& delta) {
  if (const auto agent = rider.Find<NavMeshAgent>(); agent && agent->IsEnabled())
    agent->Move(delta);
  else if (const auto body = rider.Find<Rigidbody>(); body && !body->IsKinematic())
    rider.SetPosition(rider.Position() + delta);
}

}  // namespace

bool IsHeroAbove(const Collider& platform) {
  const Bounds bounds = platform.GetBounds();
  return static_cast<bool>(Physics::BoxCast(bounds.center + Vector3::Up() * BOX_CAST_YOFFSET,
                                            bounds.extents * TRIGGER_AREA_MULTIPLIER, Vector3::Down(), {},
                                            BOX_CAST_DISTANCE, LayerMask::Of({"Player"})));
}

void MovingPlatform::OnLateUpdate() {
  // The exchange comes before the early return, so that movement made without riders isn't handed
  // to the next one in a single jump.
  const Vector3 delta = Position() - std::exchange(_lastPosition, Position());
  const Collider& deck = *Find<Collider>();
  if (delta == Vector3() || !IsHeroAbove(deck)) return;
  const Bounds bounds = deck.GetBounds();
  for (const Ref<Collider>& rider :
       Physics::OverlapBox(bounds.center + Vector3::Up() * BOX_OVERLAP_YOFFSET,
                           bounds.extents * TRIGGER_AREA_MULTIPLIER, {}, LayerMask::Of({"Player"})))
    SyncPlatformMovement(rider->GetObject(), delta);
}

}  // namespace gearlock
