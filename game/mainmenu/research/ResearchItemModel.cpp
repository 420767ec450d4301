/*
 * Turns saved shop entries into models for engines, relics and projectiles, and carries out what
 * happens when one is displayed, seen or bought. Create picks the subclass from the entry's type.
 * The shared steps live in the base class, which asks the subclass for price, unlock list, seller
 * and events. Seen state and timer stay in the saved entry and unlocks in the save lists, so
 * models built from the same entry agree. Buy must take the money before it counts the purchase,
 * since projectile and relic prices grow with that count.
 */
#include "game/mainmenu/research/ResearchItemModel.h"

#include "game/core/events/GameEvent.h"
#include "game/core/events/TypedEvents.h"
#include "game/data/definitions/MoneyRegulator.h"
#include "game/data/definitions/RelicDatabase.h"
#include "game/data/definitions/TreasureReward.h"
#include "game/data/registry/GameEconomySetting.h"
#include "game/data/registry/NPCExtension.h"
#include "game/data/registry/ProjectileExtension.h"
#include "game/data/registry/ResearchExtension.h"
#include "game/data/registry/SaveGameExtension.h"
#include "game/data/save/SaveGameProgression.h"
#include "game/data/save/SaveGameShopVariable.h"
#include "game/data/save/SaveGameStringsVariable.h"
#include "game/gameplay/items/ItemResourceData.h"
#include "game/mainmenu/ui/MenuWidgets.h"
#include "game/modifier/ModifierData.h"

namespace gearlock {

/// What the purchases so far add to the price of a projectile or relic.
static int Increment() {
  // With an increment of 5 and 4 items researched this gives 20. Buy counts engines too, so buying
  // one also raises projectile and relic prices.
  return GameEconomySetting::Get()->priceIncrementPerResearch * SaveGameProgression::Get()->Data().ResearchedItemCount;
}

// The kind becomes part of the asset path: "Relic" loads UI/Research/Prefab_Research_Relic_Item. A
// new kind needs a prefab named to match.
static Ref<SceneObject> Card(const std::string& kind) {
  return AssetStore::Load<SceneObject>("UI/Research/Prefab_Research_" + kind + "_Item");
}

// Without a known buyer the text id gets "-no-npc" appended and only the item's name is filled in,
// so each id passed here needs both texts.
static std::string SuccessText(const std::string& textId, const ResearchItemModel& item) {
  const Ref<NPCData> buyer = item.Buyer();
  return buyer ? TextOf(textId, item.GetName(), buyer->Name()) : TextOf(textId + "-no-npc", item.GetName());
}

// Callers must expect null: an empty id, an id its database doesn't know and a type without a
// branch here all end that way.
Shared<ResearchItemModel> ResearchItemModel::Create(const Shared<ShopItem>& savedItem) {
  const std::string& id = savedItem->Item.Name();
  const ETrasureType type = savedItem->Item.Type();
  if (id.empty()) return nullptr;
  if (type == ETrasureType::Engine) {
    if (const EngineData* data = EngineDatabase::Get()->GetEngineData(id))
      return Make<ResearchEngineModel>(savedItem, *data);
  } else if (type == ETrasureType::Relic) {
    // Only machines and mods can be researched; a relic of another modifier type falls through to
    // the null at the end.
    const Ref<ModifierData> relic = RelicDatabase::FindModifier(id);
    if (relic && (relic->Type() == ModifierType::Machine || relic->Type() == ModifierType::Mod))
      return Make<ResearchRelicModel>(savedItem, relic);
  } else if (Ref<ItemResourceData> data;
             type == ETrasureType::Projectile && ProjectileExtension::TryGetProjectile(id, data)) {
    return Make<ResearchProjectileModel>(savedItem, data);
  }
  return nullptr;
}

const std::string& ResearchItemModel::ID() const { return _savedItem->Item.Name(); }
bool ResearchItemModel::Seen() const { return _savedItem->Seen; }
int ResearchItemModel::Timer() const { return _savedItem->Timer; }

// Being present in the list is enough, even where IsUnlocked alone would say no.
bool ResearchItemModel::Unlocked() const { return UnlockList()->Exist(ID()) || UnlockList()->IsUnlocked(ID()); }

// The first match in the order of the unlocked NPCs wins. An id without an NPC is skipped, as is
// an NPC not yet discovered. Engines keep the default IsSoldBy, so they get no buyer here.
Ref<NPCData> ResearchItemModel::Buyer() const {
  for (const std::string& id : NPCExtension::GetUnlockedNPCs()->UnlockedData)
    if (const Ref<NPCData> npc = NPCExtension::GetNPC(id); npc && npc->IsDiscovered() && IsSoldBy(*npc)) return npc;
  return {};
}

std::string ResearchItemModel::GetBuyerImageID() const { return Buyer() ? Buyer()->ResearchStationImageID() : ""; }

// A running timer is left alone, so calling this again doesn't prolong an offer. An expired one
// restarts at the full display duration, and an unlocked item is set to 0 whatever was left.
void ResearchItemModel::SetTimer() {
  if (Unlocked() || Timer() < 1)
    SaveGameShopVariable::Get()->SetTimer(_savedItem, Unlocked() ? 0 : GetDisplayDuration());
}

void ResearchItemModel::SetSeen() {
  if (Seen()) return;
  // The save is updated before the callbacks and the global event, so that listeners who read it
  // find the item already marked.
  SaveGameShopVariable::Get()->SeeItem(_savedItem);
  OnSeen();
  ResearchExtension::GetSeenEvent()->Raise();
}

// A second call for the same item returns at the first check, so it can't be charged twice.
void ResearchItemModel::Buy() {
  MoneyRegulator money;
  // Stock equal to the price is enough: 100 in stock buys an item for 100 and leaves 0.
  if (Unlocked() || money.GetStockedMoney() < Price()) return;
  // Price() is read again here, so this must stay ahead of AddResearchedItem, or the player would
  // pay the raised price.
  money.SetStockMoney(money.GetStockedMoney() - Price());
  UnlockList()->Unlock(ID(), true);
  SaveGameProgression::Get()->AddResearchedItem(1);
  // The item's own listeners run first, then the game-wide events; both come after the unlock and
  // the count are stored.
  OnUnlocked();
  TriggerBuyEvent();
}

int ResearchProjectileModel::Price() const { return Data->ResearchPrice() + Increment(); }
int ResearchProjectileModel::GetTier() const { return Data->Tier(); }
// The chance depends on the current target section, so the same item can weigh differently in a
// later draw.
float ResearchProjectileModel::GetDisplayChance() const {
  return Data->GetMerchantDisplayedChance(ResearchExtension::GetTargetSection());
}
int ResearchProjectileModel::GetDisplayDuration() const { return Data->GetResearchDisplayedDuration(); }
std::string ResearchProjectileModel::GetName() const { return Data->GetName(); }
std::string ResearchProjectileModel::GetDescription() const { return Data->GetDescription(); }
std::string ResearchProjectileModel::GetIconID() const { return Data->TankSpriteName; }
std::string ResearchProjectileModel::AfterBuyText() const { return SuccessText("research-projectile-success", *this); }
Ref<SceneObject> ResearchProjectileModel::GetPrefab() const { return Card("Projectile"); }
Ref<SaveGameStringsVariable> ResearchProjectileModel::UnlockList() const {
  return SaveGameExtension::GetUnlockedProjectiles();
}
bool ResearchProjectileModel::IsSoldBy(const NPCData& merchant) const { return merchant.IsSellProjectile(Data); }

void ResearchProjectileModel::TriggerBuyEvent() {
  // Stored before the events, so a listener can already read which projectile was bought.
  SaveGameProgression::Get()->SetLastResearchedProjectile(ID());
  ResearchExtension::GetBuyEvent()->Raise();
  ResearchExtension::GetBuyProjectileEvent()->Raise();
  ResearchExtension::GetBuyProjectileEventString()->Raise(ID());
}

ResearchCategory ResearchRelicModel::Category() const {
  // Create lets only machines and mods through, so whatever isn't a machine is a mod.
  return _modifier->Type() == ModifierType::Machine ? ResearchCategory::Machine : ResearchCategory::Mod;
}

int ResearchRelicModel::Price() const { return _modifier->ResearchPrice() + Increment(); }
int ResearchRelicModel::GetTier() const { return _modifier->Tier(); }
float ResearchRelicModel::GetDisplayChance() const {
  return _modifier->GetMerchantDisplayedChance(ResearchExtension::GetTargetSection());
}
int ResearchRelicModel::GetDisplayDuration() const { return _modifier->GetResearchDisplayedDuration(); }
std::string ResearchRelicModel::GetName() const { return _modifier->ModifierName(); }
std::string ResearchRelicModel::GetDescription() const { return _modifier->ModifierDescription(); }
std::string ResearchRelicModel::GetIconID() const { return _modifier->iconName; }
std::string ResearchRelicModel::AfterBuyText() const { return SuccessText("research-relic-success", *this); }
Ref<SceneObject> ResearchRelicModel::GetPrefab() const { return Card("Relic"); }
Ref<SaveGameStringsVariable> ResearchRelicModel::UnlockList() const { return SaveGameExtension::GetUnlockedRelics(); }
bool ResearchRelicModel::IsSoldBy(const NPCData& merchant) const { return merchant.IsSellModifier(_modifier); }

// The general event comes first, then the one for the category, without and with the id. The relic
// is stored as the last researched before any of them.
void ResearchRelicModel::TriggerBuyEvent() {
  SaveGameProgression::Get()->SetLastResearchedRelic(ID());
  ResearchExtension::GetBuyEvent()->Raise();
  if (Category() == ResearchCategory::Machine) {
    ResearchExtension::GetBuyMachineEvent()->Raise();
    ResearchExtension::GetBuyMachineEventString()->Raise(ID());
  } else {
    ResearchExtension::GetBuyModEvent()->Raise();
    ResearchExtension::GetBuyModEventString()->Raise(ID());
  }
}

// Engine data holds text ids, so name and description go through TextOf, unlike those of
// projectiles and relics.
std::string ResearchEngineModel::GetName() const { return TextOf(_data.Name()); }
std::string ResearchEngineModel::GetDescription() const { return TextOf(_data.Description()); }

// Buyer() finds nobody for an engine, so the picture is always that of the mechanic, whether or
// not the player has met him. It is empty if that NPC doesn't exist.
std::string ResearchEngineModel::GetBuyerImageID() const {
  const Ref<NPCData> mechanic = NPCExtension::GetNPC("NPC_Mechanic");
  return mechanic ? mechanic->ResearchStationImageID() : "";
}

std::string ResearchEngineModel::AfterBuyText() const {
  // The number shown is one above the size of the unlock list at the time of the call: with 2
  // entries it reads 3.
  return TextOf("research-engine-success", UnlockList()->UnlockedData.Count() + 1);
}
Ref<SceneObject> ResearchEngineModel::GetPrefab() const { return Card("Engine"); }
Ref<SaveGameStringsVariable> ResearchEngineModel::UnlockList() const { return SaveGameExtension::GetUnlockedEngines(); }

// Engines raise no event with an id and leave no last researched entry, so listeners learn only
// that some engine was bought.
void ResearchEngineModel::TriggerBuyEvent() {
  ResearchExtension::GetBuyEvent()->Raise();
  ResearchExtension::GetBuyEngineEvent()->Raise();
}

}  // namespace gearlock
