/*
 * Plans the nodes of a branch so that it roughly matches the stretch of road it bypasses in danger
 * and reward. Plan adds up what the bypassed nodes were worth, places one reward, covers the
 * missing difficulty with enemies and then the missing reward. The steps share the plan, both
 * missing amounts, the strong enemies left and the allowed rewards, so their order matters:
 * enemies take free slots before further rewards do.
 */
#include "game/worldmap/generation/BranchPlanner.h"

#include "game/core/util/RandomItem.h"
#include "game/worldmap/generation/WorldMapPCGSetting.h"

namespace gearlock {

using NodeType = WorldMapPCGNodeType;

static int RewardOf(NodeType type) {
  switch (type) {
    case NodeType::relic:
      return BranchPlanner::REWARD_VALUE_RELIC;
    case NodeType::mechanic:
      return BranchPlanner::REWARD_VALUE_MECHANIC;
    case NodeType::merchant:
      return BranchPlanner::REWARD_VALUE_MERCHANT;
    case NodeType::coin:
      return BranchPlanner::REWARD_VALUE_COIN;
    default:
      return 0;
  }
}

List<WorldMapNodeBranchInfo> BranchPlanner::Plan(const WorldMapPCGSetting& setting, NodeType atFork,
                                                 const List<NodeType>& bypassed) {
  constexpr int kMostHardEnemies = 10;
  BranchPlanner planner(setting, bypassed.Count());
  planner._allowedRewards =
      planner.Permitted({NodeType::merchant, NodeType::mechanic, NodeType::relic, NodeType::coin});
  // Keeps the first reward different from what the fork and the bypassed stretch offer. The list
  // may end up empty.
  planner._allowedRewards.RemoveWhere([&](NodeType type) { return type == atFork || bypassed.Contains(type); });
  // A reference, so the loop below raises the planner's own count. Each success makes the next
  // roll harder or easier along the curve: with 2 granted, the chance is read at 3. The first
  // failure ends it.
  int& hard = planner._hardEnemiesLeft;
  while (hard < kMostHardEnemies && Random::Current().Unit() < setting.hardEnemySpawnChance.Evaluate(hard + 1.0f))
    ++hard;

  planner.WeighBypassed(bypassed);
  planner.PlanFirstReward();
  // AddDifficulty returns false when no slot, no weak enemy to harden and no strong enemy below
  // its limit is left, so the loop ends even if difficulty is still missing.
  while (planner._missingDifficulty > 0 && planner.AddDifficulty()) {
  }
  while (planner._missingReward > 0 && planner.AddReward()) {
  }
  return planner._plan;
}

// Whatever isn't named gets the chance of a coin, so pass only reward types.
float BranchPlanner::ChanceOf(NodeType reward) const {
  switch (reward) {
    case NodeType::merchant:
      return _setting.merchantChanceOnBranch;
    case NodeType::mechanic:
      return _setting.mechanicChanceOnBranch;
    case NodeType::relic:
      return _setting.relicChancOnBranch;
    default:
      return _setting.coinChanceOnBranch;
  }
}

List<NodeType> BranchPlanner::Permitted(List<NodeType> rewards) const {
  rewards.RemoveWhere([this](NodeType reward) { return ChanceOf(reward) <= 0; });
  return rewards;
}

template <class Predicate>
WorldMapNodeBranchInfo* BranchPlanner::PickPlanned(Predicate fits) {
  // Holds pointers into the plan, so that callers change the planned slot itself. They get null
  // when nothing fits.
  List<WorldMapNodeBranchInfo*> fitting;
  for (WorldMapNodeBranchInfo& slot : _plan)
    if (fits(slot)) fitting.Add(&slot);
  return fitting.IsEmpty() ? nullptr : RandomItem(fitting);
}

void BranchPlanner::WeighBypassed(const List<NodeType>& bypassed) {
  _missingDifficulty = _setting.difficultyAdditionForBranchFromSafe;
  _missingReward = _setting.rewardAdditionForBranchFromSafe;
  for (const NodeType type : bypassed) {
    _missingReward += RewardOf(type);
    if (type == NodeType::enemyWeak) _missingDifficulty += DIFFICULTY_VALUE_ENEMY;
    if (type == NodeType::enemyStrong) {
      _missingDifficulty += DIFFICULTY_VALUE_ANGRY;
      // A strong enemy on the bypassed road uses up one of the branch's. The count may fall below
      // zero, which later tests treat like zero.
      --_hardEnemiesLeft;
    }
  }
}

void BranchPlanner::PlanFirstReward() {
  if (_allowedRewards.IsEmpty()) return;
  const NodeType reward = RandomItem(_allowedRewards);
  _allowedRewards.Remove(reward);
  _plan.Add({reward});
  // A coin as first reward is a bonus: the missing reward stays whole for AddReward to fill.
  if (reward != NodeType::coin) _missingReward -= RewardOf(reward);
}

bool BranchPlanner::AddDifficulty() {
  // A weak enemy will do while strong ones alone would need fewer slots than are free. If a strong
  // one counted 2 and 4 were missing, 3 free slots would take a weak enemy and 2 a strong one.
  if (FreeSlots() > 0 && (_hardEnemiesLeft < 1 || _missingDifficulty / DIFFICULTY_VALUE_ANGRY < FreeSlots())) {
    _plan.Add({NodeType::enemyWeak});
    _missingDifficulty -= DIFFICULTY_VALUE_ENEMY;
    return true;
  }

  WorldMapNodeBranchInfo* hardened = nullptr;
  if (FreeSlots() > 0) {
    hardened = &_plan.Add({});
    _missingDifficulty -= DIFFICULTY_VALUE_ENEMY;
  } else if (_hardEnemiesLeft > 0) {
    hardened = PickPlanned([](const auto& slot) { return slot.type == NodeType::enemyWeak; });
  }
  if (hardened) {
    *hardened = {NodeType::enemyStrong, 1, 1};
    // Only the difference is charged, as the weak value was taken off when the slot was filled,
    // whether just above or in an earlier call.
    _missingDifficulty -= DIFFICULTY_VALUE_ANGRY - DIFFICULTY_VALUE_ENEMY;
    --_hardEnemiesLeft;
    --_missingReward;
    return true;
  }

  // With no slot to fill or harden, a strong enemy is raised instead, from 1 to 2 at most.
  auto* hard = PickPlanned(
      [](const auto& slot) { return slot.type == NodeType::enemyStrong && slot.nodeDifficultyAddition <= 1; });
  if (!hard) return false;
  ++hard->nodeDifficultyAddition;
  --_missingDifficulty;
  return true;
}

// A draw weighted by chance. With chances 3 and 1, a drawn 3.5 falls to 0.5 and then to -0.5,
// which picks the second. The relic at the end covers an empty list and rounding.
NodeType BranchPlanner::DrawReward() const {
  const List<NodeType> candidates =
      _allowedRewards.IsEmpty() ? Permitted({NodeType::coin, NodeType::relic, NodeType::merchant, NodeType::mechanic})
                                : _allowedRewards;
  float total = 0;
  for (const NodeType reward : candidates) total += ChanceOf(reward);
  float drawn = Random::Current().Range(0.0f, total);
  for (const NodeType reward : candidates) {
    drawn -= ChanceOf(reward);
    if (drawn < 0) return reward;
  }
  return NodeType::relic;
}

bool BranchPlanner::AddReward() {
  if (FreeSlots() > 0) {
    const NodeType reward = DrawReward();
    // Each allowed type is drawn once. When they run out, DrawReward turns to all permitted types,
    // and repeats become possible.
    _allowedRewards.Remove(reward);
    _plan.Add({reward});
    _missingReward -= RewardOf(reward);
    return true;
  }
  // With the slots full, strong enemies carry the rest, each up to an addition of 3.
  auto* hard =
      PickPlanned([](const auto& slot) { return slot.type == NodeType::enemyStrong && slot.nodeRewardAddition <= 2; });
  if (!hard) return false;
  ++hard->nodeRewardAddition;
  --_missingReward;
  return true;
}

}  // namespace gearlock
