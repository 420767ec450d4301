#pragma once
#include "engine/net/NetworkBehaviour.h"
#include "game/core/Core.h"

namespace gearlock {

/// The host's authority over the lobby: who sits where, with which hero, and who is ready.
class RoomNetworkHandler : public NetworkBehaviour {
  ENGINE_CLASS(RoomNetworkHandler, NetworkBehaviour)

 public:
  /// Set while it is spawned.
  static inline GameLocal<Ref<RoomNetworkHandler>> Instance;

  // Host.
  int GetRandomAvailableCharacter();
  void ProcessPlayerJoin(PlayerRef player, int selectedChar);
  void ProcessPlayerLeft(PlayerRef player);
};

}  // namespace gearlock
