/*
 * Narrows candidate names down to the tanks that a section may field. Names pass the unlock filter
 * and are turned into tanks; the normal list and the unnamed boss list then lose tanks without an
 * AI at the asked index. The biome filter is a separate last step for the caller, which favours
 * tanks by the player's record of defeats and gained parts. Everything is read from the mission
 * and the save data, and nothing is kept here between calls.
 */
#include "game/worldmap/generation/WorldMapEnemyFilter.h"

#include "game/core/util/RandomItem.h"
#include "game/data/definitions/DropdownString.h"
#include "game/data/definitions/MissionBiome.h"
#include "game/data/definitions/MissionData.h"
#include "game/data/definitions/TankVariable.h"
#include "game/data/registry/SaveGameExtension.h"
#include "game/data/registry/StringsVariable.h"
#include "game/data/save/SaveGameStringsVariable.h"
#include "game/data/save/SaveGameTankDiscoveryVariable.h"

namespace gearlock {

using Tanks = WorldMapEnemyFilter::Tanks;

static constexpr int kShortlistLength = 8;

static Shared<MissionBiome> SectionAt(int index) { return MissionData::Current().GetMissionSectionData(index); }

static bool IsListedBy(const Shared<MissionBiome>& section, const std::string& id) {
  // A missing section lists nothing, so the result of SectionAt can be passed in unchecked.
  return section &&
         section->OverrideUnlockedEnemies().Any([&](const TankString& listed) { return listed.Value == id; });
}

static Shared<TankDiscoveryData> RecordOf(const Ref<TankVariable>& tank) {
  return SaveGameTankDiscoveryVariable::Get()->GetTankDiscoveryData(tank->GetID());
}

// True for 49 of 100 draws, so the tank already held has a slight edge.
static bool NewcomerWinsTie() { return Random::Current().Range(0, 100) >= 51; }

// Collects the tanks that tie for the lowest defeat count. Counts 3, 1, 1, 2 first hold the 3,
// drop it for the first 1, add the second and pass over the 2.
static Tanks LeastBeaten(const Tanks& tanks) {
  Tanks least;
  for (const Ref<TankVariable>& tank : tanks) {
    const int lead =
        least.IsEmpty() ? -1 : RecordOf(tank)->totalDefeatedCount - RecordOf(least.First())->totalDefeatedCount;
    if (lead > 0) continue;
    if (lead < 0) least.Clear();
    // Seven at most, which leaves one of the eight places for the tank nearest to being owned.
    // Further ties can only replace a random entry.
    if (least.Count() < kShortlistLength - 1)
      least.Add(tank);
    else if (NewcomerWinsTie())
      least[Random::Current().Range(0, least.Count())] = tank;
  }
  return least;
}

static Ref<TankVariable> NearestToBeingOwned(const Tanks& tanks) {
  Ref<TankVariable> nearest;
  for (const Ref<TankVariable>& tank : tanks) {
    if (RecordOf(tank)->IsTankObtained()) continue;
    // The first tank not yet obtained has a lead of 1 and is taken outright; later ones need more
    // gained parts, or a won tie.
    const int lead = nearest ? RecordOf(tank)->gainedPart.Count() - RecordOf(nearest)->gainedPart.Count() : 1;
    if (lead > 0 || (lead == 0 && NewcomerWinsTie())) nearest = tank;
  }
  return nearest;
}

Tanks WorldMapEnemyFilter::GetFilteredNormal(int section, int aiIndex) {
  return FilterEnemyByAI(aiIndex, GetTankData(FilterEnemyByUnlock(EnemyCandidates()->Values, section)));
}

Tanks WorldMapEnemyFilter::GetFilteredHard(int section) {
  // Hard tanks are not checked for an AI index, unlike the other two lists.
  return GetTankData(FilterEnemyByUnlock(HardCandidates()->Values, section));
}

Tanks WorldMapEnemyFilter::GetFilteredBoss(int section, int aiIndex) {
  // A named boss bypasses the unlock and AI filters. If its name is unknown, the list is empty.
  if (const Shared<MissionBiome> data = SectionAt(section); data && data->IsOverrideBoss())
    return GetTankData({data->OverrideBoss().Value});
  return FilterEnemyByAI(aiIndex, GetTankData(FilterEnemyByUnlock(BossCandidates()->Values, section)));
}

List<std::string> WorldMapEnemyFilter::FilterEnemyByUnlock(List<std::string> names, int section) {
  const Shared<MissionBiome> data = SectionAt(section);
  const bool takesUnlocked = !data || !data->IsOverrideUnlockedEnemiesExclusive();
  names.RemoveWhere([&](const std::string& name) {
    // Names listed by the section pass even when locked. Unlocked names pass too, unless the
    // section's list is exclusive.
    return !IsListedBy(data, name) && !(takesUnlocked && SaveGameExtension::GetUnlockedEnemies()->Exist(name));
  });
  return names;
}

Tanks WorldMapEnemyFilter::GetTankData(const List<std::string>& names) {
  Tanks tanks;
  for (const std::string& name : names)
    if (const Ref<TankVariable> tank = TankVariable::Get(name)) tanks.Add(tank);
  return tanks;
}

Tanks WorldMapEnemyFilter::FilterEnemyByAI(int aiIndex, Tanks tanks) {
  tanks.RemoveWhere([&](const Ref<TankVariable>& tank) { return !tank || !tank->GetTankAI(aiIndex); });
  return tanks;
}

Tanks WorldMapEnemyFilter::FilterEnemyByBiome(const std::string& biome, int section, const Tanks& tanks) {
  const Shared<MissionBiome> data = SectionAt(section);
  Tanks shortlist, matching;
  for (const Ref<TankVariable>& tank : tanks) {
    const bool isSectionsOwn = IsListedBy(data, tank->GetID()) || (data && data->OverrideBoss().Value == tank->GetID());
    // The section's own tanks enter whatever their biome and however many there are. One that is
    // also among the least beaten is added again below, which gives it two chances in a random
    // draw.
    if (isSectionsOwn) shortlist.Add(tank);
    if (isSectionsOwn || tank->ValidBiome().Contains(biome)) matching.Add(tank);
  }

  const Tanks leastBeaten = LeastBeaten(matching);
  shortlist.AddRange(leastBeaten);
  if (const Ref<TankVariable> nearest = NearestToBeingOwned(matching); nearest && !leastBeaten.Contains(nearest))
    shortlist.Add(nearest);

  matching.RemoveWhere([&](const Ref<TankVariable>& tank) { return shortlist.Contains(tank); });
  // Fills up to eight from the remaining matches. Each pick leaves the pool, so none is added
  // twice and the loop ends; a list already at eight or more stays as it is.
  while (shortlist.Count() < kShortlistLength && !matching.IsEmpty())
    matching.Remove(shortlist.Add(RandomItem(matching)));
  return shortlist;
}

}  // namespace gearlock
