#pragma once
#include "game/core/Core.h"

namespace gearlock {

class ItemResourceInstanceData;
struct QueuedScrap;

/// A projectile that the crew can make, and the two scrap colours that it takes.
class ProjectileBluprintItem : public Record {
  ENGINE_CLASS(ProjectileBluprintItem, Record)

 public:
  ProjectileBluprintItem();
  /// Chooses a recipe that none of the others has, where one is left. Of those it is one that takes as many of the
  /// wanted scrap types as any.
  ProjectileBluprintItem(Shared<ItemResourceInstanceData> projectile,
                         const List<Shared<ProjectileBluprintItem>>& otherActiveBlueprint,
                         const List<int>& wantedTypes = {});
  ~ProjectileBluprintItem() override;

  /// How many of the wanted types such a recipe could take.
  static int CountTakeable(const ItemResourceInstanceData& projectile,
                           const List<Shared<ProjectileBluprintItem>>& otherActiveBlueprint,
                           const List<int>& wantedTypes);

  /// The places in the recipe that the pieces take; none when a piece finds no place.
  std::optional<List<int>> SlotsFilledBy(const List<QueuedScrap>& scraps) const;
  /// Whether a piece of that type finds a place too, after those pieces.
  bool Takes(int scrapType, const List<QueuedScrap>& scraps) const;

  Shared<ItemResourceInstanceData> projectileInstance;
  List<int> recipe;
};

}  // namespace gearlock
