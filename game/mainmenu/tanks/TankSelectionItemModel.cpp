/*
 * Builds the lists of things that a tank brings to a run and lets the merchant's offers move in
 * and out of the relic basket. LoadoutOf picks the source for a category: the tank's data, the
 * basket or the latest research. Each entry wraps a projectile or a relic behind one interface, so
 * a list can be shown without telling them apart. Offers keep no selected state of their own but
 * ask the basket each time.
 */
#include "game/mainmenu/tanks/TankSelectionItemModel.h"

#include "game/core/events/GameEvent.h"
#include "game/data/definitions/RelicDatabase.h"
#include "game/data/registry/ProjectileExtension.h"
#include "game/data/save/SaveGameProgression.h"
#include "game/gameplay/items/ItemResourceData.h"
#include "game/mainmenu/tanks/RelicBasket.h"
#include "game/modifier/ModifierData.h"

namespace gearlock {

namespace {

using Loadout = List<Shared<TankSelectionItemModel>>;

// A null projectile still makes an entry, since the model's constructor puts the default one in
// its place.
Loadout Projectiles(const List<Ref<ItemResourceData>>& projectiles) {
  Loadout items;
  for (const Ref<ItemResourceData>& projectile : projectiles) items.Add(Make<TankSelectionProjectileModel>(projectile));
  return items;
}

// Ids that the database doesn't know and hidden relics are left out, so the list can be shorter
// than TankMODs.
Loadout OwnRelics(const TankVariable& tank) {
  Loadout items;
  for (const std::string& id : tank.TankMODs())
    if (const auto relic = RelicDatabase::FindModifier(id); relic && !relic->IsHidden())
      items.Add(Make<TankSelectionRelicModel>(relic, true));
  return items;
}

Loadout BasketRelics(const TankVariable& tank) {
  Loadout items;
  for (const std::string& id : RelicBasket::Ids().Values)
    if (const auto relic = RelicDatabase::FindModifier(id))
      items.Add(Make<TankSelectionMerchantItemModel>(relic, tank));
  return items;
}

// Gives one entry or none. A relic that isn't found ends in the empty list, so First is reached
// only with an entry in place.
Loadout ResearchBonus(bool isRelic) {
  const ProgressionData& progress = SaveGameProgression::Get()->Data();
  const std::string id = (isRelic ? progress.LastResearchedRelic : progress.LastResearchedProjectile).value_or("");
  if (id.empty() || (isRelic && !RelicDatabase::FindModifier(id))) return {};
  Loadout items = isRelic ? Loadout{Make<TankSelectionRelicModel>(RelicDatabase::FindModifier(id), false)}
                          : Projectiles({ProjectileExtension::GetProjectile(id)});
  items.First()->IsFromResearch = true;
  return items;
}

}  // namespace

Loadout TankSelectionItemModel::LoadoutOf(const TankVariable& tank, ETankSelectionItemCategory category) {
  using enum ETankSelectionItemCategory;
  switch (category) {
    case Projectile:
      return Projectiles(tank.PlayerStartingProjectiles);
    case Weakness:
      return Projectiles(tank.GetWeaknesses());
    case Resistance:
      return Projectiles(tank.GetImmunities());
    case Relic:
      return OwnRelics(tank);
    case Machine:
      return tank.TankMachine() ? Loadout{Make<TankSelectionRelicModel>(tank.TankMachine(), true)} : Loadout();
    case MerchantRelic:
      return BasketRelics(tank);
    case BonusProjectile:
      return ResearchBonus(false);
    case BonusRelic:
      return ResearchBonus(true);
  }
  return {};
}

TankSelectionProjectileModel::TankSelectionProjectileModel(Ref<ItemResourceData> projectile)
    : Data(projectile ? projectile : ProjectileExtension::GetDefaultProjectile()) {}

std::string TankSelectionProjectileModel::GetName() const { return Data->GetName(); }
std::string TankSelectionProjectileModel::GetDescription() const { return Data->GetDescription(); }
std::string TankSelectionProjectileModel::GetIconID() const { return Data->TankSpriteName; }

Ref<SceneObject> TankSelectionProjectileModel::GetItemDetailPrefab() const {
  ASSET(SceneObject, Template, "/UI/Tank Selection/Prefab_TankSelection_Detail_Projectile");
  return Template();
}

std::string TankSelectionRelicModel::GetName() const { return Modifier->ModifierName(); }
std::string TankSelectionRelicModel::GetDescription() const { return Modifier->ModifierDescription(); }
std::string TankSelectionRelicModel::GetIconID() const { return Modifier->iconName; }
int TankSelectionRelicModel::GetPrice() const { return Modifier->StartingMissionPrice(); }

Ref<SceneObject> TankSelectionRelicModel::GetItemDetailPrefab() const {
  ASSET(SceneObject, Template, "/UI/Tank Selection/Prefab_TankSelection_Detail_Relic");
  return Template();
}

// Without a researched relic the optional is empty and equals no id, so only the tank's own relics
// count. Both fields are written each time, so a check with a different tank clears an old
// conflict.
void TankSelectionRelicModel::CheckConflict(const TankVariable& tank) {
  Conflict = tank.TankMODs().Contains(Modifier->ID()) ||
             SaveGameProgression::Get()->Data().LastResearchedRelic == Modifier->ID();  // it comes along for free
  ExtraDescription = Conflict ? "tankSelection-hasmoderror" : "";
}

TankSelectionMerchantItemModel::TankSelectionMerchantItemModel(Ref<ModifierData> modifier,
                                                               const TankVariable& currentTank)
    : TankSelectionRelicModel(modifier, false) {
  // The result holds for this tank only. After a change of tank the offer has to be checked again.
  CheckConflict(currentTank);
}

bool TankSelectionMerchantItemModel::Selected() const { return RelicBasket::Ids().Exist(Modifier->ID()); }
bool TankSelectionMerchantItemModel::IsBuyable() const { return RelicBasket::MoneyLeft() >= GetPrice(); }

// Selected comes first because a pick has already lowered MoneyLeft. With 100 in stock and a relic
// for 60 in the basket, 40 is left: IsBuyable says no, yet the relic can be put back. A second one
// for 40 still fits.
bool TankSelectionMerchantItemModel::Selectable() const {
  return Selected() || (RelicBasket::Count() < RelicBasket::Max_Mod && IsBuyable());
}

// Neither the limit nor the money is tested here, so call it only when Selectable says yes. The
// trigger is raised before the basket changes.
void TankSelectionMerchantItemModel::ToggleSelected() {
  if (Selected()) {
    ModRemovedTrigger()->Raise();
    RelicBasket::Ids().Remove(Modifier->ID());
  } else {
    ModAddedTrigger()->Raise();
    RelicBasket::Ids().Add(Modifier->ID());
  }
}

}  // namespace gearlock
