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

using Recipe = List<int>;

List<Recipe> ElementRecipes(const ProjectileType& element, const BlueprintList& others) {
  const int primary = element.primaryIngridient;
  List<int> secondaries = element.secondaryIngridients;
  for (const Shared<ProjectileBluprintItem>& other : others) {
    Recipe rest = other->recipe;
    rest.Remove(primary);
    if (rest.Count() == 1) secondaries.Remove(rest.First());
  }
  if (secondaries.IsEmpty()) secondaries.Add(primary);
  List<Recipe> recipes;
  for (const int secondary : secondaries) recipes.Add({primary, secondary});
  return recipes;
}

List<Recipe> AnyRecipes(const BlueprintList& others) {
  List<Recipe> all, unused;
  for (int first = 0; first < ProjectileScrapController::kTypeCount; ++first) {
    for (int second = first; second < ProjectileScrapController::kTypeCount; ++second) {
      const Recipe pair{first, second}, swapped{second, first};
      all.Add(pair);
      if (!others.Any([&](const auto& other) { return other->recipe == pair || other->recipe == swapped; }))
        unused.Add(pair);
    }
  }
  return unused.IsEmpty() ? all : unused;
}

List<Recipe> PossibleRecipes(const ItemResourceInstanceData& projectile, const BlueprintList& others) {
  const Ref<ProjectileType> element = projectile.initialData->projectileType;
  const bool isRandom = !element || ModifierExtension::GetValueSum("Blueprint Recipe Random Color") > 0;
  return isRandom ? AnyRecipes(others) : ElementRecipes(*element, others);
}

int CountIn(const Recipe& recipe, const List<int>& wantedTypes) {
  return int(std::ranges::count_if(wantedTypes, [&](int type) { return recipe.Contains(type); }));
}

}  // namespace

ProjectileBluprintItem::ProjectileBluprintItem() = default;
ProjectileBluprintItem::~ProjectileBluprintItem() = default;

ProjectileBluprintItem::ProjectileBluprintItem(Shared<ItemResourceInstanceData> projectile,
                                               const BlueprintList& otherActiveBlueprint, const List<int>& wantedTypes)
    : projectileInstance(projectile) {
  const int most = CountTakeable(*projectile, otherActiveBlueprint, wantedTypes);
  List<Recipe> recipes = PossibleRecipes(*projectile, otherActiveBlueprint);
  recipes.RemoveWhere([&](const Recipe& each) { return CountIn(each, wantedTypes) < most; });
  recipe = RandomItem(recipes);
}

int ProjectileBluprintItem::CountTakeable(const ItemResourceInstanceData& projectile,
                                          const BlueprintList& otherActiveBlueprint, const List<int>& wantedTypes) {
  int most = 0;
  if (wantedTypes.IsEmpty()) return most;
  for (const Recipe& each : PossibleRecipes(projectile, otherActiveBlueprint))
    most = std::max(most, CountIn(each, wantedTypes));
  return most;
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

bool ProjectileBluprintItem::Takes(int scrapType, const List<QueuedScrap>& scraps) const {
  const auto needs = [&](int type) { return std::ranges::count(recipe, type); };
  const auto has = [&](int type) { return std::ranges::count(scraps, type, &QueuedScrap::type); };
  return has(scrapType) < needs(scrapType) &&
         !scraps.Any([&](const QueuedScrap& scrap) { return has(scrap.type) > needs(scrap.type); });
}

}  // namespace gearlock
