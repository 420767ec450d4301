#pragma once
#include "engine/net/NetworkBehaviour.h"
#include "game/core/Core.h"

namespace gearlock {

/// Keeps the tank's machines alike on every peer.
class MachineControllerNetwork : public NetworkBehaviour {
  ENGINE_CLASS(MachineControllerNetwork, NetworkBehaviour)

 public:
  /// The host tells where its charging stations stand, and which backgrounds show.
  void SetSyncMachines();
};

}  // namespace gearlock
