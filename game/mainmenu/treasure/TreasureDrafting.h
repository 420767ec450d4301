#pragma once
#include "game/data/definitions/ChestRewards.h"
#include "game/data/definitions/TreasureReward.h"

namespace gearlock {

class UnlockableRewardDatabase;

/// Opens chests, and unlocks rewards in the saved list of their type. Players and gems have none, and always count as
/// unlocked.
class TreasureDrafting {
 public:
  explicit TreasureDrafting(Ref<UnlockableRewardDatabase> database = {}) : _rewardDatabase(database) {}
  void SetRewardDatabase(Ref<UnlockableRewardDatabase> database) { _rewardDatabase = database; }

  /// Draws and unlocks at most so many rewards. Biomes and engines that they complete follow at the end.
  List<TreasureReward> GetReward(int rewardCount, bool instantUnlock);
  /// Whether the players have found all that it can hold.
  bool IsEmpty() const;

  static bool CheckIsUnlocked(const TreasureReward& reward);
  static bool CheckIsFullfillRequirement(const UnlockableReward& reward);
  /// Without `instantUnlock` it can be used from the next playthrough on. Gives the biome or engine that it completes.
  static List<TreasureReward> UnlockReward(const TreasureReward& reward, bool instantUnlock);
  /// At once, unless it is unlocked already.
  static void ForceUnlockReward(const TreasureReward& reward);

 private:
  List<TreasureReward> DrawFixed(int count) const;
  List<TreasureReward> DrawRandom(int count, const List<TreasureReward>& drawn) const;

  Ref<UnlockableRewardDatabase> _rewardDatabase;
};

}  // namespace gearlock
