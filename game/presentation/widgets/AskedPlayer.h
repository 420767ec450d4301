#pragma once
#include "game/core/Core.h"

namespace gearlock {

class PlayerDataVariable;

/// Whoever pressed for a question, where several play on one device. The others go on pressing what they pressed before
/// it, and must not answer until they have had time to read it.
class AskedPlayer {
 public:
  /// To be called when the question opens.
  void Remember();
  /// Whether the answer that is being given comes from another player's button.
  bool IsFriendsPress() const;
  /// Whether it comes from another player before they can have read the question, or in a row of hasty presses before
  /// the others can have objected. To be asked once a press.
  bool IsUnreadPress();

 private:
  Ref<PlayerDataVariable> _asked;  // none where one plays alone
  float _since = 0;                // unscaled time
  float _lastTry = 0;
};

}  // namespace gearlock
