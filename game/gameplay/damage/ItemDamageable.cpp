/*
 * Props lose health in Hurt, which blinks them or, once they are dead, calls the virtual Break.
 * The damageable kind passes its hits straight on, while the stompable kind first looks for a
 * StompComponent on the attacker. When an item breaks, hiding it, saving its state and onBroken
 * come before it is destroyed.
 */
#include "game/gameplay/damage/ItemDamageable.h"

#include "engine/navigation/NavMeshAgent.h"
#include "engine/net/NetworkObject.h"
#include "game/gameplay/damage/KnockbackComponent.h"
#include "game/gameplay/damage/StompComponent.h"
#include "game/presentation/effects/SpriteRecolor.h"
#include "game/session/Role.h"
#include "game/stage/objects/MultiStateObject.h"

namespace gearlock {

DESCRIBE(BreakableProp) { FIELDS(health, onDamage, onDestroyEffect); }

DamageHitInfo BreakableProp::Hurt(int damage) {
  if (!GetObject().IsActiveInHierarchy()) return DamageHitInfo::success;  // it breaks in the air, and lands as it goes
  onDamage();
  health -= damage;
  // On a client a networked prop is left standing, even with no health left, and blinks instead of
  // breaking itself.
  const bool goesWithTheHosts = Role::IsClient() && Find<NetworkObject>();
  if (IsDead() && !goesWithTheHosts) {
    if (onDestroyEffect) Copy(onDestroyEffect, {.position = Position()});
    Break();
  } else if (const Ref<SpriteRecolor> recolor = FindBelow<SpriteRecolor>()) {
    recolor->Blink({2, 2, 2, 1}, 0.4f);
  }
  return DamageHitInfo::success;
}

DESCRIBE(ItemDamageable) {
  FIELDS(isDisabledOnDestroy, onBroken);
  OPERATIONS(CallGetDamaged);
}

void ItemDamageable::OnStart() {
  if (const Ref<NavMeshAgent> agent = Find<NavMeshAgent>()) agent->SetUpdateRotation(false);
}

void ItemDamageable::Break() {
  // Hidden first, so a further hit made by a listener stops at the top of Hurt and cannot break it
  // twice.
  SetActive(false);
  if (const auto memory = Find<MultiStateObject>()) memory->SaveState();
  onBroken();
  if (!isDisabledOnDestroy) BreakableProp::Break();
}

void ItemDamageable::GetKnockbacked(Vector3 speed, Ref<IDamageSource>) {
  // The agent is on just for the push, which it then carries; without an agent nothing moves.
  if (const Ref<NavMeshAgent> agent = Find<NavMeshAgent>())
    KnockbackComponent::ApplyTo(&GetObject(), speed, {this, [agent] { agent->SetEnabled(true); }},
                                {this, [agent] { agent->SetEnabled(false); }});
}

DESCRIBE(ItemStompable) {}

DamageHitInfo ItemStompable::TryGetDamaged(int damage, Ref<IDamageSource> attacker) {
  return attacker && attacker->GetGameObject()->Find<StompComponent>() ? Hurt(damage) : DamageHitInfo::ignored;
}

// No stomper means ignored; otherwise 100 damage takes a prop with health 1 to -99.
DamageHitInfo ItemStompable::GetStomped(Ref<StompComponent> stomper) { return TryGetDamaged(100, stomper); }

}  // namespace gearlock
