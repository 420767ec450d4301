#pragma once
#include "engine/net/NetworkBehaviour.h"
#include "game/core/Core.h"

namespace gearlock {

// Level objects run on every peer by themselves. These two are for what peers must agree on.

/// A fact of a room that only the host can change, and that every peer acts on: a switch is down, a boss is beaten.
class SharedFlag : public NetworkBehaviour {
  ENGINE_CLASS(SharedFlag, NetworkBehaviour)

 public:
  /// A client's call does nothing.
  void Set(bool isSet);

 private:
  void OnUpdate() override;

  WiredEvent<> onSet, onCleared;

  Replicated<bool> IsSet;
  bool _isSet = false, _isShown = false;
};

/// Switches its object off on clients.
class HostOnly : public Component {
  ENGINE_CLASS(HostOnly, Component)

  void OnWake() override;
};

}  // namespace gearlock
