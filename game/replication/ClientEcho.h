#pragma once
#include "engine/net/NetworkBehaviour.h"
#include "game/core/Core.h"

// For what is seen or heard when a channel is raised that only the host raises. Neither raises it on the clients, where
// it would set rules in motion.

namespace gearlock {

/// Content wires a call of the host's to `Send`, and the clients' part to `_onClients`.
class ClientEcho : public NetworkBehaviour {
  ENGINE_CLASS(ClientEcho, NetworkBehaviour)

 public:
  /// Does nothing but on the host of a session.
  void Send(int value);

 private:
  void RPCEcho(int value);

  WiredEvent<int> _onClients;
};

/// Lets the clients hear the sounds that answer these channels on the host.
class SoundEcho : public NetworkBehaviour {
  ENGINE_CLASS(SoundEcho, NetworkBehaviour)

 private:
  void OnEnabled() override;
  void OnRelayed(std::string channelName);
  void RPCSound(int index);

  List<std::string> _channelNames;  // as the sounds' trigger lists have them
};

}  // namespace gearlock
