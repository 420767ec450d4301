#pragma once
#include "engine/net/Player.h"
#include "game/core/Core.h"

namespace gearlock {

/// Who plays whom in a session. Every peer learns it in the lobby, and as the heroes come aboard.
class SessionCrew {
 public:
  static void Remember(PlayerRef player, std::string hero);
  /// The next who joins may get the same id.
  static void Forget(PlayerRef player);
  /// The session is over.
  static void ForgetAll();
  /// Of those who are still there, in the same order on every peer. Empty without a session.
  static List<std::string> Heroes();
};

}  // namespace gearlock
