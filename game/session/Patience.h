#pragma once
#include "engine/net/Player.h"
#include "game/core/Core.h"

namespace gearlock {

/// How long the crew waits for devices that load slowly. It is used up by whoever is late at every occasion, so that
/// nobody can hold up the others again and again by saying nothing.
class Patience {
 public:
  /// In each frame of a wait: whether to go on waiting for any of those who are missing. Only the host loses patience.
  static bool Holds(const List<PlayerRef>& missing);
  /// The next who joins may get the same id.
  static void Forget(PlayerRef player);
  /// With the session.
  static void Renew();
};

}  // namespace gearlock
