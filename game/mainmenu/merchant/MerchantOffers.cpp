/*
 * Fills a merchant's shelf and carries out its sales. Each shelf starts with the merchant's own
 * stock, puts what is still locked behind the rest, and fills the free places by a weighted draw
 * from what the playthrough has unlocked. Projectiles may then get a discount. Buy takes the
 * payment and lets the offer deliver itself, to the projectile bank or to the modifiers, and the
 * matching event follows.
 */
#include "game/mainmenu/merchant/MerchantOffers.h"

#include "engine/data/Text.h"
#include "game/battle/effects/BattleEffectVariable.h"
#include "game/core/events/GameEvent.h"
#include "game/core/util/RandomItem.h"
#include "game/core/util/SumRandom.h"
#include "game/data/definitions/ProjectileDatabase.h"
#include "game/data/definitions/RelicDatabase.h"
#include "game/data/registry/GlobalConstant.h"
#include "game/data/registry/ItemResDataBankVar.h"
#include "game/data/registry/SaveGameExtension.h"
#include "game/data/registry/VariableGetter.h"
#include "game/data/save/SaveGameStringsVariable.h"
#include "game/gameplay/items/ItemResourceData.h"
#include "game/mainmenu/merchant/MerchantExtension.h"
#include "game/modifier/ModifierData.h"
#include "game/modifier/ModifierRelay.h"
#include "game/modifier/VariableModifiers.h"

namespace gearlock {

MerchantItemData::MerchantItemData(Ref<ItemResourceData> projectile, bool isOwnStock)
    : ProjectileData(projectile), MerchantSpecialization(isOwnStock) {
  ID = projectile->GetID();
  IconName = projectile->TankSpriteName;
  // Both prices start out equal; SetDiscount lowers the final one and leaves this base untouched.
  Price = FinalPrice = projectile->GetProjectileBuyPrice();
  Hidden = !SaveGameExtension::GetUnlockedProjectiles()->IsUnlocked(projectile->GetID());
}

std::string MerchantItemData::GetName() const { return ProjectileData->GetName(); }

void MerchantItemData::Deliver() const {
  // The bank is filled before the event, so listeners find the new projectile there.
  VariableGetter::GetCurrentCurrentProjectileBank()->AddNewProjectile(ProjectileData);
  MerchantExtension::GetBuyProjectileEvent()->Raise();
}

MerchantRelicData::MerchantRelicData(Ref<ModifierData> relic) : Relic(relic) {
  ID = relic->ID();
  IconName = relic->iconName;
  Price = FinalPrice = relic->Price();
  Hidden = !SaveGameExtension::GetUnlockedRelics()->IsUnlocked(relic->ID());
}

std::string MerchantRelicData::GetName() const { return Relic->ModifierName(); }

void MerchantRelicData::Deliver() const {
  ModifierRelay::Add(Relic->ID());
  MerchantExtension::GetBuyRelicEvent()->Raise();
}

void MerchantShelfModel::Buy(const Shared<MerchantOffer>& boughtItem) {
  // TryPay takes the coins as it checks, so it stands last: an offer that is not on sale costs
  // nothing.
  if (!boughtItem->IsOnSale() || !MerchantExtension::TryPay(boughtItem->FinalPrice)) return;
  // Marked before the calls below, so that they already see the offer as sold.
  boughtItem->Sold = true;
  boughtItem->OnSold();
  boughtItem->Deliver();
}

void MerchantShelfModel::PutHiddenLast() {
  // Two offers that are both hidden or both visible count as equal; nothing else is ranked.
  ItemOnSell.Sort([](const auto& a, const auto& b) { return !a->Hidden && b->Hidden; });
}

UIMerchantBuyModel::UIMerchantBuyModel(const NPCData& npcData, int currentSection) {
  for (const Ref<ItemResourceData>& projectile : npcData.SellProjectiles)
    ItemOnSell.Add(Make<MerchantItemData>(projectile, true));
  // Sorts the merchant's own stock alone, as the drawn projectiles are added behind it later.
  PutHiddenLast();

  SumRandom<Ref<ItemResourceData>> pool;
  for (const std::string& id : SaveGameExtension::GetUnlockedProjectiles()->PlaythroughData) {
    // An id that the database does not know is logged and skipped, so an outdated entry does not
    // stop the shelf from filling.
    if (const Ref<ItemResourceData> projectile = VariableGetter::GetProjectileDatabase()->Get(id))
      pool.Add({projectile, projectile->GetMerchantDisplayedChance(currentSection)});
    else
      Logger::Log(FormatPattern("Merchant Buy Projectile {0} not found", id));
  }
  for (const Ref<ItemResourceData>& projectile : pool.Execute(FreePlaces(), true, true))
    ItemOnSell.Add(Make<MerchantItemData>(projectile, false));
  // Comes last, so that drawn projectiles can be discounted as well as the merchant's own.
  SetDiscount();
}

void UIMerchantBuyModel::SetDiscount() {
  List<Shared<MerchantOffer>> discounted = ItemOnSell;
  // Offers that are hidden or sold must not use up the single discount.
  discounted.RemoveWhere([](const auto& offer) { return offer->Hidden || offer->Sold; });
  if (discounted.IsEmpty()) return;
  if (!BattleEffectVariable::Get()->GetBoolValue("Merchant Always Discount")) {
    // One discount per shelf, even after that offer has been sold: this looks through the whole
    // shelf and not just what is left.
    if (ItemOnSell.Any([](const auto& offer) { return offer->DiscountStatus == 1; })) return;
    discounted = {RandomItem(discounted)};
  }
  for (const Shared<MerchantOffer>& offer : discounted) {
    offer->DiscountStatus = 1;
    // Worked out from the base price, so a repeated call does not add up: at a factor of 0.8, a
    // price of 100 becomes 80 and stays 80.
    offer->FinalPrice =
        RoundToInt(GlobalConstant::instance()->MerchantDiscountPercentage * static_cast<float>(offer->Price));
  }
}

UIMerchantRelicModel::UIMerchantRelicModel(const NPCData& npcData, int currentSection) {
  const auto isOwned = [](const std::string& id) {
    return VariableGetter::GetAllyActiveModifier()->IsModifierActive(id);
  };
  List<std::string> pool = SaveGameExtension::GetUnlockedRelics()->PlaythroughData;
  // Relics that the crew already has are neither drawn nor, by the check below, offered from the
  // merchant's own stock.
  pool.RemoveWhere(isOwned);
  for (const Ref<ModifierData>& relic : npcData.SellModifier) {
    if (!relic || isOwned(relic->ID()) || FreePlaces() == 0) continue;
    ItemOnSell.Add(Make<MerchantRelicData>(relic));
    // Taken out of the pool, so that the draw cannot offer the same relic twice.
    pool.Remove(relic->ID());
  }
  PutHiddenLast();
  DrawFrom(pool, currentSection);
}

/// A tier weighs the same however many relics it has.
void UIMerchantRelicModel::DrawFrom(const List<std::string>& ids, int currentSection) {
  List<Ref<ModifierData>> candidates;
  Map<int, float> countOfTier;
  for (const std::string& id : ids) {
    const Ref<ModifierData> relic = RelicDatabase::FindModifier(id);
    // Relics that are unknown or too weak drop out before the count, so they do not thin out the
    // weight of their tier.
    if (!relic || relic->MODStrengthValue() < MerchantExtension::RandomRelicStrengthRequirement()) continue;
    candidates.Add(relic);
    ++countOfTier.GetOrAdd(relic->Tier());
  }
  SumRandom<Ref<ModifierData>> pool;
  // Needs the finished counts, hence the second loop. Three candidates of one tier with a chance
  // of 30 weigh 10 each, together as much as a lone one with 30.
  for (const Ref<ModifierData>& relic : candidates)
    pool.Add({relic, relic->GetMerchantDisplayedChance(currentSection) / countOfTier[relic->Tier()]});
  for (const Ref<ModifierData>& relic : pool.Execute(FreePlaces(), true, false))
    ItemOnSell.Add(Make<MerchantRelicData>(relic));
}

}  // namespace gearlock
