#include "game/gameplay/grab/ItemGrabableStomper.h"

#include "engine/object/Describe.h"
#include "engine/physics/Physics.h"
#include "engine/physics/Rigidbody.h"
#include "engine/scene/Activity.h"
#include "game/battle/effects/SpecialEffects.h"
#include "game/character/CharacterParameterData.h"
#include "game/gameplay/damage/Hop.h"
#include "game/gameplay/damage/StompComponent.h"
#include "game/gameplay/grab/AirborneComponent.h"

namespace gearlock {

DESCRIBE(ItemGrabableStomper) { REQUIRES(Rigidbody); }

Routine ItemGrabableStomper::TossStomper(Vector2 direction) {
  Activity toss(*this);
  toss.Set(this, &Self::isCoroutineRunning, true);
  toss.AtEnd({rb.Get(), [body = rb] { body->SetUseGravity(true); }});
  (Find<AirborneComponent>() ? Find<AirborneComponent>() : GetObject().Add<AirborneComponent>())->SetEnabled(true);
  for (HopFlight flight(rb, direction); airborne() && !isInteracted;) {
    if (flight.Step() && !stomper) {
      stomper = StompComponent::AddStompTo(&GetObject());
      stomper->SetOnStompSuccess({this, &Self::Bounce});
    }
    co_await NextPhysicsStep();
  }
  if (!isInteracted) HitGround();
  for (const Ref<StompComponent>& stomp : GetObject().FindAllBelow<StompComponent>()) {
    if (!isInteracted) stomp->StompAOEHit(Position());
    Destroy(stomp);
  }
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
