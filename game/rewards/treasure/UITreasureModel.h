#pragma once
#include "game/core/ui/BaseModel.h"
#include "game/data/definitions/TreasureReward.h"

namespace gearlock {

class UnlockableRewardDatabase;

struct BiomeData;
struct EngineData;

/// What a run leaves the players with: money for the bank, and things unlocked.
class UITreasureModel : public IBaseModel {
 public:
  struct RewardMoney {
    int defaultMoney = 0;  // of the run's purse
    int bonusMoney = 0;    // the mission's pay
  };

  RewardMoney GetRewardMoney(bool isLose) const;
  /// The mission's pay. A client knows what the host has told it.
  int WinBonus() const;
  void SetWinBonus(int money) { _winBonus = money; }

  Ref<UnlockableRewardDatabase> MissionReward() const;
  List<TreasureReward> MissionForcedReward() const;
  List<TreasureReward> MissionUnlockedBuyable() const;

  /// Unlocks them for use at once.
  void SetReward(const List<TreasureReward>& rewards);
  /// Draws from a chest. What it gives can be used from the next run on.
  void GetReward(Ref<UnlockableRewardDatabase> treasureDatabase, int tryRewardCount);
  static void UnlockBuyable(const List<TreasureReward>& buyables);

  static int GetUnlockedMapPiece(const BiomeData& biome);
  static int GetUnlockedEnginePiece(const EngineData& engine);

  List<TreasureReward> ObtainedReward;  // in the order in which they are shown

 private:
  static bool HasFought();

  int _winBonus = 0;
};

}  // namespace gearlock
