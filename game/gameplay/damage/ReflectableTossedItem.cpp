/*
 * Arms a tossed item when it starts to fall and shatters it when the flight completes. Arm hangs a
 * damaging trigger on it, whose ReflectableObject reports a helping hand back here. TossBack then
 * throws the item at its last grabber, and ChangeSides lets it hurt enemies instead of players.
 */
#include "game/gameplay/damage/ReflectableTossedItem.h"

#include "engine/scene/Activity.h"
#include "game/battle/effects/SpecialEffects.h"
#include "game/data/registry/GlobalConstant.h"
#include "game/gameplay/damage/Hop.h"
#include "game/gameplay/damage/PortableDamagingBody.h"
#include "game/gameplay/damage/ReflectableObject.h"
#include "game/gameplay/grab/AirborneComponent.h"
#include "game/gameplay/grab/GrabableComponent.h"
#include "game/gameplay/grab/ItemGrabber.h"

namespace gearlock {

DESCRIBE(ReflectableTossedItem) {
  REQUIRES(AirborneComponent);
  FIELDS(damage, knockback, damagerPref);
  REQUIRED(damagerPref);
}

void ReflectableTossedItem::OnStart() {
  Find<AirborneComponent>()->SetOnFalling({this, &Self::Arm});
  Find<AirborneComponent>()->SetOnComplete({this, &Self::Shatter});
}

void ReflectableTossedItem::Arm() {
  // One damager serves the item: a second fall keeps it, with the mask ChangeSides gave it.
  if (damager) return;
  damager = Copy(damagerPref, {.parent = &GetObject(), .position = Position(), .rotation = Quaternion()});
  // As a trigger it hits all layers but Enemy, and a hit that is not ignored costs the item 1.
  damager->InitializeValues(1, damage, knockback, ~LayerMask::Of({"Enemy"}), false);
  // The damager sits on a child object, so it must be told whose health to spend.
  damager->SetSelfDamageable(Find<IDamageable>());
  // The damager does the harm and Shatter handles the landing, so the reflectable part just
  // detects; a weapon's hit does nothing.
  if (const Ref<ReflectableObject> reflectable = damager->Find<ReflectableObject>())
    reflectable->SetIsDamaging(false)
        .SetIsDestroyedOnLand(false)
        .SetOnAttackReflect([] {})
        .SetOnHelpingHandReflectToss({this, &Self::TossBack})
        .SetOnHelpingHandReflectEnter({this, [this] { StartRoutine(ChangeSides()); }});
}

void ReflectableTossedItem::TossBack() {
  const Ref<GrabableComponent> item = Find<GrabableComponent>();
  const Ref<ItemGrabber> thrower = item ? item->GetLastGrabber() : nullptr;
  if (!thrower) return Logger::Log("reflecting barang tapi udah mati yg lempar");
  _isTurningBack = true;  // a toss first ends the flight before it
  AirborneComponent::ApplyTargetedToss(&GetObject(), thrower->Position(), true);
  _isTurningBack = false;
  StartRoutine(ChangeSides());
}

Routine ReflectableTossedItem::ChangeSides() {
  damager->SetLayerMask(~LayerMask::Of({"Player"}));
  Activity turn(*this);
  turn.Switch(Find<AirborneComponent>(), &AirborneComponent::SetCollider, false);
  co_await Seconds(GlobalConstant::instance()->delayedReflectionColliderEnable);
}

void ReflectableTossedItem::Shatter() {
  if (_isTurningBack) return;
  SettleOnGround(GetObject());
  SpecialEffects::ShowAll(&SpecialEffects::GroundCrack, Position(), 2);
  // Health 1 goes to -2147483646, which an int still holds.
  if (const Ref<IDamageable> own = Find<IDamageable>()) own->TryGetDamaged(std::numeric_limits<int>::max(), damager);
  Destroy(&GetObject());
}

}  // namespace gearlock
