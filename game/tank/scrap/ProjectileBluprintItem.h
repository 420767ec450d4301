#pragma once
#include "game/core/Core.h"

namespace gearlock {

class ItemResourceInstanceData;

/// A projectile that the crew can make, and the two scrap colours that it takes.
class ProjectileBluprintItem : public Record {
  ENGINE_CLASS(ProjectileBluprintItem, Record)

 public:
  ProjectileBluprintItem();
  /// Chooses a recipe that none of the others has, where one is left.
  ProjectileBluprintItem(Shared<ItemResourceInstanceData> projectile,
                         const List<Shared<ProjectileBluprintItem>>& otherActiveBlueprint);
  ~ProjectileBluprintItem() override;

  Shared<ItemResourceInstanceData> projectileInstance;
  List<int> recipe;
};

}  // namespace gearlock
