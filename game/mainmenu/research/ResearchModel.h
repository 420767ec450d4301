#pragma once
#include "game/core/ui/BaseModel.h"
#include "game/mainmenu/research/ResearchItemModel.h"

namespace gearlock {

/// What the research station shows during one stay at home: a few offers of each category, and what is researched.
class ResearchModel : public IBaseModel {
 public:
  using Items = List<Shared<ResearchItemModel>>;

  ResearchModel();

  /// Drawn once; the open offers come first, the cheapest of them first.
  Items GetItemFromCategory(const List<ResearchCategory>& categories);
  int GetUnseenCount(const List<ResearchCategory>& categories = {ResearchCategory::Projectile,
                                                                 ResearchCategory::Machine, ResearchCategory::Mod});
  static bool IsResearchOpenable();
  static bool IsExpeditionOpenable();

  Items DisplayedItems;  // all usable entries, in saved order

 private:
  Items Draw(ResearchCategory category) const;

  Map<ResearchCategory, Items> _cachedItemList;
};

}  // namespace gearlock
