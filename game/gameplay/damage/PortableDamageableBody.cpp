/*
 * Passes hits on to callbacks that the owner sets, and ignores damage that has none.
 */
#include "game/gameplay/damage/PortableDamageableBody.h"

namespace gearlock {

DESCRIBE(PortableDamageableBody) {}

void PortableDamageableBody::OnAnyDamage(Callback<DamageHitInfo(int)> handler) {
  delegateDamage = std::move(handler);
  // Goes through the plain overload, so the attacker is dropped and a later change of
  // delegateDamage counts for both.
  delegateSourcedDamage = [this](int damage, Ref<IDamageSource>) { return TryGetDamaged(damage); };
}

DamageHitInfo PortableDamageableBody::TryGetDamaged(int damage) {
  return delegateDamage ? delegateDamage(damage) : DamageHitInfo::ignored;
}

DamageHitInfo PortableDamageableBody::TryGetDamaged(int damage, Ref<IDamageSource> attacker) {
  return delegateSourcedDamage ? delegateSourcedDamage(damage, attacker) : DamageHitInfo::ignored;
}

}  // namespace gearlock
