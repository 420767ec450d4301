#pragma once
#include <deque>
#include <map>
#include <memory>
#include <set>
#include <unordered_map>
#include <vector>

#include "engine/data/Binary.h"
#include "engine/net/NetworkBehaviour.h"
#include "engine/net/NetworkRunner.h"
#include "engine/object/Class.h"

namespace engine {

class Scene;
class Replication;
class SessionCore;
struct Replica;

/// One replicated member of one object.
struct ReplicatedLink {
  Replica* replica = nullptr;
  uint16_t key = 0;                  // behaviour and member
  ReplicatedBase* member = nullptr;  // null while this peer has no such object
  const ReplicatedMember* description = nullptr;
  std::vector<uint32_t> known;  // what the host has sent last
  bool isChanged = false;       // written here since then
  bool isSharedWrite = false;   // on the host: a body that all peers run has written it since then

  /// This peer has the member. A behaviour may be destroyed alone while its object stays spawned.
  bool IsHere() const;
};

/// What a peer knows of one network object, whether its scene is loaded or not.
struct Replica {
  Replication* owner = nullptr;
  NetworkId id = 0;
  NetworkId root = 0;        // of the spawn that it belongs to; its own unless it lies below another
  uint32_t nested = 0;       // place among the network objects of that spawn
  uint32_t nestedCount = 0;  // of a root: as its template has them
  uint32_t source = 0;       // number of the template
  uint32_t scene = 0;        // of a root: number of the host's scene that it stands in; 0 if it outlives scenes
  bool isPlaced = false;     // stands in a scene
  bool isDestroyed = false;  // stood there: kept for who loads the scene later, until the host has left it
  bool hasMoved = false;     // to another parent than its scene or template gave it
  bool isKnownToPeers = false;
  bool isChanged = false;
  bool isLost = false;  // a client's copy that went with its scene, or whose scene is still to come
  ptrdiff_t size = 0;   // of a root's copy on a client, in components
  PlayerRef inputAuthority;
  Ref<SceneObject> copiedTree;  // on the host: where a destroyed one stood, which comes anew with the next such tree
  Ref<NetworkObject> object;
  SceneObject* parentSeen = nullptr;  // compared alone, never followed
  std::vector<uint32_t> parent;       // as a reference between peers; empty for none
  Vector3 position;                   // first pose, below the parent if there is one
  Quaternion rotation;
  std::vector<Ref<NetworkBehaviour>> behaviours;
  size_t spawnedFrom = 0, spawnedTo = 0;  // of these, who had the spawned hook and not yet the despawned one
  std::map<uint16_t, ReplicatedLink> members;
};

/// How a network object goes: by itself, with the whole tree that each peer copies for itself, or with its scene.
enum class Departure : uint8_t { Alone, WithTree, WithScene };

/// Keeps the network objects of a session alike on every peer: existence, parents, authority and replicated members.
class Replication : public NetworkReferences {
 public:
  static constexpr uint16_t kMembersEach = 64;  // keys that one behaviour may use

  explicit Replication(SessionCore& session) : _session(session) {}

  // Host.
  Ref<NetworkObject> Spawn(const Ref<SceneObject>& objectTemplate, const Vector3& position, const Quaternion& rotation,
                           PlayerRef inputAuthority, const NetworkRunner::BeforeLive& beforeLive);
  void Despawn(Replica& replica, bool destroys, Departure departure = Departure::Alone);
  void AssignInputAuthority(Replica& replica, PlayerRef player);
  /// Queues what has changed for all players, so that what follows finds it there.
  void SendChanges();
  /// Runs the host's own change notices.
  void RunNotices();
  /// Everything that a newcomer has to know.
  void WriteAll(const std::function<void(const std::vector<uint8_t>&)>& send);
  void ReleaseAuthorityOf(PlayerRef player);

  // Clients. These throw when the message makes no sense.
  void ReadName(BinaryReader& reader);
  void ReadSpawn(BinaryReader& reader);
  void ReadDespawn(BinaryReader& reader);
  void ReadChanges(BinaryReader& reader);
  void ReadParent(BinaryReader& reader);
  void ReadAuthority(BinaryReader& reader);

  // All peers.
  /// Takes in what stands in newly loaded scenes, and makes the copies that belong there.
  void EnterScenes();
  /// `destroyed` is what goes with all below it.
  void ObjectDying(NetworkObject& object, const SceneObject& destroyed, bool withScene);
  void Tick();
  void Render();
  void End();
  /// At a frame's end, when the last hooks have run.
  void FreeGone() { _gone.clear(); }

  Replica* Find(NetworkId id);
  void NoteWrite(ReplicatedLink& link);

  void Write(WordWriter& writer, Object* target) override;
  Ref<Object> Read(WordReader& reader) override;

  /// Numbers the network objects and behaviours of a tree whose code has not run yet.
  static void Survey(SceneObject& root);
  static void PlaceInScene(Scene& scene);
  static void PlaceTrees(const List<Ref<SceneObject>>& roots, std::string_view key, const Ref<SceneObject>& copiedTree);

 private:
  static constexpr ptrdiff_t kWordsOfAMember = 32;  // beside its value

  static NetworkObject* NetworkObjectOn(const SceneObject& object);
  Replica& Add(NetworkId id);
  void Attach(Replica& replica, NetworkObject& object);
  void RunSpawned(Replica& replica);
  void Detach(Replica& replica, bool runsHooks);
  void Remove(NetworkId id);
  void RemoveFamily(const std::vector<NetworkId>& family, Departure departure);
  void ForgetDestroyed(Replica& replica);
  std::vector<Replica*> FamilyOf(Replica& root);
  std::vector<NetworkId> IdsOfFamily(Replica& root);
  void SpawnCopy(Replica& root);
  bool IsSceneHere(const Replica& root) const;
  std::vector<uint32_t> Encode(const ReplicatedLink& link);
  void Decode(ReplicatedLink& link);
  void CompleteReferences();
  void NotePose(Replica& replica);
  bool NoteParent(Replica& replica);
  SceneObject* ParentHere(const Replica& replica);
  bool UpdateParent(Replica& replica);
  void ApplyParent(Replica& replica);
  void SendSpawns();
  void SendParents();
  void SendValues();
  void AddPlaced(NetworkObject& object);
  void WriteSpawn(BinaryWriter& writer, Replica& root);
  void ReadMembers(BinaryReader& reader, Replica& replica, std::vector<uint16_t>* changed);
  uint32_t NumberOf(const std::string& name);
  void NoteScene(Replica& root);
  void RunHook(std::vector<Ref<NetworkBehaviour>>& behaviours, void (NetworkBehaviour::*hook)(),
               bool NetworkBehaviour::*isHeard, const char* name);
  void Notify(NetworkId id, uint16_t key);

  SessionCore& _session;
  NetworkId _lastId = 0;
  std::unordered_map<NetworkId, std::unique_ptr<Replica>> _replicas;
  std::vector<std::unique_ptr<Replica>> _gone;  // a behaviour destroyed alone may still write its members
  std::vector<NetworkId> _order;                // of appearance; ids that are gone are dropped now and then
  std::vector<NetworkId> _unsent;
  std::vector<NetworkId> _changed;
  std::set<NetworkId> _orphans;  // on clients: their parents have not arrived yet
  uint64_t _parentChangesSeen = 0;
  std::vector<std::pair<NetworkId, uint16_t>> _noticesDue;
  std::vector<std::string> _names;  // of templates and scenes, by number
  ptrdiff_t _wordsHeld = 0;         // on a client, in the members that the host has sent
  ptrdiff_t _componentsHeld = 0;    // on a client, in the copies that the host has spawned
  std::vector<Ref<NetworkBehaviour>> _ticking, _rendering;
  bool _readMissing = false;
  std::set<std::pair<NetworkId, uint16_t>> _incomplete;  // members that name an object which is not here yet
  bool _isEnding = false;
};

}  // namespace engine
