/*
 * Holds the rules and prices of healing, upgrading, discarding and lifting curses. Upgrade,
 * Discard and RemoveCurse first check that they can do something, then pay through TryPay, and
 * change the crew's things only when that succeeded. Health, projectiles and curses live in shared
 * variables outside the models; only the upgrade model keeps a list of its own beside the bank,
 * and has to keep the two in step.
 */
#include "game/mainmenu/merchant/MerchantServices.h"

#include <algorithm>

#include "game/core/events/GameEvent.h"
#include "game/core/observable/Variables.h"
#include "game/core/util/RandomItem.h"
#include "game/data/definitions/NPCData.h"
#include "game/data/definitions/TankData.h"
#include "game/data/registry/GlobalConstant.h"
#include "game/data/registry/ItemResDataBankVar.h"
#include "game/data/registry/VariableGetter.h"
#include "game/gameplay/items/ItemResourceData.h"
#include "game/mainmenu/merchant/MerchantExtension.h"
#include "game/modifier/ModifierData.h"
#include "game/modifier/ModifierRelay.h"
#include "game/modifier/VariableModifiers.h"

namespace gearlock {

static ItemResDataBankVar& Bank() { return *VariableGetter::GetCurrentCurrentProjectileBank(); }

static List<Ref<ItemResourceData>> Upgradeable() {
  List<Ref<ItemResourceData>> projectiles = Bank().Value();
  projectiles.RemoveWhere([](const Ref<ItemResourceData>& projectile) { return !projectile->upgradableInto; });
  return projectiles;
}

// A share of the maximum, not of the current health, limited to what is missing. With a maximum of
// 80, a share of 0.3 gives 24, but at health 70 only 10. A negative share counts as 0.
static int HealthToRestore(float share) {
  const int maximum = TankData::GetTankMaxHealth(false)->Value();
  return std::min(std::max(RoundToInt(share * static_cast<float>(maximum)), 0),
                  maximum - TankData::GetTankHealth(false)->Value());
}

static void Restore(int amount) {
  const Ref<IntVariable> health = TankData::GetTankHealth(false);
  health->SetValue(health->Value() + amount);
}

bool UIMerchantMainModel::IsHealthFull() {
  return TankData::GetTankHealth(false)->Value() >= TankData::GetTankMaxHealth(false)->Value();
}
int UIMerchantMainModel::HealHealthValue() { return HealthToRestore(GlobalConstant::instance()->HealPercentage); }
int UIMerchantMainModel::FreeHealHealthValue() {
  return HealthToRestore(GlobalConstant::instance()->FreeHealPercentage);
}

void UIMerchantMainModel::Heal() {
  if (MerchantExtension::TryPay(GlobalConstant::instance()->HealPrice)) Restore(HealHealthValue());
}

void UIMerchantMainModel::FreeHeal() { Restore(FreeHealHealthValue()); }

bool UIMerchantMainModel::HasUpgradeableProjectile() { return !Upgradeable().IsEmpty(); }

// Without the check there might be nothing to pick from. One projectile goes up one step, for
// free.
void UIMerchantMainModel::RandomUpgrade() {
  if (HasUpgradeableProjectile()) Bank().UpgradeProjectile(RandomItem(Upgradeable()));
}

Ref<ItemResourceData> MerchantUpradeData::UpradeInto() const {
  return ProjectileData ? ProjectileData->upgradableInto : nullptr;
}

// Projectiles that can't be upgraded get a slot as well, since the price depends on their share of
// the whole. Prices are 0 until UpdateUpgradePrice has run.
UIMerchantUpradeModel::UIMerchantUpradeModel() {
  for (const Ref<ItemResourceData>& projectile : Bank().Value()) ItemOnSell.Add({projectile});
  UpdateUpgradePrice();
}

void UIMerchantUpradeModel::Upgrade(int index) {
  MerchantUpradeData& slot = ItemOnSell[index];
  if (!slot.UpradeInto() || !MerchantExtension::TryPay(slot.Price)) return;
  // The exchange puts the upgraded projectile into the slot and hands the old one to the bank. The
  // slot thus follows the bank without a rebuild, and can be upgraded again if there is a further
  // step.
  Bank().UpgradeProjectile(std::exchange(slot.ProjectileData, slot.UpradeInto()));
  UpdateUpgradePrice();
}

void UIMerchantUpradeModel::UpdateUpgradePrice() {
  // An empty bench would divide by 0 below.
  if (ItemOnSell.IsEmpty()) return;
  // Runs from -15 when all can be upgraded towards 50 as fewer are left: 4 of 4 takes 15 off, 2 of
  // 5 adds 24. Slots without an upgrade keep their plain price.
  const int surcharge = ToInt(Lerp(50, -15, static_cast<float>(Upgradeable().Count()) / ItemOnSell.Count()));
  for (MerchantUpradeData& slot : ItemOnSell)
    slot.Price = slot.ProjectileData->GetProjectileUpgradePrice() + (slot.UpradeInto() ? surcharge : 0);
}

UIMerchantDiscardModel::UIMerchantDiscardModel()
    : MinProjectile(GlobalConstant::instance()->DiscardMinProjectile),
      Price(GlobalConstant::instance()->DiscardPrice()) {}

// Strictly more, so that the minimum is still there after a discard.
bool UIMerchantDiscardModel::CanDiscard() const { return Bank().Value().Count() > MinProjectile; }

void UIMerchantDiscardModel::Discard(Ref<ItemResourceData> discardedItem) {
  // Checked again although the view has asked, since the bank may have changed while the question
  // was open. TryPay stands last because it takes the money: before the other checks, a refused
  // discard would still cost the price.
  if (!CanDiscard() || !Bank().Value().Contains(discardedItem) || !MerchantExtension::TryPay(Price)) return;
  Bank().RemoveProjectile(discardedItem);
  MerchantExtension::GetDiscardEvent()->Raise();
}

UIMerchantRemoveCurseModel::UIMerchantRemoveCurseModel() : Price(GlobalConstant::instance()->RemoveCursePrice()) {}

List<Ref<ModifierData>> UIMerchantRemoveCurseModel::BadModifiers() {
  List<Ref<ModifierData>> curses = VariableGetter::GetAllyActiveModifier()->Modifiers();
  curses.RemoveWhere([](const Ref<ModifierData>& modifier) { return !modifier->IsCurse; });
  return curses;
}

void UIMerchantRemoveCurseModel::RemoveCurse(Ref<ModifierData> curse) {
  if (!BadModifiers().Contains(curse) || !MerchantExtension::TryPay(Price)) return;
  // The view isn't told from here; it redraws when the crew's modifiers report the removal.
  ModifierRelay::Remove(curse->ID());
  MerchantExtension::GetRemoveCurseEvent()->Raise();
}

}  // namespace gearlock
