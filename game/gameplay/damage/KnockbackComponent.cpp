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

Routine KnockbackComponent::Slide(Vector2 speed) {
  const float damping = GlobalConstant::instance()->defaultKnockbackDamping;
  const float leastLoss = GlobalConstant::instance()->defaultKnockbackMinVelocityReduction;
  if (damping < 1) speed = speed / (1 - damping);  // so that the first step leaves the speed that was asked for

  while (true) {
    speed = MoveTowards(speed, Vector2(), std::max(speed.Length() * damping, leastLoss));
    SetVelocity({speed.x, Velocity().y, speed.y});
    // The speed fades by the frame: a hit that holds time still must not use the push up.
    do co_await NextFrame();
    while (Time::Scale() == 0);
    if (speed.Length() <= leastLoss) break;
    speed = {Velocity().x, Velocity().z};
  }
  Finish();
}

void KnockbackComponent::Finish() {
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
