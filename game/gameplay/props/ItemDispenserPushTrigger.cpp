/*
 * Turns a hit into a raised game event and an optional button animation. TryGetDamaged ignores
 * damage and attacker, so a hit of 0 pushes as well as one of 50.
 */
#include "game/gameplay/props/ItemDispenserPushTrigger.h"

#include "engine/animation/Animator.h"
#include "game/core/events/GameEvent.h"

namespace gearlock {

DESCRIBE(ItemDispenserPushTrigger) {
  FIELDS(pushTrigger);
  REQUIRED(pushTrigger);
}

DamageHitInfo ItemDispenserPushTrigger::TryGetDamaged(int, Ref<IDamageSource>) {
  OnGetHit();
  return DamageHitInfo::success;
}

bool ItemDispenserPushTrigger::OnGetHit() {
  pushTrigger->Raise();
  if (const Ref<Animator> animator = FindBelow<Animator>()) animator->SetTrigger("action");
  return true;
}

}  // namespace gearlock
