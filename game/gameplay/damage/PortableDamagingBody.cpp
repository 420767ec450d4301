/*
 * Turns contacts into damage in two steps. A trigger or collision event, whichever isForCollisions
 * selects, must pass its custom condition and the layer test in Queue, then waits as an action in
 * GameTickManager. Strike later damages the target, pushes it and makes the attacking side pay
 * selfDamage for the hit.
 */
#include "game/gameplay/damage/PortableDamagingBody.h"

#include "engine/navigation/NavMeshAgent.h"
#include "engine/physics/Physics.h"
#include "game/battle/effects/SpecialEffects.h"
#include "game/core/util/GameTickManager.h"
#include "game/core/util/GlobalFunction.h"

namespace gearlock {

DESCRIBE(PortableDamagingBody) { FIELDS(selfDamage, damage, knockback, layerMasks, isForCollisions, dmgSourceType); }

void PortableDamagingBody::InitializeValues(int _selfDamage, int _damage, float _knockback, LayerMask _layer,
                                            bool _isCollision) {
  selfDamage = _selfDamage;
  damage = _damage;
  knockback = _knockback;
  layerMasks = _layer;
  isForCollisions = _isCollision;
}

// A preset wins, then an enabled agent, then the body; zero means no direction and makes Strike
// push outwards.
Vector2 PortableDamagingBody::GetDirection() {
  if (presetDirection) return *presetDirection;
  if (const Ref<NavMeshAgent> agent = Find<NavMeshAgent>(); agent && agent->IsEnabled())
    return agent->Velocity().XZ().Normalized();
  const Ref<Rigidbody> body = Find<Rigidbody>();
  return body ? body->Velocity().XZ().Normalized() : Vector2();
}

void PortableDamagingBody::OnTriggerEntered(Collider& other) {
  if (!isForCollisions && (!customTriggerCondition || customTriggerCondition(other))) Queue(&other);
}

void PortableDamagingBody::OnCollisionBegan(const Collision& collision) {
  if (isForCollisions && (!customCollisionCondition || customCollisionCondition(collision))) Queue(collision.other);
}

void PortableDamagingBody::Queue(Ref<Collider> other) {
  if (other && layerMasks.Contains(other->GetObject().Layer()) && other->Find<IDamageable>())
    GameTickManager::instance->AddAction(&GetObject(), {2, {this, [this, other] { Strike(other); }}});
}

void PortableDamagingBody::Strike(const Ref<Collider>& other) {
  // The collider may have gone since it was queued.
  const Ref<IDamageable> target = other ? other->Find<IDamageable>() : nullptr;
  if (!target) return;
  // Read before the damage, which may destroy the collider.
  const Vector3 center = other->GetBounds().center;
  // An ignored hit costs nothing: no effects, no push and no selfDamage. A reflected one goes on
  // like a success.
  if (target->TryGetDamaged(damage, this) == DamageHitInfo::ignored) return;
  SpecialEffects::ShowAll(&SpecialEffects::Impact, center, 1);
  SpecialEffects::ScreenShake(1);
  if (!IsAlive()) return;  // what it has hit has been its end
  // A trigger pushes the way it moves; one that stands still, like a widening ring, pushes outwards.
  const Vector2 way = isForCollisions ? Vector2() : GetDirection();
  if (target && way == Vector2()) GlobalFunction::ApplyKnockback(target, &GetObject(), knockback);
  if (target && way != Vector2())
    GlobalFunction::ApplyKnockback(target, &GetObject(), Vector3(way.x, 0, way.y), knockback);
  // Comes last, as it may destroy this object: a selfDamage of 1 takes an ItemDamageable with
  // health 1 to 0, which is dead.
  if (const Ref<IDamageable> own = selfDamageable ? selfDamageable : Find<IDamageable>())
    own->TryGetDamaged(selfDamage, this);
}

}  // namespace gearlock
