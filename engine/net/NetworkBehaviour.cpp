#include "engine/net/NetworkBehaviour.h"

#include "engine/net/SessionCore.h"
#include "engine/object/Describe.h"
#include "engine/object/Log.h"
#include "engine/scene/Scenes.h"

namespace engine {

DESCRIBE(NetworkObject) {
  FIELDS(_behaviours, _nested);
  OPERATIONS(RemoveInputAuthority);
}
DESCRIBE(NetworkBehaviour) {}

// The session in which this game plays now; null without one.
SessionCore* RunningSession();

bool NetworkObject::HasStateAuthority() const { return IsValid() && _runner && _runner->IsHost(); }
bool NetworkObject::HasInputAuthority() const {
  return IsValid() && _runner && _inputAuthority && _inputAuthority == _runner->LocalPlayer();
}
void NetworkObject::AssignInputAuthority(PlayerRef player) {
  if (!HasStateAuthority()) return;
  SessionCore& session = *_runner->_core;
  if (Replica* replica = session.replication.Find(_id)) session.replication.AssignInputAuthority(*replica, player);
}

Ref<NetworkObject> NetworkBehaviour::Network() const {
  return _network ? _network : GetObject().FindAbove<NetworkObject>(true);
}
Ref<NetworkRunner> NetworkBehaviour::Runner() const { return _network ? _network->Runner() : Ref<NetworkRunner>(); }
bool NetworkBehaviour::IsSpawned() const { return _network && _network->IsValid(); }
bool NetworkBehaviour::HasStateAuthority() const { return _network && _network->HasStateAuthority(); }
bool NetworkBehaviour::HasInputAuthority() const { return _network && _network->HasInputAuthority(); }
PlayerRef NetworkBehaviour::InputAuthority() const { return _network ? _network->InputAuthority() : PlayerRef(); }

std::span<const uint32_t> NetworkBehaviour::InputWords() const {
  return IsSpawned() && Runner() ? Runner()->_core->InputOf(InputAuthority()) : std::span<const uint32_t>();
}

PlayerRef NetworkBehaviour::RemoteSender() const {
  SessionCore* session = RunningSession();
  return session ? session->sender : PlayerRef();
}

// Remote calls.

const RemoteOperation& FindRemote(const Class& owner, std::string_view name) {
  for (const RemoteOperation& remote : owner.Remotes())
    if (remote.name == name) return remote;
  throw std::logic_error(owner.name + "." + std::string(name) + " is not described with REMOTE");
}

bool RemoteScope::BeginHere() {
  _session = RunningSession();
  auto targets = static_cast<RemoteTarget>(_operation.targets);
  if (_session == nullptr) {
    _runsHere = targets == RemoteTarget::Host || targets == RemoteTarget::Everyone;
    return true;
  }
  PlayerRef caller = _session->localPlayer;
  if (_session->arrivedFor == &_self && _session->arrivedOperation == _operation.name) {
    _session->arrivedFor = nullptr;
    _runsHere = true;
    caller = _session->arrivedFrom;
  } else {
    std::string call = _self.GetClass().name + "." + std::string(_operation.name);
    if (!_self.IsSpawned()) {
      LogWarning(call + " was called on an object that is not spawned");
      return true;
    }
    Replica& replica = *_session->replication.Find(_self._network->Id());
    if (!_session->MayCall(static_cast<RemoteCaller>(_operation.callers), caller, replica)) {
      LogInfo(call + " may not be called on this peer");
      return true;
    }
  }
  _senderBefore = std::exchange(_session->sender, caller);
  _wasInBodyOfAll = std::exchange(_session->isInBodyOfAll, targets == RemoteTarget::Everyone);
  _hasSender = true;
  return _runsHere;
}

RemoteScope::~RemoteScope() {
  if (!_hasSender || RunningSession() != _session) return;
  _session->sender = _senderBefore;
  _session->isInBodyOfAll = _wasInBodyOfAll;
}

NetworkReferences* RemoteScope::References() const { return &_session->replication; }

void RemoteScope::Send(const std::vector<uint32_t>& arguments) {
  if (arguments.size() > SessionCore::kWordsPerCall) {
    LogWarning(_self.GetClass().name + "." + std::string(_operation.name) +
               " has more than 512 bytes of arguments and was not called");
    return;
  }
  Replica& replica = *_session->replication.Find(_self._network->Id());
  _session->SendCall(replica, _self._place, _operation, arguments);
  _runsHere = _session->IsTarget(static_cast<RemoteTarget>(_operation.targets), _session->localPlayer, replica);
}

// Replicated members.

void ReplicatedBase::Mark() { _link->replica->owner->NoteWrite(*_link); }

void ReplicatedBase::ThrowNotSpawned() const {
  for (const auto& behaviour : SceneManager::FindAll<NetworkBehaviour>(true)) {
    const char* start = reinterpret_cast<const char*>(static_cast<const Object*>(behaviour.Get()));
    for (const ReplicatedMember& member : behaviour->GetClass().Replicated())
      if (start + member.offset == reinterpret_cast<const char*>(this))
        throw std::logic_error(behaviour->GetClass().name + "." + std::string(member.name) +
                               " can't be used before its object is spawned");
  }
  throw std::logic_error("a replicated member can't be used before its object is spawned");
}

}  // namespace engine
