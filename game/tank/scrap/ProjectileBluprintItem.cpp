#include "game/tank/scrap/ProjectileBluprintItem.h"

#include "engine/object/Describe.h"
#include "game/core/util/RandomItem.h"
#include "game/data/registry/ModifierExtension.h"
#include "game/gameplay/items/ItemResourceInstanceData.h"
#include "game/gameplay/items/ProjectileType.h"
#include "game/tank/scrap/ProjectileScrapController.h"
#include "game/tank/scrap/ScrapColorQueue.h"

namespace gearlock {

DESCRIBE(ProjectileBluprintItem) {}

namespace {

using BlueprintList = List<Shared<ProjectileBluprintItem>>;

List<int> ElementRecipe(const ProjectileType& element, const BlueprintList& others) {
  const int primary = element.primaryIngridient;
  List<int> candidates = element.secondaryIngridients;
  for (const Shared<ProjectileBluprintItem>& other : others) {
    List<int> rest = other->recipe;
    rest.Remove(primary);
    if (rest.Count() == 1) candidates.Remove(rest.First());
  }
  return {primary, candidates.IsEmpty() ? primary : RandomItem(candidates)};
}

List<int> RandomRecipe(const BlueprintList& others) {
  List<List<int>> all, unused;
  for (int first = 0; first < ProjectileScrapController::kTypeCount; ++first) {
    for (int second = first; second < ProjectileScrapController::kTypeCount; ++second) {
      const List<int> pair{first, second}, swapped{second, first};
      all.Add(pair);
      if (!others.Any([&](const auto& other) { return other->recipe == pair || other->recipe == swapped; }))
        unused.Add(pair);
    }
  }
  const List<List<int>>& choice = unused.IsEmpty() ? all : unused;
  return RandomItem(choice);
}

}  // namespace

ProjectileBluprintItem::ProjectileBluprintItem() = default;
ProjectileBluprintItem::~ProjectileBluprintItem() = default;

ProjectileBluprintItem::ProjectileBluprintItem(Shared<ItemResourceInstanceData> projectile,
                                               const BlueprintList& otherActiveBlueprint)
    : projectileInstance(projectile) {
  const Ref<ProjectileType> element = projectile->initialData->projectileType;
  const bool isRandom = !element || ModifierExtension::GetValueSum("Blueprint Recipe Random Color") > 0;
  recipe = isRandom ? RandomRecipe(otherActiveBlueprint) : ElementRecipe(*element, otherActiveBlueprint);
}

std::optional<List<int>> ProjectileBluprintItem::SlotsFilledBy(const List<QueuedScrap>& scraps) const {
  constexpr int kTaken = -2;  // no scrap has this type
  List<int> open = recipe, filled;
  for (const QueuedScrap& scrap : scraps) {
    const int slot = open.IndexOf(scrap.type);
    if (slot < 0) return {};
    open[slot] = kTaken;
    filled.Add(slot);
  }
  return filled;
}

}  // namespace gearlock
