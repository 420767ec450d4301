/*
 * Holds the content of a treasure chest as two separate lists, and gives access to the global
 * chest by its asset path.
 */
#pragma once
#include "game/core/AssetPath.h"
#include "game/data/definitions/ChestRewards.h"

namespace gearlock {

/// What one treasure chest holds.
class UnlockableRewardDatabase : public DataAsset {
  ENGINE_CLASS(UnlockableRewardDatabase, DataAsset)

 public:
  ASSET(UnlockableRewardDatabase, GetGlobalTreasure, "Variable/Treasure/Treasure_Global");

  /// Under which its openings are counted.
  const std::string& ID() const { return Asset::Name(); }
  // Hides Asset::Name(), so ID() has to name the base class: unqualified, it would return
  // _chestName.
  const std::string& Name() const { return _chestName; }
  const List<UnlockableReward>& RewardList() const { return _rewardList; }
  const List<FixedReward>& FixedRewardList() const { return _fixedRewardList; }
  // Counts entries, not amounts: 5 rewards and 2 fixed ones give 7.
  int TotalTreasure() const { return _rewardList.Count() + _fixedRewardList.Count(); }

 private:
  std::string _chestName;
  List<UnlockableReward> _rewardList;
  List<FixedReward> _fixedRewardList;
};

}  // namespace gearlock
