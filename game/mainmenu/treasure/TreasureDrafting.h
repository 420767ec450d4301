#pragma once
#include "game/data/definitions/TreasureReward.h"

namespace gearlock {

/// Unlocks rewards in the saved list of their type. Players and gems have none, and always count as unlocked.
/// Unfinished: it doesn't draw rewards yet.
class TreasureDrafting {
 public:
  static bool CheckIsUnlocked(const TreasureReward& reward);
  /// Without `instantUnlock` it can be used from the next playthrough on.
  static void UnlockReward(const TreasureReward& reward, bool instantUnlock);
  /// At once, unless it is unlocked already.
  static void ForceUnlockReward(const TreasureReward& reward);
};

}  // namespace gearlock
