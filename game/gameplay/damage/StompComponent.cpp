/*
 * Strikes colliders by contact or in a sphere, with hitColliders as the shared memory of those
 * already struck. Hit queues a contact for later, StompAOEHit strikes at once, and both end in
 * Strike. The target's answer then picks the push, the effects and the listener to call.
 */
#include "game/gameplay/damage/StompComponent.h"

#include "engine/object/Describe.h"
#include "engine/physics/Physics.h"
#include "game/battle/effects/SpecialEffects.h"
#include "game/character/CharacterParameterData.h"
#include "game/character/combat/SuperArmor.h"
#include "game/core/util/GameTickManager.h"
#include "game/core/util/GlobalFunction.h"

namespace gearlock {

DESCRIBE(StompComponent) {
  FIELDS(damage, knockback, layerMasks);
  OPERATIONS(ResetHitColliders);
}

Ref<StompComponent> StompComponent::AddStompTo(const Ref<SceneObject>& target) {
  const Ref<StompComponent> stomp = target->Add<StompComponent>();
  stomp->InitializeValues(CharacterParameterData::instance()->stompDamage,
                          CharacterParameterData::instance()->stompKnockback);
  return stomp;
}

void StompComponent::InitializeValues(int newDamage, float newKnockback) {
  damage = newDamage;
  knockback = newKnockback;
}

void StompComponent::OnTriggerEntered(Collider& other) { Hit(&other); }

void StompComponent::OnCollisionBegan(const Collision& collision) { Hit(collision.other); }

bool StompComponent::CanHit(const Ref<Collider>& collider) const {
  // A destroyed collider fails the first test, which matters for queued hits and for a sphere
  // whose earlier strikes destroy later entries.
  return collider && layerMasks.Contains(collider->GetObject().Layer()) && collider->Find<IDamageable>() &&
         !hitColliders.Contains(collider);
}

void StompComponent::Hit(Ref<Collider> collider) {
  if (CanHit(collider))
    GameTickManager::instance->AddAction(&GetObject(), {1, {this, [this, collider] { Strike(collider); }}});
}

void StompComponent::StompAOEHit(const Vector3& position) {
  for (const Ref<Collider>& collider :
       Physics::OverlapSphere(position, CharacterParameterData::instance()->stompRadius))
    Strike(collider);
}

void StompComponent::Strike(Ref<Collider> collider) {
  // Asked again, because two contacts with one collider may have been queued in the same frame.
  if (!CanHit(collider)) return;
  // Noted before the damage and whatever the answer, so an ignored collider is not tried again
  // until ResetHitColliders.
  hitColliders.Add(collider);
  const Ref<IDamageable> target = collider->Find<IDamageable>();
  const Vector3 center = collider->GetBounds().center;
  const DamageHitInfo answer = target->TryGetDamaged(damage, this);
  // A grounded ItemKnockbackable answers this: it loses no health but is pushed all the same.
  if (answer == DamageHitInfo::reflected) {
    if (target)
      GlobalFunction::ApplyKnockback(target, &GetObject(), knockback,
                                     SuperArmor::GetReflectedKnockbackValue(target->GetTransform()));
    SpecialEffects::Reflected(center, 1);
    _onStompReflected();
  } else if (answer == DamageHitInfo::success) {
    // With the default damage of 3, an ItemStompable with health 5 is left with 2 and still
    // answers success.
    SpecialEffects::ScreenShake(1);
    if (target) GlobalFunction::ApplyKnockback(target, &GetObject(), knockback);
    _onStompSuccess();
  }
}

}  // namespace gearlock
