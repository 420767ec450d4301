#include "game/enemy/EnemyHealth.h"

#include "game/battle/effects/BattleEffectVariable.h"
#include "game/character/CharacterView.h"
#include "game/character/combat/SuperArmor.h"
#include "game/data/definitions/DifficultySettingExtension.h"
#include "game/enemy/EnemyBehaviour.h"
#include "game/gameplay/damage/StompComponent.h"
#include "game/presentation/effects/SpriteRecolor.h"

namespace gearlock {

int EnemyHealth::GetMaxHealth() const {
  if (_hostMax) return *_hostMax;
  float max = static_cast<float>(_enemy.maxHealth);
  if (const Ref<BattleEffectVariable> effects = BattleEffectVariable::Get()) {
    max *= 1 + static_cast<float>(effects->GetValueSum("Monster Health Addition Percentage"));
    max *= static_cast<float>(effects->GetValueProduct("Monster Health Multiplier"));
    max *= DifficultySettingExtension::CurrentSetting()->MonsterHealthMultiplier;
  }
  return RoundToInt(max);
}

float EnemyHealth::GetHealthPercentage() {
  const int max = GetMaxHealth();
  health = std::min(health, max);
  return max > 0 ? static_cast<float>(health) / static_cast<float>(max) : 0;
}

void EnemyHealth::SetMaxHealth(int value) {
  _enemy.maxHealth = value;
  InitializeHealth();
}

void EnemyHealth::AddMaxHealth(int amount) { SetMaxHealth(std::max(1, _enemy.maxHealth + amount)); }

void EnemyHealth::Heal(int amount) { health = std::max(health, std::min(health + amount, _enemy.maxHealth)); }

void EnemyHealth::FollowHost(int current, int max, bool repelsPunches) {
  health = current;
  _hostMax = max;
  _hostRepelsPunches = repelsPunches;
}

DamageHitInfo EnemyHealth::TakeHit(int damage, Ref<IDamageSource> attacker) {
  const DamageSourceType type = attacker ? attacker->GetSourceType() : DamageSourceType::Nothing;
  const bool isAccepted = !_enemy.damageCondition || _enemy.damageCondition(attacker, damage);
  const DamageHitInfo result = isAccepted ? Damage(damage, type) : DamageHitInfo::ignored;
  if (attacker && attacker->GetGameObject()) Resent(attacker->GetGameObject());
  return result;
}

void EnemyHealth::Resent(const Ref<SceneObject>& attacker) {
  Ref<IEnemyTarget> culprit = attacker->Find<IEnemyTarget>();
  if (const Ref<StompComponent> stomp = attacker->Find<StompComponent>()) {
    culprit = stomp->GetChar();
    _enemy.onStomp(attacker);
  }
  if (culprit) _enemy.IncreaseAggro(culprit, Random::Current().Range(0.8f, 1.1f));
}

DamageHitInfo EnemyHealth::Damage(int damage, DamageSourceType type) {
  if (_enemy.IsMirror())  // the host will tell what has come of it
    return type == DamageSourceType::Normal && RepelsPunches() ? DamageHitInfo::reflected : DamageHitInfo::success;
  const int dealt = GetReducedDamage(damage, type), before = health;
  health = std::max(0, before - dealt);
  const float half = static_cast<float>(GetMaxHealth()) * 0.5f;
  if (health == 0) {
    _enemy.Transition("Stagger");
    _enemy.Transition("Die");
  } else if (type == DamageSourceType::Heavy ||
             (half < static_cast<float>(before) && half >= static_cast<float>(health))) {
    _enemy.Transition("Thrown");
    _enemy.onColliderDisabled();
  } else if (IsArmorStaggerable(type)) {
    _enemy.Transition("Stagger");
  }
  if (dealt < 1) return DamageHitInfo::reflected;
  if (_enemy.spriteRecolor) _enemy.spriteRecolor->Blink({3, 0.8f, 0.8f, 1}, 0.3f);
  return DamageHitInfo::success;
}

// Armour.

int EnemyHealth::GetReducedDamage(int damage, DamageSourceType type) const {
  if (type == DamageSourceType::Nothing) return damage;  // exactly: the largest int does not survive a float
  return SuperArmor::ReduceDamage(&_enemy.GetObject(), type, damage);
}

Vector3 EnemyHealth::GetReducedKnockback(DamageSourceType type, const Vector3& speed) const {
  return SuperArmor::ReduceKnockback(&_enemy.GetObject(), type, speed);
}

bool EnemyHealth::IsArmorStaggerable(DamageSourceType type) const {
  return SuperArmor::CanBeStaggered(&_enemy.GetObject(), type);
}

bool EnemyHealth::RepelsPunches() const {
  constexpr int kAnyDamage = 100;
  constexpr DamageSourceType kPunch = DamageSourceType::Normal;
  if (_enemy.IsMirror()) return _hostRepelsPunches;
  return GetReducedDamage(kAnyDamage, kPunch) < 1 || SuperArmor::GetAttackerStaggerValue(&_enemy.GetObject(), kPunch);
}

}  // namespace gearlock
