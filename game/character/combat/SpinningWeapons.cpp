/*
 * Two weapons that hurt what they touch or surround. Morningstar turns without end and strikes
 * whatever enters its trigger; RotateWeapon strikes once around itself each time RotateAttack is
 * called, sparing itself and whoever holds it.
 */
#include "game/character/combat/SpinningWeapons.h"

#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/tween/Tween.h"
#include "game/battle/effects/SpecialEffects.h"
#include "game/core/util/GlobalFunction.h"
#include "game/gameplay/grab/GrabableComponent.h"
#include "game/gameplay/grab/ItemGrabber.h"

namespace gearlock {

DESCRIBE(Morningstar) { FIELDS(_damage, _knockback, _damageSource); }

void Morningstar::OnStart() { Tween::Rotation(this, {0, 90, 0}, 0.2f).SetEase(Ease::Linear).SetLoops(Tween::Endless); }

void Morningstar::OnTriggerEntered(Collider& other) {
  const Ref<IDamageable> target = other.Find<IDamageable>();
  if (!target) return;
  // Read before the damage, which may destroy the target.
  const Vector3 place = target->GetTransform()->Position();
  if (target->TryGetDamaged(_damage, _damageSource) != DamageHitInfo::success) return;
  SpecialEffects::ShowAll(&SpecialEffects::Impact, place, 1);
  // The blow is attributed to the damage source's object, or to the weapon itself when there is
  // none.
  if (target)
    GlobalFunction::ApplyKnockback(target, _damageSource ? _damageSource->GetGameObject() : &GetObject(), _knockback);
}

DESCRIBE(RotateWeapon) {
  FIELDS(radius, damage, ps);
  OPERATIONS(RotateAttack);
}

void RotateWeapon::RotateAttack() {
  if (ps) ps->Emit(4);
  const Ref<SceneObject> holder = Holder();
  for (const Ref<Collider>& collider : Physics::OverlapSphere(Position(), radius)) {
    const Ref<IDamageable> target = collider ? collider->Find<IDamageable>() : Ref<IDamageable>();
    // Without a holder the last comparison is with an empty reference, so only the weapon itself
    // is left out.
    if (target && target->GetTransform() != &GetObject() && target->GetTransform() != holder)
      target->TryGetDamaged(damage, this);
  }
}

Ref<SceneObject> RotateWeapon::Holder() const {
  const Ref<GrabableComponent> item = Find<GrabableComponent>();
  const Ref<ItemGrabber> hands = item ? item->GetCurrentGrabber() : Ref<ItemGrabber>();
  // Empty as well when the item lies free or its grabber has no owner.
  return hands && hands->owner ? hands->owner->GetTransform() : Ref<SceneObject>();
}

}  // namespace gearlock
