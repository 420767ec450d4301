/*
 * Chooses which offers the research station shows and tells whether the station and the expedition
 * are open. The constructor wraps every usable saved entry; the first request for a category draws
 * its offers and caches them, so later requests show the same ones. The cached lists share their
 * item models, so seen and unlocked states stay current without a new draw.
 */
#include "game/mainmenu/research/ResearchModel.h"

#include "game/core/rules/GameplayEvent.h"
#include "game/core/rules/ScriptableRules.h"
#include "game/core/util/RandomItem.h"
#include "game/core/util/SumRandom.h"
#include "game/data/registry/ResearchExtension.h"
#include "game/data/save/SaveGameShopVariable.h"

namespace gearlock {

using Items = ResearchModel::Items;

/// Those that the player has never seen are likelier.
static Shared<ResearchItemModel> DrawOfTier(const Items& candidates, int tier) {
  // The pool holds indexes into candidates. An unseen item's chance is multiplied by the offer
  // limit: with a chance of 0.2 and a limit of 3 it weighs 0.6, a seen one 0.2. The tier must
  // occur among the candidates, or nothing could be drawn.
  SumRandom<int> pool;
  for (int i = 0; i < candidates.Count(); ++i) {
    const ResearchItemModel& item = *candidates[i];
    if (item.GetTier() == tier)
      pool.Add({i, item.GetDisplayChance() * (item.Seen() ? 1 : ResearchExtension::GetItemMaxCount())});
  }
  return candidates[pool.Execute(1, false, false).First()];
}

ResearchModel::ResearchModel() {
  for (const Shared<ShopItem>& entry : SaveGameShopVariable::Get()->Values)
    if (const Shared<ResearchItemModel> item = ResearchItemModel::Create(entry)) DisplayedItems.Add(item);
}

Items ResearchModel::GetItemFromCategory(const List<ResearchCategory>& categories) {
  Items items;
  for (const ResearchCategory category : categories) {
    // Asking for a count or a list is what triggers the draw; from then on the category is fixed
    // for this model.
    if (!_cachedItemList.Contains(category)) _cachedItemList.Add(category, Draw(category));
    items.AddRange(_cachedItemList[category]);
  }
  // Sorted on every call and on a copy, so an item bought since the last call moves behind the
  // open offers.
  items.Sort([](const auto& a, const auto& b) {
    return a->Unlocked() != b->Unlocked() ? b->Unlocked() : a->Price() < b->Price();
  });
  return items;
}

/// Offers whose timer runs stay. Free places go to tiers that aren't on display yet, then to any.
Items ResearchModel::Draw(ResearchCategory category) const {
  Items shown, candidates, unlocked;
  for (const Shared<ResearchItemModel>& item : DisplayedItems)
    if (item->Category() == category) (item->Unlocked() ? unlocked : item->Timer() > 0 ? shown : candidates).Add(item);

  List<int> tiers;
  for (const Shared<ResearchItemModel>& item : candidates)
    if (!tiers.Contains(item->GetTier())) tiers.Add(item->GetTier());
  // With tier 1 on display and candidates of tiers 1 and 2, only tier 2 remains, so the next place
  // goes to it; after that any candidate may come.
  for (const Shared<ResearchItemModel>& item : shown) tiers.Remove(item->GetTier());

  // Unlocked items take up no place, and running offers stay even if they already exceed the
  // limit.
  while (shown.Count() < ResearchExtension::GetItemMaxCount() && !candidates.IsEmpty()) {
    const Shared<ResearchItemModel> taken =
        tiers.IsEmpty() ? RandomItem(candidates) : DrawOfTier(candidates, RandomItem(tiers));
    tiers.Remove(taken->GetTier());
    candidates.Remove(taken);
    shown.Add(taken);
  }
  shown.AddRange(unlocked);
  return shown;
}

int ResearchModel::GetUnseenCount(const List<ResearchCategory>& categories) {
  int count = 0;
  // Unlocked items count as well if they were never marked as seen.
  for (const Shared<ResearchItemModel>& item : GetItemFromCategory(categories))
    if (!item->Seen()) ++count;
  return count;
}

bool ResearchModel::IsResearchOpenable() {
  // An open expedition opens the station too, even if its own rule isn't met.
  return GameplayEvent::IsMatch(ResearchExtension::GetResearchUnlockRule()->Requirements()) || IsExpeditionOpenable();
}

bool ResearchModel::IsExpeditionOpenable() {
  return GameplayEvent::IsMatch(ResearchExtension::GetExpeditionUnlockRule()->Requirements());
}

}  // namespace gearlock
