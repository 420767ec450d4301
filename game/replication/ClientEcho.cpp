#include "game/replication/ClientEcho.h"

#include "engine/net/Describe.h"
#include "game/core/events/GameEvent.h"
#include "game/presentation/sound/AudioEventHandler.h"

namespace gearlock {

DESCRIBE(ClientEcho) {
  FIELDS(_onClients);
  OPERATIONS(Send);
  REMOTE(RPCEcho, Host, Clients);
}

void ClientEcho::Send(int value) {
  if (HasStateAuthority()) RPCEcho(value);
}

void ClientEcho::RPCEcho(int value) {
  REMOTE_CALL(RPCEcho, value);
  _onClients(value);
}

DESCRIBE(SoundEcho) {
  FIELDS(_channelNames);
  REMOTE(RPCSound, Host, Clients);
}

void SoundEcho::OnEnabled() { WhileEnabled(GameEventRelayer::OnRelay(), {this, &Self::OnRelayed}); }

void SoundEcho::OnRelayed(std::string channelName) {
  if (const int index = _channelNames.IndexOf(channelName); index >= 0 && HasStateAuthority()) RPCSound(index);
}

void SoundEcho::RPCSound(int index) {
  REMOTE_CALL(RPCSound, index);
  const Ref<AudioEventHandler> sounds = AudioEventHandler::Current();
  if (sounds && index >= 0 && index < _channelNames.Count()) sounds->OnEventRaised(_channelNames[index]);
}

}  // namespace gearlock
