#include "game/worldmap/generation/WorldMapEnemyGenerator.h"

#include "game/core/util/RandomItem.h"
#include "game/data/definitions/TankVariable.h"
#include "game/data/registry/SaveGameExtension.h"
#include "game/data/registry/VariableGetter.h"
#include "game/data/save/SaveGameProgression.h"
#include "game/data/save/SaveGameStringsVariable.h"
#include "game/modifier/VariableModifiers.h"
#include "game/worldmap/generation/WorldMapEnemyFilter.h"

namespace gearlock {

static int CountNewRelics(const List<std::string>& ids) {
  return static_cast<int>(std::ranges::count_if(ids, [](const std::string& id) {
    return SaveGameExtension::GetUnlockedRelics()->IsUnlocked(id) &&
           !VariableGetter::GetAllyActiveModifier()->IsModifierActive(id);
  }));
}

static int CountUnlockedProjectiles(const List<std::string>& ids) {
  return static_cast<int>(std::ranges::count_if(
      ids, [](const std::string& id) { return SaveGameExtension::GetUnlockedProjectiles()->IsUnlocked(id); }));
}

Ref<TankVariable> WorldMapEnemyGenerator::TryGetRandomEnemy(bool isHard, bool isBoss, int section, int aiIndex,
                                                            const List<List<std::string>>& fights) {
  if (section < 0 || section >= _currentBiomes.Count()) return {};
  const WorldMapEnemyFilter::Tanks allowed = isBoss   ? WorldMapEnemyFilter::GetFilteredBoss(section, aiIndex)
                                             : isHard ? WorldMapEnemyFilter::GetFilteredHard(section)
                                                      : WorldMapEnemyFilter::GetFilteredNormal(section, aiIndex);
  WorldMapEnemyFilter::Tanks shortlist =
      WorldMapEnemyFilter::FilterEnemyByBiome(_currentBiomes[section], section, allowed);
  if (shortlist.IsEmpty()) return {};
  // Whoever can only be this one is nothing new at the section's end when the crew has met them on the way.
  WorldMapEnemyFilter::Tanks awaited = WorldMapEnemyFilter::GetFilteredBoss(section, aiIndex);
  if (isBoss || awaited.Count() > 1) awaited.Clear();

  const auto repeats = [&](const Ref<TankVariable>& tank) {
    int count = 0;
    for (const List<std::string>& road : fights)
      count += (!road.IsEmpty() && road.First() == tank->GetID()) + (std::ranges::count(road, tank->GetID()) > 1);
    return count;
  };
  const auto isAwaited = [&](const Ref<TankVariable>& tank) { return awaited.Contains(tank); };
  const auto timesUsed = [&](const Ref<TankVariable>& tank) { return std::ranges::count(_thisMissionUsedTanks, tank); };
  const auto fightsSince = [&](const Ref<TankVariable>& tank) {
    int least = SaveGameProgression::kLatestTanks;
    for (const List<std::string>& road : fights)
      if (const int index = road.IndexOf(tank->GetID()); index >= 0) least = std::min(least, index);
    return least;
  };
  const auto badness = [&](const Ref<TankVariable>& tank) {
    return std::tuple(repeats(tank), isAwaited(tank), timesUsed(tank), -fightsSince(tank));
  };
  const auto least = badness(*std::ranges::min_element(shortlist, {}, badness));
  shortlist.RemoveWhere([&](const Ref<TankVariable>& tank) { return badness(tank) > least; });
  return _thisMissionUsedTanks.Add(RandomItem(shortlist));
}

EnemyDrop WorldMapEnemyGenerator::GetDropType(const TankVariable& tank, bool isLastBoss, int rewardAddition,
                                              AllowedDrops allowed) {
  constexpr int kMostDrops = 2;
  const std::array<int, kKindCount> offered{allowed.projectile ? CountUnlockedProjectiles(tank.ProjectileDrops()) : 0,
                                            allowed.mod ? CountNewRelics(tank.ModDrops()) : 0,
                                            allowed.machine ? CountNewRelics(tank.MachineDrops()) : 0};
  EnemyDrop drop;
  if (rewardAddition > 0) {
    drop.modCount = std::min({kMostDrops, offered[kMod], rewardAddition});
    drop.projectileCount = std::min(kMostDrops - drop.modCount, offered[kProjectile]);
  } else if (!isLastBoss) {
    std::optional<Kind> rarest;
    for (const Kind kind : {kProjectile, kMod, kMachine})
      if (offered[kind] > 0 && (!rarest || _totalEnemyDrop[kind] < _totalEnemyDrop[*rarest])) rarest = kind;
    if (rarest) ++_totalEnemyDrop[*rarest];
    drop = {.modCount = rarest == kMod ? 1 : 0, .isMachine = rarest == kMachine};
  }
  if (drop.projectileCount + drop.modCount < 1) drop.projectileCount = 1;
  return drop;
}

}  // namespace gearlock
