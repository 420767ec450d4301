#pragma once
#include "engine/net/Player.h"
#include "game/core/Core.h"

namespace gearlock {

/// Who plays whom in a session, for the screens after a battle. Every peer learns it as the heroes come aboard.
class SessionCrew {
 public:
  static void Remember(PlayerRef player, std::string hero);
  /// Of those who are still there, in the same order on every peer. Empty without a session.
  static List<std::string> Heroes();
};

}  // namespace gearlock
