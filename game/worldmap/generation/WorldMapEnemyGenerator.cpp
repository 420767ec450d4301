/*
 * Draws the tank for an enemy event and decides what it drops. Tanks met earlier in the mission
 * are avoided while the shortlist offers others, and the kinds of drop are balanced by a running
 * count. Both records live in the generator, so one instance has to serve all sections of a
 * mission, and a new mission needs a new one.
 */
#include "game/worldmap/generation/WorldMapEnemyGenerator.h"

#include "game/core/util/RandomItem.h"
#include "game/data/definitions/TankVariable.h"
#include "game/data/registry/SaveGameExtension.h"
#include "game/data/registry/VariableGetter.h"
#include "game/data/save/SaveGameStringsVariable.h"
#include "game/modifier/VariableModifiers.h"
#include "game/worldmap/generation/WorldMapEnemyFilter.h"

namespace gearlock {

// Only relics that are unlocked and not already active count, so a tank whose relics are all in
// use offers none. Projectiles have no such second condition.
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

Ref<TankVariable> WorldMapEnemyGenerator::TryGetRandomEnemy(bool isHard, bool isBoss, int section, int aiIndex) {
  if (section < 0 || section >= _currentBiomes.Count()) return {};
  const WorldMapEnemyFilter::Tanks allowed = isBoss   ? WorldMapEnemyFilter::GetFilteredBoss(section, aiIndex)
                                             : isHard ? WorldMapEnemyFilter::GetFilteredHard(section)
                                                      : WorldMapEnemyFilter::GetFilteredNormal(section, aiIndex);
  const WorldMapEnemyFilter::Tanks shortlist =
      WorldMapEnemyFilter::FilterEnemyByBiome(_currentBiomes[section], section, allowed);
  if (shortlist.IsEmpty()) return {};
  // When every tank on the shortlist has been used, the draw falls back to the whole shortlist
  // rather than giving none.
  WorldMapEnemyFilter::Tanks unused = shortlist;
  unused.RemoveWhere([this](const Ref<TankVariable>& tank) { return _thisMissionUsedTanks.Contains(tank); });
  return _thisMissionUsedTanks.Add(RandomItem(unused.IsEmpty() ? shortlist : unused));
}

EnemyDrop WorldMapEnemyGenerator::GetDropType(const TankVariable& tank, bool isLastBoss, int rewardAddition,
                                              AllowedDrops allowed) {
  constexpr int kMostDrops = 2;
  // A kind that is not allowed counts as 0, which rules it out in both cases below.
  const std::array<int, kKindCount> offered{allowed.projectile ? CountUnlockedProjectiles(tank.ProjectileDrops()) : 0,
                                            allowed.mod ? CountNewRelics(tank.ModDrops()) : 0,
                                            allowed.machine ? CountNewRelics(tank.MachineDrops()) : 0};
  EnemyDrop drop;
  if (rewardAddition > 0) {
    // Modifiers come first and projectiles fill what is left of the two. With an addition of 1,
    // three modifiers and two projectiles on offer, the result is one of each; with an addition of
    // 2, it is two modifiers. The running totals stay untouched here.
    drop.modCount = std::min({kMostDrops, offered[kMod], rewardAddition});
    drop.projectileCount = std::min(kMostDrops - drop.modCount, offered[kProjectile]);
  } else if (!isLastBoss) {
    std::optional<Kind> rarest;
    // Ties go to the earlier kind. With all three on offer and totals at zero, successive enemies
    // give projectile, modifier, then machine.
    for (const Kind kind : {kProjectile, kMod, kMachine})
      if (offered[kind] > 0 && (!rarest || _totalEnemyDrop[kind] < _totalEnemyDrop[*rarest])) rarest = kind;
    if (rarest) ++_totalEnemyDrop[*rarest];
    drop = {.modCount = rarest == kMod ? 1 : 0, .isMachine = rarest == kMachine};
  }
  // Covers a drawn projectile, a last boss without an addition and a tank with nothing on offer. A
  // machine also comes with one projectile.
  if (drop.projectileCount + drop.modCount < 1) drop.projectileCount = 1;
  return drop;
}

}  // namespace gearlock
