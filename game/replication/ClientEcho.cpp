/*
 * Passes what happens on the host to the clients, and some sounds from any player to the rest. A
 * value goes out as a number, a flag as 0 or 1, and the receiver raises both events from it.
 * Sounds travel as an index into a name list, so the peers' lists must agree in order.
 */
#include "game/replication/ClientEcho.h"

#include "engine/net/Describe.h"
#include "game/core/events/GameEvent.h"
#include "game/presentation/sound/AudioEventHandler.h"
#include "game/session/Role.h"

namespace gearlock {

DESCRIBE(ClientEcho) {
  FIELDS(_onClients, _onClientsFlag);
  OPERATIONS(Send, SendFlag);
  REMOTE(RPCEcho, Host, Clients);
}

void ClientEcho::Send(int value) {
  if (HasStateAuthority()) RPCEcho(value);
}

void ClientEcho::RPCEcho(int value) {
  REMOTE_CALL(RPCEcho, value);
  _onClients(value);
  _onClientsFlag(value != 0);
}

DESCRIBE(SoundEcho) {
  FIELDS(_channelNames, _playersChannelNames);
  REMOTE(RPCSound, Host, Clients);
  REMOTE(RPCPlayersSound, Anyone, Everyone);
}

void SoundEcho::OnEnabled() { WhileEnabled(GameEventRelayer::OnRelay(), {this, &Self::OnRelayed}); }

void SoundEcho::OnRelayed(std::string channelName) {
  // A name in both lists goes out once: the host returns from the first, and a client fails the
  // authority check and falls to the second.
  if (const int index = _channelNames.IndexOf(channelName); index >= 0 && HasStateAuthority()) return RPCSound(index);
  if (const int index = _playersChannelNames.IndexOf(channelName); index >= 0 && IsSpawned()) RPCPlayersSound(index);
}

static void Sound(const List<std::string>& channelNames, int index) {
  const Ref<AudioEventHandler> sounds = AudioEventHandler::Current();
  if (sounds && index >= 0 && index < channelNames.Count()) sounds->OnEventRaised(channelNames[index]);
}

void SoundEcho::RPCSound(int index) {
  REMOTE_CALL(RPCSound, index);
  Sound(_channelNames, index);
}

void SoundEcho::RPCPlayersSound(int index) {
  REMOTE_CALL(RPCPlayersSound, index);
  const PlayerRef player = RemoteSender();
  // The sender is among the receivers, so its own call is dropped first and uses up no allowance.
  if (player == Role::LocalPlayer() || !_heardOf.Take(player, 1, Time::NowExact())) return;
  Sound(_playersChannelNames, index);
}

}  // namespace gearlock
