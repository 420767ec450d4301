/*
 * Moves a shot through its Rigidbody and, while it has a homing target, bends its course each
 * frame. Launch prepares the body and sphere, SetHomingTarget then fixes the distance that the
 * steering is measured against, and OnUpdate steers until the target is cleared or the shot
 * vanishes. Homing shots also stand in one shared list, through which StopHomingOn releases those
 * that follow a given object.
 */
#include "game/character/combat/BasicProjectile.h"

#include "engine/physics/Physics.h"
#include "engine/render/ParticleSystem.h"

namespace gearlock {

DESCRIBE(BasicProjectile) {
  REQUIRES(Rigidbody);
  FIELDS(projectileParticle, isRotateable, rotationOffset, trailParticleSystem);
}

namespace {
constexpr float kHomingHeightTolerance = 1.5f;
constexpr float kLongestFlight = 1000;
constexpr float kTrailLifetime = 2;  // seconds
}  // namespace

void BasicProjectile::Launch(float radius, const Vector3& velocity) {
  SetRadius(radius);
  SetSetTrigger(true);
  SetUseGravity(false);
  SetVelocity(velocity);
}

Vector3 BasicProjectile::GetVelocity() const { return Find<Rigidbody>()->Velocity(); }
void BasicProjectile::SetVelocity(const Vector3& velocity) { Find<Rigidbody>()->SetVelocity(velocity); }
void BasicProjectile::SetUseGravity(bool usesGravity) { Find<Rigidbody>()->SetUseGravity(usesGravity); }
void BasicProjectile::SetSetTrigger(bool isTrigger) { Find<Collider>()->SetIsTrigger(isTrigger); }
void BasicProjectile::SetRadius(float radius) { Find<SphereCollider>()->SetRadius(radius); }

void BasicProjectile::SetHomingTarget(Ref<SceneObject> target) {
  const bool isLevel = target && std::abs(target->Position().y - Position().y) <= kHomingHeightTolerance;
  homingTarget = isLevel ? target : nullptr;
  // Drops this shot's old entry and any empty ones first, so that setting a target again can't
  // list the shot twice.
  _homing->RemoveWhere([this](const Ref<BasicProjectile>& each) { return !each || each == this; });
  if (!homingTarget) return;
  // Measured along the floor and kept from here on; at zero, OnUpdate leaves the course alone.
  initialDistance = WayToTarget().Length();
  _homing->Add(this);
}

void BasicProjectile::StopHomingOn(const Ref<SceneObject>& target) {
  for (const Ref<BasicProjectile>& projectile : *_homing)
    if (projectile && projectile->homingTarget == target) projectile->homingTarget = {};
}

Vector3 BasicProjectile::WayToTarget() const {
  const Vector3 way = homingTarget->Position() - Position();
  return {way.x, 0, way.z};
}

void BasicProjectile::OnUpdate() {
  if (Distance(Position(), initialPosition) > kLongestFlight) return Vanish();
  if (!homingTarget || initialDistance <= 0) return;
  // Far from the target it keeps its course; close to it, it turns all the way.
  const Vector3 velocity = GetVelocity(), way = WayToTarget();
  // The remaining share of the way is the weight of the old course: set at 8 and now 2 away, it is
  // 0.25, so the target's direction counts for three quarters.
  SetVelocity(Lerp(way.Normalized(), velocity.Normalized(), way.Length() / initialDistance) * velocity.Length());
}

void BasicProjectile::Vanish() {
  if (trailParticleSystem) {
    // Moved out from under the shot, or it would be destroyed along with it.
    trailParticleSystem->SetParent(GetObject().Parent());
    Destroy(trailParticleSystem, kTrailLifetime);
  }
  Destroy(&GetObject());
}

}  // namespace gearlock
