/*
 * Passes damage on to whatever enters the trigger, and reports only the hits that succeed.
 */
#include "game/enemy/attacks/EnemyDamagingTrigger.h"

#include "engine/physics/Collider.h"
#include "game/battle/effects/SpecialEffects.h"
#include "game/enemy/EnemyBehaviour.h"

namespace gearlock {

DESCRIBE(EnemyDamagingTrigger) {
  FIELDS(_main, _damage);
  REQUIRED(_main);
}

void EnemyDamagingTrigger::OnTriggerEntered(Collider& other) {
  const Ref<IDamageable> victim = other.Find<IDamageable>();
  if (!victim || victim->TryGetDamaged(_damage, _main) != DamageHitInfo::success) return;
  SpecialEffects::ShowAll(&SpecialEffects::Impact, other.Position(), 1);
  // Tested again, because the damage may have removed the victim in the meantime.
  if (victim) onHitEffect(other);
}

}  // namespace gearlock
