/*
 * Keeps the places of a stage and picks among them at random. The picks use the shared set
 * queries, which skip destroyed members and yield null or an empty list when none is left.
 */
#include "game/data/registry/PrefabReplacerSet.h"

#include "engine/object/Describe.h"
#include "game/data/registry/SetQueries.h"
#include "game/stage/StageMarkers.h"

namespace gearlock {

namespace {

constexpr int kLowestPriority = -99999;  // places below it are never chosen

}  // namespace

DESCRIBE(PrefabReplacerSet) {}

void PrefabReplacerSet::Add(Ref<StagePrefabReplacer> replacer) {
  if (members::AddOnce(items, replacer)) OnValueChange();
}

void PrefabReplacerSet::Remove(Ref<StagePrefabReplacer> replacer) {
  if (items.Remove(replacer)) OnValueChange();
}

List<Ref<StagePrefabReplacer>> PrefabReplacerSet::GetArray() const { return members::Living(items); }

Ref<StagePrefabReplacer> PrefabReplacerSet::GetRandomObject() const { return members::PickOne(items); }

List<Ref<StagePrefabReplacer>> PrefabReplacerSet::GetRandomObject(int num) const {
  return members::PickSeveral(items, num);
}

Ref<StagePrefabReplacer> PrefabReplacerSet::GetObjectWithSize(const Vector2Int& size) const {
  // Sizes must match exactly: a place of 2 by 1 isn't taken for 1 by 2.
  const auto fitting =
      members::Where(items, [&](const StagePrefabReplacer& place) { return place.prefabSize == size; });
  int best = kLowestPriority;
  // Priority comes before chance: of 5, 5 and 2, one of the two fives is drawn. When nothing fits,
  // the draw below gives null.
  for (const Ref<StagePrefabReplacer>& place : fitting) best = std::max(best, place->priority);
  return members::PickOne(
      members::Where(fitting, [&](const StagePrefabReplacer& place) { return place.priority == best; }));
}

}  // namespace gearlock
