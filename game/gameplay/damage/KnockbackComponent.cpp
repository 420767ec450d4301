/*
 * Drives a push frame by frame through the agent if it is enabled, else through the body. ApplyTo
 * ends older pushes, calls onStart and adds a component whose Slide routine sets a speed, waits a
 * frame and fades what is left. Finish is the common end, whether the speed ran out, the component
 * was disabled or a new push came.
 */
#include "game/gameplay/damage/KnockbackComponent.h"

#include "engine/navigation/NavMeshAgent.h"
#include "engine/physics/Rigidbody.h"
#include "game/data/registry/GlobalConstant.h"

namespace gearlock {

DESCRIBE(KnockbackComponent) {}

void KnockbackComponent::ApplyTo(Ref<SceneObject> targetObject, Vector3 knockbackSpeed, Callback<void()> onStart,
                                 Callback<void()> onComplete) {
  // The old push ends first, or its end would undo what the start of this one sets up.
  ClearKnockbackOn(targetObject);
  const Ref<Rigidbody> body = targetObject->Find<Rigidbody>();
  const Ref<NavMeshAgent> agent = targetObject->Find<NavMeshAgent>();
  onStart();
  if (!body && !agent) Logger::Log("warning : applying knockback to invalid object");
  // Tested after onStart, which may change the object; onComplete still runs, so the two calls
  // stay paired.
  if ((!body && !agent) || !targetObject || !targetObject->IsActiveInHierarchy()) return onComplete();

  const Ref<KnockbackComponent> push = targetObject->Add<KnockbackComponent>();
  push->targetAgent = agent;
  push->targetRigidbody = body;
  push->_onComplete = std::move(onComplete);
  push->StartRoutine(push->Slide({knockbackSpeed.x, knockbackSpeed.z}));
}

void KnockbackComponent::ClearKnockbackOn(Ref<SceneObject> target) {
  for (const Ref<KnockbackComponent>& push : target->FindAll<KnockbackComponent>())
    if (push) push->Finish();
}

Vector2 KnockbackComponent::Fade(Vector2 speed, float leastLoss) {
  const float sixtieths = Time::Delta() * 60;
  const float kept = std::pow(1 - GlobalConstant::instance()->defaultKnockbackDamping, sixtieths);
  // With a damping of 0.1 and a frame of 1/30 s, kept is 0.9 squared, 0.81, and a speed of 10
  // drops to 8.1. With a leastLoss of 0.2, a speed of 1 loses 0.4 instead of 0.19, so slow pushes
  // do end.
  return MoveTowards(speed, Vector2(), std::max(speed.Length() * (1 - kept), leastLoss * sixtieths));
}

Routine KnockbackComponent::Slide(Vector2 speed) {
  const float leastLoss = GlobalConstant::instance()->defaultKnockbackMinVelocityReduction;
  while (true) {
    // The flat speed's y is the world's z; the vertical speed is kept as it is.
    SetVelocity({speed.x, Velocity().y, speed.y});
    co_await NextFrame();
    if (speed.Length() <= leastLoss) break;
    // Faded from the speed really reached, so a wall that stops the object ends the push too.
    speed = Fade(Velocity().XZ(), leastLoss);
  }
  Finish();
}

void KnockbackComponent::Finish() {
  // Emptied first, since destroying the component leads to OnDisabled and back here; the second
  // pass then has nothing to call.
  const Callback<void()> onComplete = std::exchange(_onComplete, {});
  if (!IsBeingDestroyed()) Destroy(this);
  onComplete();
}

Vector3 KnockbackComponent::Velocity() const {
  if (targetAgent && targetAgent->IsEnabled()) return targetAgent->Velocity();
  return targetRigidbody ? targetRigidbody->Velocity() : Vector3();
}

void KnockbackComponent::SetVelocity(const Vector3& velocity) {
  if (targetAgent && targetAgent->IsEnabled())
    targetAgent->SetVelocity(velocity);
  else if (targetRigidbody)
    targetRigidbody->SetVelocity(velocity);
}

}  // namespace gearlock
