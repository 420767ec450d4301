#pragma once
#include "engine/net/NetworkBehaviour.h"
#include "engine/net/Replicated.h"
#include "game/core/Core.h"

namespace gearlock {

/// Keeps the tank's health on the map and between battles like the host's, whatever a guest's own relics make of it.
class RunHealthMirror : public NetworkBehaviour {
  ENGINE_CLASS(RunHealthMirror, NetworkBehaviour)

  void OnLateUpdate() override;

  Replicated<int> _maxHealth, _health;
};

}  // namespace gearlock
