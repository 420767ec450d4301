#pragma once
#include "game/worldmap/generation/WorldMapPCGData.h"

namespace gearlock {

class WorldMapPCGSetting;

/// What one node of a branch is to hold.
struct WorldMapNodeBranchInfo {
  WorldMapPCGNodeType type = WorldMapPCGNodeType::empty;
  int nodeDifficultyAddition = 0, nodeRewardAddition = 0;
};

/// Chooses what a branch holds, so that it is harder and richer than the part of the default route that it passes by.
class BranchPlanner {
 public:
  static constexpr int DIFFICULTY_VALUE_ENEMY = 2, DIFFICULTY_VALUE_ANGRY = 3;
  static constexpr int REWARD_VALUE_RELIC = 2, REWARD_VALUE_MECHANIC = 2, REWARD_VALUE_MERCHANT = 0,
                       REWARD_VALUE_COIN = 1;

  /// The branch has a node beside each of `bypassed`.
  static List<WorldMapNodeBranchInfo> Plan(const WorldMapPCGSetting& setting, WorldMapPCGNodeType atFork,
                                           const List<WorldMapPCGNodeType>& bypassed);

 private:
  BranchPlanner(const WorldMapPCGSetting& setting, int slotCount) : _setting(setting), _slotCount(slotCount) {}

  float ChanceOf(WorldMapPCGNodeType reward) const;
  List<WorldMapPCGNodeType> Permitted(List<WorldMapPCGNodeType> rewards) const;
  WorldMapPCGNodeType DrawReward() const;
  int FreeSlots() const { return _slotCount - _plan.Count(); }
  /// Any planned node that fits; null when none does.
  template <class Predicate>
  WorldMapNodeBranchInfo* PickPlanned(Predicate fits);

  void WeighBypassed(const List<WorldMapPCGNodeType>& bypassed);
  void PlanFirstReward();
  // These answer false when nothing more can be added.
  bool AddDifficulty();
  bool AddReward();

  const WorldMapPCGSetting& _setting;
  int _slotCount;
  List<WorldMapNodeBranchInfo> _plan;
  List<WorldMapPCGNodeType> _allowedRewards;
  int _hardEnemiesLeft = 0;
  int _missingDifficulty = 0, _missingReward = 0;
};

}  // namespace gearlock
