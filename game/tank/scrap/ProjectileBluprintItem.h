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
  /// Chooses a recipe that none of the others has, where one is left.
  ProjectileBluprintItem(Shared<ItemResourceInstanceData> projectile,
                         const List<Shared<ProjectileBluprintItem>>& otherActiveBlueprint);
  ~ProjectileBluprintItem() override;

  /// The places in the recipe that the pieces take; none when a piece finds no place.
  std::optional<List<int>> SlotsFilledBy(const List<QueuedScrap>& scraps) const;

  Shared<ItemResourceInstanceData> projectileInstance;
  List<int> recipe;
};

}  // namespace gearlock
