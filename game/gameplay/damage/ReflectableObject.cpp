/*
 * Sorts what a thrown object's trigger touches by layer, then by component: a weapon or hand can
 * turn it round, ground can end it, and a damageable thing is struck through a queued action.
 * _isReflectable is the shared flag that Reflect takes before it reverses the flight, changes the
 * layer and renews the contacts. Callbacks can replace these steps.
 */
#include "game/gameplay/damage/ReflectableObject.h"

#include "engine/physics/Physics.h"
#include "engine/scene/Activity.h"
#include "game/battle/effects/SpecialEffects.h"
#include "game/character/combat/Weapon.h"
#include "game/core/util/GameTickManager.h"

namespace gearlock {

DESCRIBE(ReflectableObject) { FIELDS(damage, knockback, _isDamaging, _isDestroyedOnLand); }

ReflectableObject& ReflectableObject::SetVelocity(const Vector3& velocity) {
  Find<Rigidbody>()->SetVelocity(velocity);
  return *this;
}

void ReflectableObject::OnTriggerEntered(Collider& other) {
  const std::string_view layer = LayerName(other.GetObject().Layer());
  // A PlayerWeapon without a WeaponHitBox stops here, even if it is damageable; a reflected object
  // is on that layer as well.
  if (layer == "PlayerWeapon") {
    if (other.Find<WeaponHitBox>()) AtkReflect();
  } else if (layer == "Ground") {
    if (_isDestroyedOnLand) Destroy(&GetObject());
  } else if (const Ref<HelpingHandComponent> hand = other.Find<HelpingHandComponent>()) {
    HelpingHandReflect();
    hand->ForceTossExternally(this);
  } else if (other.Find<IDamageable>()) {
    GameTickManager::instance->AddAction(&GetObject(), {1, {this, [this, victim = Ref(&other)] { Strike(victim); }}});
  }
}

/// A wall ends it, but not one that it only brushes: its thrower or its target may stand beside that.
void ReflectableObject::OnPhysicsStep() {
  constexpr float kNear = 0.4f;  // from its middle
  const Ref<Rigidbody> body = Find<Rigidbody>();
  if (!body || !Physics::RayCast(Position(), body->Velocity(), kNear, LayerMask::Of({"EnvObject"}), false)) return;
  SpecialEffects::ShowAll(&SpecialEffects::Poof, Position(), 1);
  Destroy(&GetObject());
}

void ReflectableObject::Strike(const Ref<Collider>& other) {
  const Ref<IDamageable> victim = other ? other->Find<IDamageable>() : nullptr;
  if (!victim || !_isDamaging) return;
  // Worked out while both still exist; the hit may destroy the victim.
  const Vector2 away = (other->Position() - Position()).XZ().Normalized();
  if (victim->TryGetDamaged(damage, source) != DamageHitInfo::success) return;
  SpecialEffects::ScreenShake(1);
  if (victim) victim->GetKnockbacked(Vector3(away.x, 0, away.y) * knockback);
  Destroy(&GetObject());
}

void ReflectableObject::AtkReflect() {
  // The callback does not use up _isReflectable, so it runs at each weapon hit.
  if (_onAtkReflect)
    _onAtkReflect();
  else
    Reflect();
}

void ReflectableObject::HelpingHandReflect() {
  GameTickManager::instance->AddAction(&GetObject(), {3, {this, [this] {
                                                            if (!_onHelpingHandReflectEnter) return Reflect();
                                                            if (std::exchange(_isReflectable, false))
                                                              _onHelpingHandReflectEnter();
                                                          }}});
}

void ReflectableObject::Reflect() {
  if (!std::exchange(_isReflectable, false)) return;
  // A velocity of (3, 0, -4) becomes (-3, 0, 4).
  SetVelocity(-Find<Rigidbody>()->Velocity());
  GetObject().SetLayer("PlayerWeapon");
  StartRoutine(RenewContacts());
}

Routine ReflectableObject::RenewContacts() {
  Activity blink(*this);
  // Enter events come when contact begins, so the collider goes off for two frames to meet anew
  // what it already overlaps.
  blink.Switch(Find<Collider>(), &Collider::SetEnabled, false);
  co_await Frames(2);
}

bool ReflectableObject::TossedUpward() {
  // A toss callback takes the one reflection, so a HelpingHandReflect still queued finds the flag
  // down and does nothing.
  if (_onHelpingHandReflectToss) _isReflectable = false;
  _onHelpingHandReflectToss();
  return true;
}

}  // namespace gearlock
