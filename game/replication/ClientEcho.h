#pragma once
#include "engine/net/NetworkBehaviour.h"
#include "engine/net/PlayerAllowances.h"
#include "game/core/Core.h"

// For what is seen or heard when a channel is raised that only the host raises. Neither raises it on the clients by
// itself, where it could set rules in motion. Content may, where all that listens is to be seen or heard.

namespace gearlock {

/// Content wires a call of the host's to `Send` or `SendFlag`, and the clients' part to `_onClients` or
/// `_onClientsFlag`.
class ClientEcho : public NetworkBehaviour {
  ENGINE_CLASS(ClientEcho, NetworkBehaviour)

 public:
  /// Does nothing but on the host of a session.
  void Send(int value);
  void SendFlag(bool value) { Send(value); }

 private:
  void RPCEcho(int value);

  WiredEvent<int> _onClients;
  WiredEvent<bool> _onClientsFlag;
};

/// Lets the others hear the sounds that answer these channels on one device.
class SoundEcho : public NetworkBehaviour {
  ENGINE_CLASS(SoundEcho, NetworkBehaviour)

 private:
  void OnEnabled() override;
  void OnRelayed(std::string channelName);
  void RPCSound(int index);
  void RPCPlayersSound(int index);

  // As the sounds' trigger lists have them.
  List<std::string> _channelNames;         // told by the host alone
  List<std::string> _playersChannelNames;  // told by whoever does it; in both lists, what the host does for guests too

  engine::PlayerAllowances _heardOf{5, 10};  // more than hands can throw
};

}  // namespace gearlock
