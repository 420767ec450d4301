#include "game/gameplay/grab/ItemGrabableStomper.h"

#include "engine/object/Describe.h"
#include "engine/physics/Physics.h"
#include "engine/physics/Rigidbody.h"
#include "game/character/CharacterParameterData.h"
#include "game/gameplay/damage/StompComponent.h"
#include "game/gameplay/grab/AirborneComponent.h"
#include "game/presentation/effects/SpecialEffects.h"

namespace gearlock {

DESCRIBE(ItemGrabableStomper) { REQUIRES(Rigidbody); }

Routine ItemGrabableStomper::TossStomper(Vector2 direction) {
  const Ref<CharacterParameterData> tuning = CharacterParameterData::instance();
  isCoroutineRunning = true;
  (Find<AirborneComponent>() ? Find<AirborneComponent>() : GetObject().Add<AirborneComponent>())->SetEnabled(true);
  rb->SetIsKinematic(false);
  rb->SetUseGravity(true);
  rb->SetVelocity({direction.x * tuning->jumpHSpeed, tuning->jumpVSpeed, direction.y * tuning->jumpHSpeed});

  const float threshold = Position().y + tuning->maxGravitatedJumpHeight;
  while (airborne() && !isInteracted) {
    if (Position().y > threshold) co_await Hover(threshold);
    const Vector3 velocity = rb->Velocity();
    rb->SetVelocity({velocity.x, std::max(velocity.y, -tuning->jumpVSpeed), velocity.z});
    co_await NextPhysicsStep();
  }

  if (!isInteracted) HitGround();
  for (const Ref<StompComponent>& stomp : GetObject().FindAllBelow<StompComponent>()) {
    if (!isInteracted) stomp->StompAOEHit(Position());
    Destroy(stomp);
  }
  isCoroutineRunning = false;
}

/// Above the threshold it moves by a gravity of its own, and comes back down as fast as it went up.
Routine ItemGrabableStomper::Hover(float threshold) {
  const Ref<CharacterParameterData> tuning = CharacterParameterData::instance();
  const Vector3 entry = rb->Velocity();
  rb->SetUseGravity(false);
  for (float speed = tuning->jumpCustomGravity() * tuning->jumpSuspendedDuration / 2; Position().y > threshold;) {
    speed -= tuning->jumpCustomGravity() * Time::kPhysicsStep;
    rb->SetVelocity({entry.x, speed, entry.z});
    co_await NextPhysicsStep();
    if (!airborne() || isInteracted) co_return;
  }
  rb->SetUseGravity(true);
  rb->SetVelocity({entry.x, -std::abs(entry.y), entry.z});
  if (stomper) co_return;
  stomper = StompComponent::AddStompTo(&GetObject());
  stomper->SetOnStompSuccess({this, &Self::Bounce});
}

void ItemGrabableStomper::HitGround() {
  const Ref<CharacterParameterData> tuning = CharacterParameterData::instance();
  const float length = tuning->stompGroundCheckYAdd + tuning->stompGroundCheckYDown;
  const Vector3 above = Position() + Vector3::Up() * tuning->stompGroundCheckYAdd;
  const LayerMask ground = LayerMask::Of({"Ground"});
  const Ref<SphereCollider> ball = Find<SphereCollider>();
  const CastHit hit = ball ? Physics::SphereCast(above + Vector3::Up() * ball->Radius(), ball->Radius(),
                                                 Vector3::Down(), length, ground)
                           : Physics::RayCast(above, Vector3::Down(), length, ground);
  if (!hit) return;
  SetPosition(hit.point);
  if (!stomper) return;
  stomper->Hit(hit.collider);
  SpecialEffects::GroundCrack(Position(), 2);
}

void ItemGrabableStomper::Bounce() {
  const Ref<CharacterParameterData> tuning = CharacterParameterData::instance();
  if (!tuning->isStompBouncing) return;
  SpecialEffects::GroundCrack(Position(), 2);
  const Vector3 damped = rb->Velocity() * tuning->stompBounceHVelocityMultiplier;
  rb->SetVelocity({damped.x, tuning->stompBounceSpeed, damped.z});
}

}  // namespace gearlock
