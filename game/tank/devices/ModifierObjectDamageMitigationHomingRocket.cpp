/*
 * Flies a rocket through a timed routine and bursts it on contact. The host or an offline game
 * sends out the launch, and Flight then runs the stages in order: rise, roam, dive, wait, removal.
 * A trigger contact can cut this short at any stage, and it is the only way to a blast.
 */
#include "game/tank/devices/ModifierObjectDamageMitigationHomingRocket.h"

#include "engine/net/Describe.h"
#include "engine/physics/Physics.h"
#include "engine/physics/Rigidbody.h"
#include "game/core/events/GameEvent.h"
#include "game/gameplay/damage/Damage.h"
#include "game/session/Role.h"

namespace gearlock {

using Rocket = ModifierObjectDamageMitigationHomingRocket;

DESCRIBE(ModifierObjectDamageMitigationHomingRocket) {
  REQUIRES(SphereCollider);
  FIELDS(turningSpeed, takeOffDuration, wanderDuration, changeDirectionEvery, maximumLifetime, rocketVelocity,
         optimalHeight, visual, rb, explosion, rocketLaunched, rocketChaseCharacter, rocketExploded, _rocketHit);
  REQUIRED(visual, rb, explosion);
  REMOTE(Rpc_BroadcastShoot, Host, Everyone);
  REMOTE(Rpc_Explode, Host, Everyone);
}

void Rocket::ShootTo(Ref<SceneObject> target, int damage, Vector3 frompos) {
  if (Role::IsHostOrOffline()) Rpc_BroadcastShoot(target ? target->Position() : Vector3::Zero(), damage, frompos);
}

void Rocket::Rpc_BroadcastShoot(Vector3 pos, int damage, Vector3 frompos) {
  REMOTE_CALL(Rpc_BroadcastShoot, pos, damage, frompos);
  damageDealth = damage;
  StartRoutine(Flight(pos, frompos));
}

Routine Rocket::Flight(Vector3 point, Vector3 from) {
  SetPosition(from);
  RaiseIfSet(rocketLaunched);
  Head(Vector3::Up(), rocketVelocity);
  co_await Seconds(takeOffDuration);

  // Only a position goes out with the launch, so ShootTo sends zero when there is no target.
  const bool hasTarget = point != Vector3::Zero();
  if (hasTarget) {
    co_await Roam(point);
    RaiseIfSet(rocketChaseCharacter);
    Head(point - Position(), rocketVelocity * 3);
    co_await Seconds(wanderDuration);
  }
  // Without a target, or when heading level or down, the rocket gets maximumLifetime more to hit
  // something; one that still climbs after its dive time is removed at once.
  if (!hasTarget || rb->Velocity().y <= 0) co_await Seconds(maximumLifetime);
  Remove();
}

// Steers towards a new random heading on each leg. Time is checked only between legs: with
// wanderDuration 1 and changeDirectionEvery 0.4 it roams three legs, about 1.2 seconds.
Routine Rocket::Roam(Vector3 point) {
  for (float roamed = 0; roamed < wanderDuration;) {
    const float startZ = Position().z;
    const Vector3 wanted{RoamingDirection(Position().x), RoamingDirection(Position().y), 0};
    float t = 0;
    do {
      co_await NextFrame();
      t += Time::Delta();
      roamed += Time::Delta();
      Head(MoveTowards(rb->Velocity().Normalized(), wanted, turningSpeed * Time::Delta()), rocketVelocity);
      // The wanted headings are flat, so depth is set by hand, nearing the target's z as the
      // roaming time runs out.
      SetPosition({Position().x, Position().y, Lerp(startZ, point.z, roamed / wanderDuration)});
    } while (t < changeDirectionEvery);
  }
}

float Rocket::RoamingDirection(float coordinate) const {
  // With optimalHeight 10, a coordinate of 4 gives -6 to 6; from 9 upwards it stays at -1 to 1, so
  // the range never closes or turns round.
  const float reach = std::max(optimalHeight - coordinate, 1.0f);
  return Random::Current().Range(-reach, reach);
}

void Rocket::Head(const Vector3& direction, float speed) {
  rb->SetVelocity(direction.Normalized() * speed);
  // Straight up is 90 degrees for atan2, and the visual is drawn that way, so 90 comes off: up
  // gives 0, right gives -90.
  visual->SetLocalEulerAngles({0, 0, std::atan2(direction.y, direction.x) * RadiansToDegrees - 90});
}

void Rocket::OnTriggerEntered(Collider& other) {
  // The flag keeps a second contact from causing a second blast.
  if (Role::IsClient() || _hasExploded) return;
  if (!other.Find<IDamageable>() && LayerName(other.GetObject().Layer()) != "Ground") return;
  _hasExploded = true;

  const Vector3 position{Position().x, std::max(0.0f, Position().y), Position().z};
  List<Ref<IDamageable>> victims;
  // One victim may have several colliders in the sphere, so it is listed once and hurt once.
  for (const Ref<Collider>& collider : Physics::OverlapSphere(position, 2 * Find<SphereCollider>()->Radius()))
    if (const auto victim = collider->Find<IDamageable>(); victim && !victims.Contains(victim)) victims.Add(victim);
  // Harm to one victim may remove another from the scene, hence the check on each.
  for (const Ref<IDamageable>& victim : victims)
    if (victim) victim->TryGetDamaged(damageDealth);
  Rpc_Explode(position, !victims.IsEmpty());
  Remove();
}

void Rocket::Rpc_Explode(Vector3 position, bool hasHit) {
  REMOTE_CALL(Rpc_Explode, position, hasHit);
  RaiseIfSet(rocketExploded);
  if (hasHit) RaiseIfSet(_rocketHit);
  // Placed under the rocket's parent, so that the effect outlives the rocket.
  Copy(explosion, {.parent = GetObject().Parent(), .position = position, .rotation = Quaternion()});
}

}  // namespace gearlock
