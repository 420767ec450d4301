#pragma once
#include "game/core/Core.h"

namespace gearlock {

class PlayerDataVariable;

/// Whoever pressed for a question, where several play on one device. The others go on pressing what they pressed before
/// it, and must not answer.
class AskedPlayer {
 public:
  /// To be called when the question opens.
  void Remember();
  /// Whether the answer that is being given comes from another player's button.
  bool IsFriendsPress() const;

 private:
  Ref<PlayerDataVariable> _asked;  // none where one plays alone
};

}  // namespace gearlock
