#include "game/mainmenu/treasure/TreasureDrafting.h"

#include <optional>

#include "game/core/rules/GameplayEvent.h"
#include "game/core/util/SumRandom.h"
#include "game/data/definitions/UnlockableRewardDatabase.h"
#include "game/data/registry/SaveGameExtension.h"
#include "game/data/save/SaveGameStringsVariable.h"
#include "game/data/save/SaveGameTreasureVariable.h"

namespace gearlock {

namespace {

Ref<SaveGameStringsVariable> ListOf(ETrasureType type) {
  // clang-format off
  switch (type) {
    case ETrasureType::Projectile:  return SaveGameExtension::GetUnlockedProjectiles();
    case ETrasureType::Hero:        return SaveGameExtension::GetUnlockedHeroes();
    case ETrasureType::NPC:         return SaveGameExtension::GetUnlockedNPCs();
    case ETrasureType::Enemy:       return SaveGameExtension::GetUnlockedEnemies();
    case ETrasureType::MapPiece:    return SaveGameExtension::GetUnlockedMapPieces();
    case ETrasureType::EnginePiece: return SaveGameExtension::GetUnlockedEngineParts();
    case ETrasureType::Relic:       return SaveGameExtension::GetUnlockedRelics();
    case ETrasureType::Biome:       return SaveGameExtension::GetUnlockedBiomes();
    case ETrasureType::Engine:      return SaveGameExtension::GetUnlockedEngines();
    case ETrasureType::MapPattern:  return SaveGameExtension::GetUnlockedMapPattern();
    default:                        return {};
  }
  // clang-format on
}

/// What pieces of this type add up to.
std::optional<ETrasureType> WholeOf(ETrasureType piece) {
  if (piece == ETrasureType::MapPiece) return ETrasureType::Biome;
  if (piece == ETrasureType::EnginePiece) return ETrasureType::Engine;
  return std::nullopt;
}

}  // namespace

List<TreasureReward> TreasureDrafting::GetReward(int rewardCount, bool instantUnlock) {
  if (!_rewardDatabase) return {};
  List<TreasureReward> rewards = DrawFixed(rewardCount);
  rewards.AddRange(DrawRandom(rewardCount - rewards.Count(), rewards));

  List<TreasureReward> additionalRewards;
  for (const TreasureReward& reward : rewards) additionalRewards.AddRange(UnlockReward(reward, instantUnlock));
  rewards.AddRange(additionalRewards);
  SaveGameExtension::GetOpenedChests()->AddOpenedChest(_rewardDatabase->ID());
  return rewards;
}

bool TreasureDrafting::IsEmpty() const {
  const auto isLeft = [](const TreasureReward& reward) { return !CheckIsUnlocked(reward); };
  return !_rewardDatabase ||
         !(_rewardDatabase->FixedRewardList().Any(isLeft) || _rewardDatabase->RewardList().Any(isLeft));
}

List<TreasureReward> TreasureDrafting::DrawFixed(int count) const {
  const int openedTimes = SaveGameExtension::GetOpenedChests()->GetOpenedTimes(_rewardDatabase->ID());
  SumRandom<TreasureReward> pool;
  for (const FixedReward& reward : _rewardDatabase->FixedRewardList())
    if (!CheckIsUnlocked(reward) && reward._guaranteedOn <= openedTimes) pool.Add({reward, 1});
  return pool.Execute(count, true, false);
}

List<TreasureReward> TreasureDrafting::DrawRandom(int count, const List<TreasureReward>& drawn) const {
  SumRandom<TreasureReward> pool;
  for (const UnlockableReward& reward : _rewardDatabase->RewardList())
    if (!CheckIsUnlocked(reward) && !drawn.Contains(reward) && CheckIsFullfillRequirement(reward))
      pool.Add({reward, reward.Odd()});
  return pool.Execute(count, true, false);
}

bool TreasureDrafting::CheckIsUnlocked(const TreasureReward& reward) {
  const Ref<SaveGameStringsVariable> list = ListOf(reward.Type());
  return !list || list->IsUnlocked(reward.Name());
}

bool TreasureDrafting::CheckIsFullfillRequirement(const UnlockableReward& reward) {
  List<RequirementGroup> groups;
  for (const RewardRequirement& group : reward.ListRequirements()) groups.Add(group.Requirements);
  return GameplayEvent::IsMatch(groups);
}

List<TreasureReward> TreasureDrafting::UnlockReward(const TreasureReward& reward, bool instantUnlock) {
  const Ref<SaveGameStringsVariable> list = ListOf(reward.Type());
  if (!list) return {};
  const std::optional<ETrasureType> whole = WholeOf(reward.Type());
  const List<std::string> before = whole ? ListOf(*whole)->UnlockedData : List<std::string>();
  list->Unlock(reward.Name(), instantUnlock);
  if (!whole) return {};

  List<TreasureReward> completed;
  for (const std::string& id : ListOf(*whole)->UnlockedData)
    if (!before.Contains(id)) completed.Add({id, *whole});
  return completed;
}

void TreasureDrafting::ForceUnlockReward(const TreasureReward& reward) {
  if (!CheckIsUnlocked(reward)) UnlockReward(reward, true);
}

}  // namespace gearlock
