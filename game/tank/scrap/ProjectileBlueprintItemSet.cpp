/*
 * Extends the runtime set of queued blueprints with removal by card and a list of all the recipes'
 * colours.
 */
#include "game/tank/scrap/ProjectileBlueprintItemSet.h"

#include "engine/object/Describe.h"
#include "game/gameplay/items/ItemResourceInstanceData.h"

namespace gearlock {

DESCRIBE(ProjectileBlueprintItemSet) {}

Ref<ProjectileBlueprintItemSet> ProjectileBlueprintItemSet::Create() { return AssetStore::Create<Self>(); }

void ProjectileBlueprintItemSet::RemoveItem(const Shared<ItemResourceInstanceData>& removedInstance) {
  // A card that isn't queued gives a negative index, and the set stays as it is.
  const int index =
      _items.FindIndex([&](const auto& blueprint) { return blueprint->projectileInstance == removedInstance; });
  if (index >= 0) RemoveItem(_items[index]);
}

List<int> ProjectileBlueprintItemSet::AllColors() const {
  List<int> colors;
  // A colour that several recipes use is listed once for each use.
  for (const Shared<ProjectileBluprintItem>& blueprint : _items) colors.AddRange(blueprint->recipe);
  return colors;
}

}  // namespace gearlock
