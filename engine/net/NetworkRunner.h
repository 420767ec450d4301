#pragma once
#include <functional>

#include "engine/net/NetworkObject.h"
#include "engine/net/Session.h"
#include "engine/net/Words.h"
#include "engine/object/Callback.h"

namespace engine {

class Discovery;
class SessionCore;
class Transport;

/// What one peer's players press in a tick, as one record.
class NetworkInput {
 public:
  template <class T>
  void Set(const T& record) {
    WordWriter writer;
    WriteWords(writer, record);
    words = std::move(writer.words);
  }
  std::vector<uint32_t> words;
};

enum class SpawnStatus { Spawned, Failed };

/// One session of this game with others, from its start to its end. Made from a template, one for each start.
/// It lives on across scene loads.
class NetworkRunner : public Component {
  ENGINE_CLASS(NetworkRunner, Component)

 public:
  NetworkRunner();
  ~NetworkRunner() override;

  SessionStart Start(const SessionSettings& settings);
  /// Ends the session within the call: the notice first, then all that belongs to it, this object last.
  /// While the start is pending, its result and the notice still come in later frames.
  void Shutdown();

  bool IsRunning() const;
  bool IsConnected() const;
  bool IsHost() const;
  /// The search has met a session that would have been the one, but for its build or its properties.
  bool SawOtherBuild() const;
  /// None of the servers has answered through which others could be met: a host is found on its own network only.
  bool IsLocalOnly() const;
  PlayerRef LocalPlayer() const;
  /// In order of joining, the host first.
  List<PlayerRef> ActivePlayers() const;
  bool IsActive(PlayerRef player) const { return ActivePlayers().Contains(player); }
  /// Seconds; 0 for oneself and while it is unknown.
  double RoundTripTime(PlayerRef player) const;

  /// Host: gives a player a moment to leave by itself, then ends its link. While the session is visible, its device
  /// can't come back, and for a minute nobody else from behind the same connection.
  void SendAway(PlayerRef player);

  std::string SessionName() const;
  bool IsOpen() const;
  bool IsVisible() const;
  void SetOpen(bool open);
  void SetVisible(bool visible);

  /// Asks `OnInput` for this peer's record each tick.
  void SetProvidesInput(bool provides) { _providesInput = provides; }

  template <class T>
  void AddCallbacks(T* listener) {
    Listen(listener, listener);
  }
  void RemoveCallbacks(SessionCallbacks* listener);
  /// Runs when the session has ended, after the callbacks.
  Chain<void(Ref<NetworkRunner>, SessionEnd)> Ended;

  using BeforeLive = std::function<void(Ref<NetworkObject>)>;
  using SpawnDone = std::function<void(SpawnStatus, Ref<NetworkObject>)>;
  /// Copies a template whose root has a NetworkObject, on every peer. Host only: elsewhere it fails and makes nothing.
  /// `beforeLive` runs before the spawned hooks, `done` after them, both within the call.
  Ref<NetworkObject> Spawn(const Ref<SceneObject>& objectTemplate, const Vector3& position = {},
                           const Quaternion& rotation = {}, PlayerRef inputAuthority = {},
                           const BeforeLive& beforeLive = {}, const SpawnDone& done = {});
  template <class T>
    requires std::is_base_of_v<Component, T>
  Ref<NetworkObject> Spawn(const Ref<T>& objectTemplate, const Vector3& position = {}, const Quaternion& rotation = {},
                           PlayerRef inputAuthority = {}, const BeforeLive& beforeLive = {},
                           const SpawnDone& done = {}) {
    return Spawn(objectTemplate ? Ref<SceneObject>(&objectTemplate->GetObject()) : Ref<SceneObject>(), position,
                 rotation, inputAuthority, beforeLive, done);
  }
  /// Removes the object on every peer. Host only.
  void Despawn(const Ref<NetworkObject>& object);
  Ref<NetworkObject> Find(NetworkId id) const;

  void SetPlayerObject(PlayerRef player, const Ref<NetworkObject>& object);
  Ref<NetworkObject> PlayerObject(PlayerRef player) const;

  /// To one player, also to oneself; at most 8 MB. Arrives after everything that was sent before.
  void SendData(PlayerRef player, const DataKey& key, std::span<const uint8_t> data);

 private:
  friend class NetworkBehaviour;
  friend class NetworkObject;
  friend class NetworkSystem;
  friend class RemoteScope;
  friend class Replication;
  friend class SessionCore;

  struct Listener {
    Ref<Object> owner;
    SessionCallbacks* callbacks;
  };

  void Listen(Object* owner, SessionCallbacks* callbacks);
  void OnDestroyed() override;

  std::shared_ptr<SessionCore> _core;
  std::vector<Listener> _listeners;
  Map<PlayerRef, Ref<NetworkObject>> _playerObjects;
  bool _providesInput = false;
};

/// How the running game reaches others. Tests and other platforms set their own.
struct NetworkServices {
  std::function<std::unique_ptr<Transport>()> makeTransport;
  std::function<std::unique_ptr<Discovery>()> makeDiscovery;
  double silenceLimit = 60;  // seconds without a sign of life that end a link
  bool hasServers = false;   // which lead to sessions beyond the local network

  static NetworkServices& Current();
};

}  // namespace engine
