/*
 * Switches a ball between two drivers: the agent on the ground and the physics body in the air.
 * OnUpdate watches for the change and SetAirborne makes it. A hit on the ground is answered with
 * reflected, and a push starts a routine that harms what the ball slides into until it is slow.
 */
#include "game/gameplay/damage/ItemKnockbackable.h"

#include "engine/navigation/NavMeshAgent.h"
#include "engine/physics/Physics.h"
#include "game/character/CharacterParameterData.h"
#include "game/core/util/GlobalFunction.h"
#include "game/gameplay/damage/Hop.h"
#include "game/gameplay/damage/KnockbackComponent.h"

namespace gearlock {

DESCRIBE(KnockbackReceiver) {}
DESCRIBE(ItemKnockbackable) { REQUIRES(Rigidbody, NavMeshAgent, SphereCollider); }

DamageHitInfo ItemKnockbackable::TryGetDamaged(int, Ref<IDamageSource>) {
  return airborne ? DamageHitInfo::ignored : DamageHitInfo::reflected;
}

Vector3 ItemKnockbackable::GetVelocity() const {
  return airborne ? Find<Rigidbody>()->Velocity() : Find<NavMeshAgent>()->Velocity();
}

void ItemKnockbackable::GetKnockbacked(Vector3 speed, Ref<IDamageSource>) {
  // Ends a running hop and the earlier damage routine; ApplyTo then finishes an older push before
  // it starts the new one.
  StopAllRoutines();
  Find<Rigidbody>()->SetUseGravity(true);
  KnockbackComponent::ApplyTo(&GetObject(), speed,
                              {this, [this] { knockbackDamageCorout = StartRoutine(KnockbackDamageCorout()); }},
                              {this, [this] { knockbackDamageCorout.Stop(); }});
}

Routine ItemKnockbackable::KnockbackDamageCorout() {
  const Ref<CharacterParameterData> tuning = CharacterParameterData::instance();
  co_await Seconds(tuning->knockbackDamageCheckDelay);
  while (GetVelocity().XZ().Length() > tuning->knockbackDamagingMinSpeed) {
    // Looked up anew each frame, so a victim that stays in reach is hit again.
    for (const Ref<Collider>& collider : Physics::OverlapSphere(Position(), Find<SphereCollider>()->Radius(),
                                                                LayerMask::Of({"Enemy", "Pickupables"}))) {
      const Ref<IDamageable> victim = collider ? collider->Find<IDamageable>() : nullptr;
      if (!victim || &collider->GetObject() == &GetObject()) continue;
      victim->TryGetDamaged(tuning->thrownItemDamage);
      if (victim) GlobalFunction::ApplyKnockback(victim, &GetObject(), tuning->thrownItemKnockback);
    }
    co_await NextFrame();
  }
}

bool ItemKnockbackable::TossedUpward() {
  const Vector2 direction = Find<Rigidbody>()->Velocity().XZ().Normalized();
  SetAirborne(true);
  _hop.Stop();
  _hop = StartRoutine(Hop(Find<Rigidbody>(), direction));
  return true;
}

void ItemKnockbackable::OnUpdate() {
  // A rising ball may still touch the floor it leaves, so it is not judged until it stops
  // climbing.
  if (_hop.IsRunning() || (airborne && Find<Rigidbody>()->Velocity().y >= 0.01f)) return;
  // Equal means the state is out of date: on the ground while airborne is a landing, off the
  // ground while not airborne is a fall.
  if (IsOnGround(GetObject(), BallRadiusOf(GetObject())) == airborne) SetAirborne(!airborne);
}

void ItemKnockbackable::SetAirborne(bool isAirborne) {
  airborne = isAirborne;
  Find<Rigidbody>()->SetIsKinematic(!airborne);
  Find<NavMeshAgent>()->SetEnabled(!airborne);
  if (airborne) return;
  // The agent moves to the nearest walkable point within 10 units; with none found it is not
  // warped.
  if (const NavMeshHit nearest = NavMesh::SamplePosition(Position(), 10)) Find<NavMeshAgent>()->Warp(nearest.position);
}

}  // namespace gearlock
