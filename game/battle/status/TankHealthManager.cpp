#include "game/battle/status/TankHealthManager.h"

#include "game/battle/effects/BattleEffectVariable.h"
#include "game/core/events/TypedEvents.h"
#include "game/core/input/Rumble.h"
#include "game/data/definitions/TankData.h"
#include "game/data/registry/GlobalConstant.h"
#include "game/data/registry/VariableGetter.h"
#include "game/gameplay/items/ItemResourceInstanceData.h"
#include "game/replication/ProjectileMgrRPC.h"
#include "game/session/Role.h"

namespace gearlock {

DESCRIBE(TankHealthManager) {
  FIELDS(isAlly, healthManaged, _maxHealth, armorManaged, maxArmorManaged, tankData, getDamageAnyEvent,
         getDamageNormalEvent, getDamageWeaknessEvent, getDamageImmunityEvent, tankDestroyedEvent);
  REQUIRED(healthManaged, _maxHealth, armorManaged, tankData, getDamageAnyEvent, getDamageNormalEvent,
           getDamageWeaknessEvent, getDamageImmunityEvent, tankDestroyedEvent);
  OPERATIONS(GetShot, GetDamaged, SetInvulnerable, SetVulnerable, ArmorBreak, HalfDamage, ClearArmor, AutoLose);
}

void TankHealthManager::OnStart() {
  DamageModifier() = 1;  // the asset keeps what the last battle left
  if (Role::IsClient()) SetActive(false);
}

void TankHealthManager::OnDestroyed() {
  ArmorBreak(false);
  if (!isAlly) ClearArmor();  // the next enemy would begin by losing it
}

void TankHealthManager::GetShot(Shared<ItemResourceInstanceData> itemDamaging) {
  StartRoutine(DelayedShotDamageProcess(itemDamaging));
}

Routine TankHealthManager::DelayedShotDamageProcess(Shared<ItemResourceInstanceData> item) {
  co_await NextFrame();
  const int damage = AnnounceKindOfHit(*item);
  if (isAlly) {
    // Half strength for a scratch, full from a quarter of the tank's health on.
    const float quarter = static_cast<float>(std::max(_maxHealth->Value(), 1)) * 0.25f;
    const float level = std::min(static_cast<float>(damage) / quarter * 128 + 128, 255.0f) / 255;
    Rumble::Vibrate(level, 0.3f);
    if (const auto relay = ProjectileMgrRPC::OnHost()) relay->RPCRumble(level, 0.3f);
  }
  getDamageAnyEvent->Raise(damage);
}

/// Gives the damage.
int TankHealthManager::AnnounceKindOfHit(const ItemResourceInstanceData& item) {
  const Ref<TankVariable> tank = tankData->TankVariable();
  int damage = FloorToInt(DamageModifier() * static_cast<float>(item.CurrentDamage()));
  if (tank && tank->IsWeakToProjectile(item.currentData)) {
    damage = WeaknessDamage(damage);
    getDamageWeaknessEvent->Raise(damage);
  } else if (tank && tank->IsResistToProjectile(item.currentData)) {
    damage = CeilToInt(GlobalConstant::instance()->TankResistanceDamageMultiplier * static_cast<float>(damage));
    getDamageImmunityEvent->Raise(damage);
  } else {
    getDamageNormalEvent->Raise(damage);
  }
  return damage;
}

int TankHealthManager::WeaknessDamage(int base) const {
  const BattleEffectVariable& effects = *BattleEffectVariable::Get();
  const std::string side = isAlly ? "Ally" : "Enemy";
  const auto multiplier = static_cast<float>(effects.GetValueProduct(side + " Weakness Multiplier"));
  const auto bonus = static_cast<float>(effects.GetValueSum(side + " Weakness Bonus Damage Percentage"));
  const float factor = GlobalConstant::instance()->TankWeaknessBonusDamagePercentage + 1 + bonus;
  return RoundToInt(static_cast<float>(CeilToInt(factor * static_cast<float>(base))) * multiplier);
}

void TankHealthManager::GetDamaged(int damage) {
  const int unabsorbed = std::max(0, damage - armorManaged->Value());
  armorManaged->SetValue(std::max(0, armorManaged->Value() - damage));
  const int healthBefore = healthManaged->Value();
  if (!_isInvulnerable) healthManaged->SetValue(std::max(0, healthBefore - unabsorbed));
  if (healthBefore < 1 || healthManaged->Value() > 0) return;
  tankDestroyedEvent->Raise();
  if (isAlly) VariableGetter::GetMarkMissionFinishedTrigger()->Raise(false);
}

void TankHealthManager::ClearArmor() { armorManaged->SetValue(0); }

void TankHealthManager::AutoLose() {
  healthManaged->SetValue(0);
  tankDestroyedEvent->Raise();
}

void TankHealthManager::Toggle(bool& flag, bool isOn, float factor) {
  if (std::exchange(flag, isOn) != isOn) DamageModifier() *= isOn ? factor : 1 / factor;
}

float& TankHealthManager::DamageModifier() const {
  GlobalConstant& rules = *GlobalConstant::instance();
  return isAlly ? rules.AllyDamageModifier : rules.EnemyDamageModifier;
}

}  // namespace gearlock
