#pragma once
#include "game/core/observable/RuntimeSet.h"
#include "game/tank/scrap/ProjectileBluprintItem.h"

namespace gearlock {

class ProjectileBlueprintItemSet : public RuntimeSet<Shared<ProjectileBluprintItem>> {
  ENGINE_CLASS(ProjectileBlueprintItemSet, RuntimeSet)

 public:
  static Ref<ProjectileBlueprintItemSet> Create();

  using RuntimeSet::RemoveItem;
  /// The first blueprint of that projectile.
  void RemoveItem(const Shared<ItemResourceInstanceData>& removedInstance);
  /// The colours of all recipes, in the queue's order.
  List<int> AllColors() const;
};

}  // namespace gearlock
