/*
 * Tosses a rigid body and finds the ground beneath objects. Hop makes a HopFlight, whose
 * constructor launches the body, then calls Step before each physics step until the body lands or
 * rests, and makes it kinematic again. Step keeps the hover's state between calls, so each toss
 * needs a flight of its own.
 */
#include "game/gameplay/damage/Hop.h"

#include "engine/physics/Physics.h"
#include "game/character/CharacterParameterData.h"

namespace gearlock {

HopFlight::HopFlight(Ref<Rigidbody> body, Vector2 direction) : _body(body) {
  const CharacterParameterData& tuning = *CharacterParameterData::instance();
  _threshold = body->Position().y + tuning.maxGravitatedJumpHeight;
  // Half the duration's worth of gravity, so the hover ends at the height where it began: with
  // gravity 10 and 0.4 s, the speed runs from 2 through 0 to -2.
  _hoverSpeed = tuning.jumpCustomGravity() * tuning.jumpSuspendedDuration / 2;
  body->SetIsKinematic(false);
  body->SetUseGravity(true);
  body->SetVelocity({direction.x * tuning.jumpHSpeed, tuning.jumpVSpeed, direction.y * tuning.jumpHSpeed});
}

// Above the threshold it moves by a gravity of its own, and comes back down as fast as it went up.
bool HopFlight::Step() {
  const CharacterParameterData& tuning = *CharacterParameterData::instance();
  Vector3 velocity = _body->Velocity();
  // A stored entry speed marks a hover under way. Taking it out below makes hasHovered true for
  // one step only.
  const bool isHovering = _body->Position().y > _threshold, hasHovered = !isHovering && _entrySpeed;
  if (isHovering) {
    if (!_entrySpeed) _entrySpeed = velocity.y;
    velocity.y = _hoverSpeed -= tuning.jumpCustomGravity() * Time::kPhysicsStep;
  } else if (hasHovered) {
    velocity.y = -std::abs(*std::exchange(_entrySpeed, {}));
  }
  // Engine gravity would otherwise add to the hover's own.
  _body->SetUseGravity(!isHovering);
  // The fall is never set faster than the take-off speed.
  _body->SetVelocity({velocity.x, std::max(velocity.y, -tuning.jumpVSpeed), velocity.z});
  return hasHovered;
}

Routine Hop(Ref<Rigidbody> body, Vector2 direction) {
  constexpr float kLongestRest = 0.5f;  // seconds; what has come to lie on a machine meets no ground
  const float radius = BallRadiusOf(body->GetObject());
  HopFlight flight(body, direction);
  // Ground counts only once the body has stopped rising, or the flight would end at take-off.
  for (float rest = 0, height = body->Position().y;
       rest < kLongestRest && (body->Velocity().y > 0 || !IsOnGround(body->GetObject(), radius));) {
    flight.Step();
    co_await NextPhysicsStep();
    const float moved = std::abs(std::exchange(height, body->Position().y) - body->Position().y);
    // Only an unbroken run of nearly still steps adds up; one larger move starts the count again.
    rest = moved < 0.001f ? rest + Time::kPhysicsStep : 0;
  }
  body->SetUseGravity(true);
  body->SetIsKinematic(true);
}

bool IsOnGround(const SceneObject& object, float radius) {
  constexpr float kReach = 0.28f;
  // The ball's bottom starts 0.01 above the object's position, so the sweep ends 0.27 below it,
  // whatever the radius.
  const Vector3 center = object.Position() + Vector3::Up() * (radius + 0.01f);
  // An overlap and not a cast, which would miss the ground once the body has sunk into it.
  return Physics::OverlapCapsule(center, center + Vector3::Down() * kReach, radius, LayerMask::Of({"Ground"}))
      .Any([&](const Ref<Collider>& ground) { return &ground->GetObject() != &object; });
}

float BallRadiusOf(const SceneObject& object) {
  const Ref<Collider> collider = object.Find<Collider>();
  return collider ? collider->GetBounds().extents.y : 0.5f;
}

void SettleOnGround(SceneObject& object) {
  const CharacterParameterData& tuning = *CharacterParameterData::instance();
  // The ray starts above the object to find ground that it has sunk into. Without a hit the
  // position stays.
  if (const CastHit ground =
          Physics::RayCast(object.Position() + Vector3::Up() * tuning.stompGroundCheckYAdd, Vector3::Down(),
                           tuning.stompGroundCheckYAdd + tuning.stompGroundCheckYDown, LayerMask::Of({"Ground"})))
    object.SetPosition(ground.point);
}

}  // namespace gearlock
