#include "engine/net/NetworkRunner.h"

#include "engine/net/Farewell.h"
#include "engine/net/OnlineRooms.h"
#include "engine/net/Placing.h"
#include "engine/net/SessionCore.h"
#include "engine/object/Describe.h"
#include "engine/object/Log.h"
#include "engine/scene/Game.h"
#include "engine/scene/Scenes.h"
#include "engine/scene/System.h"
#include "engine/scene/Time.h"

namespace engine {

DESCRIBE(NetworkRunner) { OPERATIONS(Shutdown); }

/// Gives the sessions of a game their place in the frame.
class NetworkSystem : public System {
  ENGINE_SYSTEM(NetworkSystem)

 public:
  static NetworkSystem& Current() { return Game::Current().Get<NetworkSystem>(); }

  void Receive() override {
    EnterScenes();
    for (auto& session : std::vector(_sessions)) session->Receive();
    std::erase_if(_sessions, [](const auto& session) {
      return !session->IsPending() && !session->IsJoined() && session->HasEnded();
    });
    std::erase_if(_farewells, [](Farewell& farewell) { return !farewell.GoesOn(Time::Current().unscaledNow); });
  }
  void OnGameEnding() override { _farewells.clear(); }
  void EndFrame() override { EnterScenes(); }
  void Send() override {
    for (auto& session : std::vector(_sessions)) session->Send();
  }
  void OnSceneBuilt(Scene& scene) override {
    Replication::PlaceInScene(scene);
    _hasNewScenes = true;
  }
  void OnDestroying(SceneObject& object, bool withScene) override {
    SessionCore* session = Running();
    if (!session) return;
    for (const auto& network : object.FindAllBelow<NetworkObject>(true))  // a hook may take others out of there
      if (network && network->IsValid() && network->GetObject().IsBelow(object))
        session->replication.ObjectDying(*network, object, withScene);
  }

  void Place(SceneObject& root, std::string_view key) {
    Replication::PlaceTrees({&root}, key, &root);
    _hasNewScenes = true;
  }
  void Add(std::shared_ptr<SessionCore> session) { _sessions.push_back(std::move(session)); }
  void Add(Farewell farewell) { _farewells.push_back(std::move(farewell)); }
  SessionCore* Running() const {
    for (const auto& session : _sessions)
      if (session->IsJoined()) return session.get();
    return nullptr;
  }

 private:
  void EnterScenes() {
    if (!std::exchange(_hasNewScenes, false)) return;
    if (SessionCore* session = Running()) session->replication.EnterScenes();
  }

  std::vector<std::shared_ptr<SessionCore>> _sessions;
  std::vector<Farewell> _farewells;
  bool _hasNewScenes = false;
};
ENGINE_SYSTEM_NODE(NetworkSystem, 10)

SessionCore* RunningSession() { return NetworkSystem::Current().Running(); }
void KeepSaying(Farewell farewell) { NetworkSystem::Current().Add(std::move(farewell)); }

NetworkServices& NetworkServices::Current() {
  static GameLocal<NetworkServices> services(OnlineRooms({}));
  return services;
}

NetworkRunner::NetworkRunner() = default;
NetworkRunner::~NetworkRunner() = default;

SessionStart NetworkRunner::Start(const SessionSettings& settings) {
  if (_core) throw std::logic_error("a runner starts only once");
  for (Component* beside : GetObject().Components())
    if (auto* callbacks = dynamic_cast<SessionCallbacks*>(beside)) Listen(beside, callbacks);
  if (!GetObject().Parent()) SceneManager::KeepAcrossLoads(GetObject());
  _core = std::make_shared<SessionCore>(*this, settings);
  NetworkSystem::Current().Add(_core);
  _core->Begin();
  return _core->start;
}

void NetworkRunner::Shutdown() {
  if (!_core) return Destroy(&GetObject());
  std::shared_ptr<SessionCore> core = _core;
  if (core->IsPending())
    core->Cancel();
  else if (core->IsJoined())
    core->End(SessionEnd::Normal);
}

/// Somebody destroyed the runner without a shutdown.
void NetworkRunner::OnDestroyed() {
  std::shared_ptr<SessionCore> core = _core;
  if (core) core->End(SessionEnd::Normal);
}

void NetworkRunner::Listen(Object* owner, SessionCallbacks* callbacks) {
  for (const Listener& listener : _listeners)
    if (listener.callbacks == callbacks && listener.owner) return;
  _listeners.push_back({owner, callbacks});
}
void NetworkRunner::RemoveCallbacks(SessionCallbacks* listener) {
  std::erase_if(_listeners, [&](const Listener& each) { return each.callbacks == listener; });
}

bool NetworkRunner::IsRunning() const { return _core && _core->IsJoined(); }
bool NetworkRunner::IsConnected() const { return IsRunning(); }
bool NetworkRunner::IsHost() const { return _core && _core->IsHost(); }
bool NetworkRunner::SawOtherBuild() const { return _core && _core->sawOtherBuild; }
bool NetworkRunner::IsLocalOnly() const { return _core && _core->isLocalOnly; }
PlayerRef NetworkRunner::LocalPlayer() const { return _core ? _core->localPlayer : PlayerRef(); }
List<PlayerRef> NetworkRunner::ActivePlayers() const {
  return _core ? List<PlayerRef>(_core->players.begin(), _core->players.end()) : List<PlayerRef>();
}
double NetworkRunner::RoundTripTime(PlayerRef player) const { return _core ? _core->RoundTripTime(player) : 0; }

void NetworkRunner::SendAway(PlayerRef player) {
  if (_core) _core->SendAway(player);
}

std::string NetworkRunner::SessionName() const { return _core ? _core->name : std::string(); }
bool NetworkRunner::IsOpen() const { return _core && _core->isOpen; }
bool NetworkRunner::IsVisible() const { return _core && _core->isVisible; }
void NetworkRunner::SetOpen(bool open) {
  if (_core) _core->SetFlags(open, _core->isVisible);
}
void NetworkRunner::SetVisible(bool visible) {
  if (_core) _core->SetFlags(_core->isOpen, visible);
}

Ref<NetworkObject> NetworkRunner::Spawn(const Ref<SceneObject>& objectTemplate, const Vector3& position,
                                        const Quaternion& rotation, PlayerRef inputAuthority,
                                        const BeforeLive& beforeLive, const SpawnDone& done) {
  Ref<NetworkObject> made;
  if (IsRunning() && IsHost())
    made = _core->replication.Spawn(objectTemplate, position, rotation, inputAuthority, beforeLive);
  else
    LogWarning("Only the host of a session can spawn network objects");
  if (done) done(made ? SpawnStatus::Spawned : SpawnStatus::Failed, made);
  return made;
}

void NetworkRunner::Despawn(const Ref<NetworkObject>& object) {
  if (!object || !object->IsValid() || !IsRunning()) return;
  if (!IsHost()) return LogWarning("Only the host can despawn \"" + object->Name() + "\"");
  if (Replica* replica = _core->replication.Find(object->Id())) _core->replication.Despawn(*replica, true);
}

Ref<NetworkObject> NetworkRunner::Find(NetworkId id) const {
  Replica* replica = _core ? _core->replication.Find(id) : nullptr;
  return replica ? replica->object : Ref<NetworkObject>();
}

void NetworkRunner::SetPlayerObject(PlayerRef player, const Ref<NetworkObject>& object) {
  _playerObjects.Set(player, object);
}
Ref<NetworkObject> NetworkRunner::PlayerObject(PlayerRef player) const { return _playerObjects.Get(player); }

void NetworkRunner::SendData(PlayerRef player, const DataKey& key, std::span<const uint8_t> data) {
  if (_core) _core->SendData(player, key, data);
}

void PlaceForAllPeers(SceneObject& root, std::string_view key) { NetworkSystem::Current().Place(root, key); }

}  // namespace engine
