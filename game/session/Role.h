#pragma once
#include "engine/net/Player.h"

namespace gearlock {

/// This peer's part in the session. Single player runs without one.
class Role {
 public:
  /// A session exists, also for a host without clients.
  static bool IsConnected();
  /// A session exists and this peer is its host.
  static bool IsHost();
  /// Another peer decides, or did until its session ended. Then this stays until the menu opens.
  static bool IsClient();
  /// The run that is on belongs to another peer: its story, chest and ending do. From the map on until the menu opens,
  /// also when its session has ended before.
  static bool IsGuestOnRun();
  /// This peer decides: it is the host, or there is no session.
  static bool IsHostOrOffline() { return !IsClient(); }
  /// This peer's player. None without a session.
  static engine::PlayerRef LocalPlayer();
};

}  // namespace gearlock
