/*
 * Judges hits and reports those that count. The verdict comes from a const check that raises no
 * events, so it can be asked for without dealing a hit; only a success raises the two events, the
 * plain one first.
 */
#include "game/gameplay/damage/DamageableComponent.h"

#include "game/character/CharacterView.h"
#include "game/enemy/EnemyBehaviour.h"

namespace gearlock {

DESCRIBE(DamageableComponent) {
  FIELDS(isReceiveFromChar, isReceiveFromEnemy, isDamageable, acceptedSourceTypes, onDamaged, onDamagedNumber);
}

DamageHitInfo DamageableComponent::TryGetDamaged(int damage, Ref<IDamageSource> attacker) {
  const DamageHitInfo result = CheckDamageHitInfo(attacker);
  if (result == DamageHitInfo::success) {
    onDamaged();
    onDamagedNumber(damage);
  }
  return result;
}

DamageHitInfo DamageableComponent::CheckDamageHitInfo(Ref<IDamageSource> attacker) const {
  // A hit without an attacker skips the source filter.
  if (!IsEnabled() || (attacker && !Accepts(attacker))) return DamageHitInfo::ignored;
  return isDamageable ? DamageHitInfo::success : DamageHitInfo::reflected;
}

bool DamageableComponent::Accepts(const Ref<IDamageSource>& attacker) const {
  if (!acceptedSourceTypes.Contains(attacker->GetSourceType())) return false;
  if (attacker.As<CharacterView>()) return isReceiveFromChar;
  // A source that is neither hero nor enemy needs only an accepted type.
  return !attacker.As<EnemyBehaviour>() || isReceiveFromEnemy;
}

}  // namespace gearlock
