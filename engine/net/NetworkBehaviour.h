#pragma once
#include "engine/net/NetworkObject.h"
#include "engine/net/Replicated.h"

namespace engine {

class SessionCore;

enum class RemoteCaller : uint8_t { Host, Clients, Holder, Anyone };
/// `Others` are the peers with neither authority.
enum class RemoteTarget : uint8_t { Host, Clients, Holder, Others, Everyone };

/// A component with replicated members and remote calls, on a network object or below it.
///
///   class WorldMapRelay : public NetworkBehaviour {
///     ENGINE_CLASS(WorldMapRelay, NetworkBehaviour)
///    public:
///     Replicated<int> coins;
///     void RPC_SetCoins(int value);
///   };
///
///   DESCRIBE(WorldMapRelay) {                      // needs engine/net/Describe.h
///     REPLICATED(coins);
///     REMOTE(RPC_SetCoins, Host, Everyone);        // who may call, who runs the body
///   }
///   void WorldMapRelay::RPC_SetCoins(int value) {
///     REMOTE_CALL(RPC_SetCoins, value);            // sends it; goes on here only where the body is to run
///     coins = value;
///   }
class NetworkBehaviour : public Component {
  ENGINE_CLASS(NetworkBehaviour, Component)

 public:
  /// The network object that carries this component; none without one.
  Ref<NetworkObject> Network() const;
  Ref<NetworkRunner> Runner() const;
  bool IsSpawned() const;
  bool HasStateAuthority() const;
  bool HasInputAuthority() const;
  PlayerRef InputAuthority() const;

  /// The latest input record of the player who holds the input authority, on that player's peer and the host.
  /// False when none came, or one that makes no sense.
  template <class T>
  bool GetInput(T& input) const {
    std::span<const uint32_t> words = InputWords();
    if (words.empty()) return false;
    try {
      WordReader reader(words, nullptr, true);
      ReadWords(reader, input);
      return true;
    } catch (const MessageError&) {
      return false;
    }
  }

 protected:
  virtual void OnSpawned() {}
  virtual void OnDespawned() {}

  /// In the body of a remote call: the player who really called.
  PlayerRef RemoteSender() const;

 private:
  friend class RemoteScope;
  friend class Replication;
  std::span<const uint32_t> InputWords() const;

  // Hooks to override. Who doesn't is left alone from then on.
  /// 30 times a second of real time while the object is spawned.
  virtual void OnNetworkTick() { _hearsTicks = false; }
  /// On clients, once a frame while the host's ticks keep arriving.
  virtual void OnNetworkRender() { _hearsRenders = false; }

  Ref<NetworkObject> _network;
  int _place = -1;  // among the behaviours of its network object
  bool _hearsTicks = true, _hearsRenders = true;
};

const RemoteOperation& FindRemote(const Class& owner, std::string_view name);

/// Stands at the top of a remote call's body; see REMOTE_CALL.
class RemoteScope {
 public:
  template <class C, class... Parameters, class... Arguments>
  RemoteScope(NetworkBehaviour& self, void (C::*)(Parameters...), const RemoteOperation& operation,
              const Arguments&... arguments)
      : _self(self), _operation(operation) {
    static_assert(sizeof...(Parameters) == sizeof...(Arguments), "hand REMOTE_CALL all arguments of the call");
    if (BeginHere()) return;
    WordWriter writer(References());
    (WriteAs<std::decay_t<Parameters>>(writer, arguments), ...);
    Send(writer.words);
  }
  ~RemoteScope();
  RemoteScope(const RemoteScope&) = delete;

  bool RunsHere() const { return _runsHere; }

 private:
  /// True when there is nothing to send: the call has arrived from elsewhere, or there is no session.
  bool BeginHere();
  NetworkReferences* References() const;
  void Send(const std::vector<uint32_t>& arguments);

  NetworkBehaviour& _self;
  const RemoteOperation& _operation;
  SessionCore* _session = nullptr;
  bool _runsHere = false;
  PlayerRef _senderBefore;
  bool _wasInBodyOfAll = false;
  bool _hasSender = false;
};

}  // namespace engine

#define REMOTE_CALL(operation, ...)                                                                              \
  static const ::engine::RemoteOperation& remoteOperation_ = ::engine::FindRemote(this->GetClass(), #operation); \
  ::engine::RemoteScope remoteScope_(*this, &Self::operation, remoteOperation_ __VA_OPT__(, ) __VA_ARGS__);      \
  if (!remoteScope_.RunsHere()) return
