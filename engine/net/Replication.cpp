/*
 * Keeps the network objects of a session by id, on the host and on its clients. The host gives out
 * ids, copies templates and tells the others of names, authority and departures; clients make
 * their own copies from that. An object is surveyed for its behaviours, gets a replica, is
 * attached so that its replicated members are linked, and then hears its spawned hooks; Detach
 * undoes this before the replica is removed. Hooks may destroy or despawn whatever they like, so
 * after running them the code looks replicas up again by id instead of trusting a pointer.
 */
#include "engine/net/Replication.h"

#include <algorithm>

#include "engine/asset/Assets.h"
#include "engine/data/Text.h"
#include "engine/net/Packing.h"
#include "engine/net/SessionCore.h"
#include "engine/object/Log.h"
#include "engine/scene/Scenes.h"

namespace engine {

namespace {

// What a client takes from a host, many times what play needs.
constexpr size_t kMostNames = 2000, kLongestName = 256;
constexpr ptrdiff_t kMostComponents = 40'000;  // some 30 MB
// The top bit keeps them apart from the ids that Spawn counts up.
constexpr NetworkId kPlaced = 0x80000000;      // ids of objects that stand in scenes begin here

/// Destroyed, not just none.
bool IsGone(const Ref<SceneObject>& object) { return !object && !object.IsSameAs(Ref<SceneObject>()); }

}  // namespace

bool ReplicatedLink::IsHere() const {
  // Keys are numbered in blocks, one per behaviour: 2 * kMembersEach + 1 is the second member of
  // the third behaviour. That behaviour must still exist, because `member` points into it.
  const size_t place = key / Replication::kMembersEach;
  return member != nullptr && place < replica->behaviours.size() && replica->behaviours[place];
}

NetworkObject* Replication::NetworkObjectOn(const SceneObject& object) {
  for (Component* component : object.Components())
    if (auto* found = dynamic_cast<NetworkObject*>(component)) return found;
  return nullptr;
}

// Counting what a tree holds, before any of its code runs.

void Replication::Survey(SceneObject& root) {
  // Behaviours go to the nearest network object at or above them, while nested network objects go
  // into one flat list at the top, however deep they are. The order of the walk decides places and
  // ids, so it has to be the same on host and client.
  auto walk = [](auto& self, SceneObject& object, NetworkObject* owner, NetworkObject& top) -> void {
    if (NetworkObject* own = NetworkObjectOn(object); own != nullptr && own != owner) {
      if (own != &top) top._nested.Add(own);
      owner = own;
    }
    for (Component* component : object.Components())
      if (auto* behaviour = dynamic_cast<NetworkBehaviour*>(component)) owner->_behaviours.Add(behaviour);
    for (SceneObject* child : object.ChildObjects()) self(self, *child, owner, top);
  };
  NetworkObject* top = NetworkObjectOn(root);
  // Spawn surveys the template and then reads the lists from its copy, so a template is walked
  // once.
  if (top == nullptr || top->_isSurveyed) return;
  auto clear = [](NetworkObject& object) {
    object._behaviours.Clear();
    object._nested.Clear();
    object._isSurveyed = true;
  };
  // Nested ones are marked as surveyed too: a later Survey of one returns at once and leaves the
  // list filled here alone.
  for (auto& object : root.FindAllBelow<NetworkObject>(true)) clear(*object);
  clear(*top);
  walk(walk, root, top, *top);
}

void Replication::PlaceInScene(Scene& scene) { PlaceTrees(scene.Roots(), scene.Name(), nullptr); }

void Replication::PlaceTrees(const List<Ref<SceneObject>>& roots, std::string_view key,
                             const Ref<SceneObject>& copiedTree) {
  // Each id follows from the key and the positions on the way down, so peers with trees of the
  // same shape agree on ids without a message. Another order of siblings gives other ids.
  auto walk = [&](auto& self, SceneObject& object, uint32_t hash) -> void {
    if (NetworkObject* placed = NetworkObjectOn(object)) {
      placed->_placeId = kPlaced | hash;
      placed->_copiedTree = copiedTree;
      Survey(object);
    }
    uint32_t index = 0;
    // Counting starts at 1, and every child counts, with or without a network object.
    for (SceneObject* child : object.ChildObjects()) self(self, *child, (hash ^ ++index) * 0x01000193);
  };
  uint32_t hash = 0x811c9dc5;
  // Upper and lower case of the key make no difference to the ids.
  for (char c : ToLower(std::string(key))) hash = (hash ^ static_cast<uint8_t>(c)) * 0x01000193;
  uint32_t index = 0;
  for (const auto& root : roots) walk(walk, *root, (hash ^ ++index << 8) * 0x01000193);
}

// Objects come and go.

Replica* Replication::Find(NetworkId id) {
  auto found = _replicas.find(id);
  return found == _replicas.end() ? nullptr : found->second.get();
}

Replica& Replication::Add(NetworkId id) {
  auto& replica = _replicas[id];
  // A new id joins the end of the order; an entry that is there already is replaced by a fresh one
  // and keeps its place.
  if (!replica) _order.push_back(id);
  replica = std::make_unique<Replica>();
  replica->id = replica->root = id;
  replica->owner = this;
  return *replica;
}

std::vector<Replica*> Replication::FamilyOf(Replica& root) {
  // Nested ids follow the root's without a gap: root 10 with three nested ones covers 10 to 13.
  // Those already removed are skipped. For a nested replica the result is itself alone.
  std::vector<Replica*> family{&root};
  for (uint32_t i = 1; i <= root.nestedCount; i++)
    if (Replica* next = Find(root.id + i)) family.push_back(next);
  return family;
}

std::vector<NetworkId> Replication::IdsOfFamily(Replica& root) {
  // For callers that run hooks or remove members on the way, where a list of pointers could go
  // stale.
  std::vector<NetworkId> ids;
  for (Replica* each : FamilyOf(root)) ids.push_back(each->id);
  return ids;
}

void Replication::Attach(Replica& replica, NetworkObject& object) {
  replica.object = &object;
  object._id = replica.id;
  object._inputAuthority = replica.inputAuthority;
  object._runner = &_session.runner;
  replica.behaviours.clear();
  replica.spawnedFrom = replica.spawnedTo = 0;
  uint16_t place = 0;
  for (const Ref<NetworkBehaviour>& behaviour : object._behaviours) {
    replica.behaviours.push_back(behaviour);
    // `place` moves on even when the behaviour is gone, so those after it keep the keys they have
    // on the other peers.
    uint16_t key = kMembersEach * place++;
    if (!behaviour) continue;
    behaviour->_network = &object;
    behaviour->_place = place - 1;
    for (const ReplicatedMember& member : behaviour->GetClass().Replicated()) {
      // On a client the link may already hold values that arrived before the object did; otherwise
      // it is made here. The member will point to it, so the container must not move its entries.
      ReplicatedLink& link = replica.members[key];
      link.replica = &replica;
      link.key = key++;
      link.description = &member;
      // The offset counts from the Object part of the behaviour, hence the cast to Object before
      // the addition.
      link.member = reinterpret_cast<ReplicatedBase*>(reinterpret_cast<char*>(static_cast<Object*>(behaviour.Get())) +
                                                      member.offset);
      link.member->_link = &link;
      // Clients take over the host's values before the spawned hooks run; on the host the object's
      // own values stand.
      if (!_session.IsHost()) Decode(link);
      link.isChanged = false;
    }
  }
}

void Replication::RunSpawned(Replica& replica) {
  NetworkId id = replica.id;
  // Those that were despawned since the last tick are still on the lists.
  const auto join = [](std::vector<Ref<NetworkBehaviour>>& heard, const Ref<NetworkBehaviour>& behaviour) {
    if (std::ranges::find(heard, behaviour) == heard.end()) heard.push_back(behaviour);
  };
  // The replica is looked up anew on each turn, because the hook before may have removed it.
  for (size_t i = 0; Find(id) != nullptr && i < Find(id)->behaviours.size(); i++) {
    Ref<NetworkBehaviour> behaviour = Find(id)->behaviours[i];
    if (!behaviour || !behaviour->IsSpawned()) continue;
    // Set before the hook runs: if the second of three behaviours despawns the object in its hook,
    // the first two hear OnDespawned and the third, which was never told of a spawn, does not.
    Find(id)->spawnedTo = i + 1;
    ComponentHooks::Guard(*behaviour, "OnSpawned", [&] { behaviour->OnSpawned(); });
    if (!behaviour) continue;
    join(_ticking, behaviour);
    if (!_session.IsHost()) join(_rendering, behaviour);
  }
  // Values that reached a client while its hooks ran were only marked as changed; they are written
  // into the members now.
  if (_session.IsHost() || Find(id) == nullptr) return;
  for (auto& [key, link] : Find(id)->members)
    if (link.isChanged && link.IsHere()) Decode(link);
}

/// The object becomes an ordinary one.
void Replication::Detach(Replica& replica, bool runsHooks) {
  Ref<NetworkObject> object = replica.object;
  NetworkId id = replica.id;
  Replica* still = &replica;
  // A hook may end the object once more, which then goes on with the next; and others may have its id afterwards.
  const auto isHere = [&] { return still != nullptr && still->object.IsSameAs(object); };
  while (runsHooks && object && isHere() && still->spawnedFrom < still->spawnedTo) {
    // The counter moves before the hook runs, so a despawn from within it goes on with the next
    // behaviour and none hears the hook twice.
    const Ref<NetworkBehaviour> behaviour = still->behaviours[still->spawnedFrom++];
    if (behaviour) ComponentHooks::Guard(*behaviour, "OnDespawned", [&] { behaviour->OnDespawned(); });
    still = Find(id);
  }
  // A hook that ended the object has already done what follows.
  if (!isHere()) return;
  for (auto& [key, link] : still->members) {
    // From here on Get and Edit of the member end in ThrowNotSpawned. A member whose behaviour is
    // gone must not be touched.
    if (link.IsHere()) link.member->_link = nullptr;
    link.member = nullptr;
  }
  if (still->object) {
    still->object->_id = 0;
    still->object->_inputAuthority = {};
    still->object->_runner = nullptr;
  }
  still->object = nullptr;
  still->behaviours.clear();
  // Exchanged for 0, so a second Detach gives nothing back twice.
  _componentsHeld -= std::exchange(still->size, 0);
}

void Replication::Remove(NetworkId id) {
  if (auto found = _replicas.find(id); found != _replicas.end()) {
    // Returns what the members counted towards the client's total: their known words plus a fixed
    // share each.
    if (!_session.IsHost())
      for (const auto& [key, link] : found->second->members) _wordsHeld -= std::ssize(link.known) + kWordsOfAMember;
    // Callers further up may still hold a reference to this replica, so it is set aside here and
    // not freed.
    _gone.push_back(std::move(found->second));
    _replicas.erase(found);
  }
  if (id & kPlaced) std::erase(_order, id);  // it comes again with its scene
  // Ids of spawned objects stay in the order until enough are stale: 100 entries are swept with 40
  // replicas left, but not with 50.
  if (_order.size() > 64 && _order.size() > 2 * _replicas.size())
    std::erase_if(_order, [&](NetworkId each) { return !_replicas.contains(each); });
}

uint32_t Replication::NumberOf(const std::string& name) {
  if (name.empty()) return 0;
  auto found = std::find(_names.begin(), _names.end(), name);
  // Numbers start at 1, as 0 stands for no name.
  if (found != _names.end()) return static_cast<uint32_t>(found - _names.begin()) + 1;
  _names.push_back(name);
  BinaryWriter writer = Begin(Message::Name);
  writer.WriteText(name);
  // Sent before the number is used in a message. Clients append names as they arrive, so both
  // sides count alike.
  _session.Broadcast(writer.Bytes());
  return static_cast<uint32_t>(_names.size());
}

Ref<NetworkObject> Replication::Spawn(const Ref<SceneObject>& objectTemplate, const Vector3& position,
                                      const Quaternion& rotation, PlayerRef inputAuthority,
                                      const NetworkRunner::BeforeLive& beforeLive) {
  if (!objectTemplate || NetworkObjectOn(*objectTemplate) == nullptr) {
    LogError("Only templates whose root has a NetworkObject can be spawned");
    return {};
  }
  uint32_t source = NumberOf(AssetStore::PathOf(*objectTemplate));
  if (source == 0) {
    LogError("\"" + objectTemplate->Name() + "\" is no template of the asset store and can't be spawned");
    return {};
  }
  // Must come before the copy, whose lists of behaviours and nested objects are read below.
  Survey(*objectTemplate);
  CopyPlace place;
  place.position = position;
  place.rotation = rotation;
  Ref<SceneObject> copy = Copy(objectTemplate, place);
  NetworkObject* object = copy ? NetworkObjectOn(*copy) : nullptr;
  if (object == nullptr) return {};  // its own code has destroyed it

  // The root and its nested objects take a run of ids: after 7, a root with two nested ones gets
  // 8, 9 and 10, and the next spawn 11. Clients work out nested ids by the same rule.
  NetworkId id = ++_lastId;
  _lastId += static_cast<NetworkId>(object->_nested.Count());
  Replica& root = Add(id);
  root.source = source;
  root.nestedCount = static_cast<uint32_t>(object->_nested.Count());
  root.inputAuthority = inputAuthority;
  root.object = object;
  for (int i = 0; i < object->_nested.Count(); i++) {
    Replica& nested = Add(id + 1 + static_cast<NetworkId>(i));
    nested.root = id;
    nested.nested = static_cast<uint32_t>(i) + 1;
    nested.source = source;
    nested.inputAuthority = inputAuthority;
    nested.object = object->_nested[i];
  }
  Ref<NetworkObject> made = object;
  // The members have no links yet, so the callback sets first values through Raw; Get and Edit
  // would end in ThrowNotSpawned.
  if (beforeLive) ComponentHooks::Guard(*object, "before going live", [&] { beforeLive(made); });
  for (NetworkId each : Find(id) ? IdsOfFamily(*Find(id)) : std::vector<NetworkId>())
    if (!Find(each)->object) Remove(each);  // the callback has destroyed it
  // The whole family is attached before the first spawned hook runs, so a hook can already use the
  // other members.
  for (Replica* replica : Find(id) ? FamilyOf(*Find(id)) : std::vector<Replica*>()) {
    if (Ref<NetworkObject> own = replica->object) Attach(*replica, *own);
    replica->parentSeen = replica->object ? replica->object->GetObject().Parent().Get() : nullptr;
  }
  // Queued ahead of the hooks, so that a despawn from one of them finds the id here and takes it
  // off again.
  _unsent.push_back(id);
  for (NetworkId each : Find(id) ? IdsOfFamily(*Find(id)) : std::vector<NetworkId>())
    if (Replica* replica = Find(each)) RunSpawned(*replica);
  // Empty if a hook has destroyed the object, so callers have to check the result.
  return made && made->IsValid() ? made : Ref<NetworkObject>();
}

/// One that stood in a scene is remembered: whoever loads the scene later brings it along.
void Replication::RemoveFamily(const std::vector<NetworkId>& family, Departure departure) {
  const NetworkId id = family.front();
  const Replica* root = Find(id);
  const bool isRemembered = root != nullptr && root->isPlaced && departure == Departure::Alone;
  // Read now, because the loop below removes the replica that holds it.
  const uint32_t scene = isRemembered ? root->scene : 0;
  for (NetworkId each : family) Remove(each);
  if (!isRemembered) return;
  // An entry without an object remains as a mark. AddPlaced meets it when the scene is loaded: a
  // client then destroys its own object, while the host drops the mark and shares the new one.
  Replica& destroyed = Add(id);
  destroyed.isPlaced = destroyed.isDestroyed = destroyed.isKnownToPeers = true;
  destroyed.scene = scene;
}

/// Host: it stands there anew, or nobody comes to its scene any more.
void Replication::ForgetDestroyed(Replica& replica) {
  // Clients hold the same mark; ReadDespawn removes it without regard to the departure.
  BinaryWriter writer = Begin(Message::Despawn);
  WriteNumber(writer, replica.id);
  writer.WriteUInt8(static_cast<uint8_t>(Departure::WithScene));
  _session.Broadcast(writer.Bytes());
  Remove(replica.id);
}

void Replication::Despawn(Replica& replica, bool destroys, Departure departure) {
  // Copied first, since hooks may remove the replica while this runs.
  const NetworkId id = replica.id;
  const Ref<NetworkObject> object = replica.object;
  const Ref<SceneObject> copiedTree = object ? object->_copiedTree : Ref<SceneObject>();
  const std::vector<NetworkId> family = IdsOfFamily(replica);
  if (replica.isPlaced && departure == Departure::Alone) {
    NoteScene(replica);
    // It outlives what it stood in, and each load brings a new one.
    if (replica.scene == 0 || IsGone(copiedTree)) departure = Departure::WithTree;
  }
  const bool isRemembered = replica.isPlaced && departure == Departure::Alone;
  // Detach cuts the members off from their links, so their values have to be sent before it.
  if (replica.isKnownToPeers || isRemembered) SendChanges();  // its last values
  for (NetworkId each : family)
    if (Replica* member = Find(each)) Detach(*member, true);
  // Nothing is announced twice: the inner call from the hook has sent the message and removed the
  // family.
  if (Find(id) == nullptr || Find(id)->isDestroyed) return;  // a hook was quicker
  if (Find(id)->isKnownToPeers) {
    SendChanges();  // what its hooks took out of it must not go with it
    BinaryWriter writer = Begin(Message::Despawn);
    WriteNumber(writer, id);
    writer.WriteUInt8(static_cast<uint8_t>(departure));
    _session.Broadcast(writer.Bytes());
  }
  // If the peers haven't heard of it yet, they won't now.
  std::erase(_unsent, id);
  RemoveFamily(family, departure);
  // Kept so that EnterScenes can tell when the tree is gone and drop the mark.
  if (Replica* remembered = Find(id)) remembered->copiedTree = copiedTree;
  // ObjectDying passes false, as the object is already being destroyed there.
  if (destroys && object) Destroy(&object->GetObject());
}

void Replication::ReadDespawn(BinaryReader& reader) {
  Replica* replica = Find(ReadNumber(reader));
  // The host announces objects before their end, so an unknown id means a broken stream.
  if (replica == nullptr) throw MessageError("the end of an object that isn't known");
  const auto departure = static_cast<Departure>(reader.ReadUInt8());
  if (replica->isDestroyed) return Remove(replica->id);
  // The host has left the scene, but this client may still be in it. The object is detached and
  // stays as an ordinary one.
  const bool staysForItsScene = replica->isPlaced && departure == Departure::WithScene;
  const Ref<NetworkObject> object = replica->object;
  const std::vector<NetworkId> family = IdsOfFamily(*replica);
  for (NetworkId each : family)
    if (Replica* member = Find(each)) Detach(*member, true);
  RemoveFamily(family, departure);
  if (object && !staysForItsScene) Destroy(&object->GetObject());
}

/// Called inside the destroy call, while everything can still be used.
void Replication::ObjectDying(NetworkObject& object, const SceneObject& destroyed, bool withScene) {
  Replica* replica = Find(object._id);
  // The id may be 0, or may belong to another object by now.
  if (replica == nullptr || replica->object != &object) return;
  const bool isTreeGoing = object._copiedTree && object._copiedTree->IsBelow(destroyed);
  // On the host every end is a despawn. Leaving with the scene goes before leaving with the tree,
  // if both are true.
  if (_session.IsHost() && !_isEnding)
    return Despawn(*replica, false,
                   withScene     ? Departure::WithScene
                   : isTreeGoing ? Departure::WithTree
                                 : Departure::Alone);
  NetworkId id = replica->id;
  // A client lets go of the object but keeps the replica, which goes on until the host ends it.
  Detach(*replica, true);
  // A spawned copy that went with the scene is marked, and EnterScenes makes it again once its
  // scene is here. One destroyed in another way is not brought back.
  if (Replica* still = Find(id)) still->isLost = withScene && !still->isPlaced;
}

void Replication::End() {
  // Keeps ObjectDying from announcing a despawn for each object destroyed below.
  _isEnding = true;
  // Works on a copy of the order, which hooks may change while the loop runs.
  for (NetworkId id : std::vector<NetworkId>(_order)) {
    Replica* replica = Find(id);
    if (replica == nullptr) continue;
    Ref<NetworkObject> object = replica->object;
    bool isPlaced = replica->isPlaced, isRoot = replica->root == id;
    Detach(*replica, true);
    // Placed objects belong to their scenes and stay; nested ones go with their root.
    if (object && !isPlaced && isRoot) Destroy(&object->GetObject());
  }
  for (auto& [id, replica] : _replicas) _gone.push_back(std::move(replica));
  _replicas.clear();
  _order.clear();
  _changed.clear();
  _ticking.clear();
  _rendering.clear();
}

// Scenes.

void Replication::EnterScenes() {
  // Old marks go first, so that AddPlaced isn't held up by one whose scene or tree has gone.
  if (_session.IsHost())
    for (NetworkId id : std::vector<NetworkId>(_order))
      if (Replica* replica = Find(id);
          replica && replica->isDestroyed && (!IsSceneHere(*replica) || IsGone(replica->copiedTree)))
        ForgetDestroyed(*replica);
  for (const auto& object : SceneManager::FindAll<NetworkObject>(true))
    if (object) AddPlaced(*object);
  for (NetworkId id : std::vector<NetworkId>(_order)) {
    Replica* replica = Find(id);
    // Roots alone are enough, as SpawnCopy brings the nested ones along.
    if (replica == nullptr || !replica->isLost || replica->root != id) continue;
    // One object that can't be made is left out with a warning, and the loop goes on with the
    // next.
    try {
      SpawnCopy(*replica);
    } catch (const MessageError& error) {
      LogWarning(std::string("An object of the host's was left out: ") + error.what());
    }
  }
}

void Replication::AddPlaced(NetworkObject& object) {
  // Without a place id it isn't shared this way; with a network id it is already attached.
  if (object._placeId == 0 || object._id != 0) return;
  Replica* replica = Find(object._placeId);
  if (replica != nullptr && replica->isDestroyed) {
    if (!_session.IsHost()) return Destroy(&object.GetObject());
    ForgetDestroyed(*replica);
    replica = nullptr;
  }
  if (_session.IsHost()) {
    // The first object keeps the id and the second stays unshared.
    if (replica != nullptr)
      return LogWarning("\"" + object.Name() + "\" is in two loaded scenes; only one can be shared");
    replica = &Add(object._placeId);
    replica->isPlaced = true;
    replica->parentSeen = object.GetObject().Parent().Get();
    _unsent.push_back(replica->id);
  }
  if (replica == nullptr || replica->object) return;  // a client waits for the host's word
  Attach(*replica, object);
  // Done before the hooks, so that they find the object under the parent the host gave it.
  if (!_session.IsHost() && replica->hasMoved) ApplyParent(*replica);
  CompleteReferences();
  RunSpawned(*replica);
}

// What clients make of the host's words.

void Replication::ReadName(BinaryReader& reader) {
  std::string name(reader.ReadText());
  // Checked before the name is stored, so a host can't fill a client's memory with names.
  if (_names.size() >= kMostNames || name.size() > kLongestName) throw MessageError("a name that can't be");
  _names.push_back(std::move(name));
}

/// Peers change scenes one after the other. What belongs to a battle must not appear on the map of one who has left it.
bool Replication::IsSceneHere(const Replica& root) const {
  // Scene 0 means that it belongs to none and may appear anywhere; others are numbers into the
  // names, counted from 1.
  return root.scene == 0 || SceneManager::IsLoaded(_names[root.scene - 1]);
}

void Replication::SpawnCopy(Replica& root) {
  // If the scene isn't loaded, the replica waits and EnterScenes tries again.
  root.isLost = !IsSceneHere(root);
  if (root.isLost) return;
  NetworkId id = root.id;
  const std::string& path = _names[root.source - 1];
  Ref<SceneObject> original = AssetStore::Load<SceneObject>(path);
  if (!original || NetworkObjectOn(*original) == nullptr)
    throw MessageError("there is no networked template \"" + path + "\"");
  Survey(*original);
  const auto size = static_cast<ptrdiff_t>(original->FindAllBelow<Component>(true).Count());
  // Counted on the template, so a copy that would exceed the limit is refused before it takes up
  // memory. Detach gives the amount back.
  if (_componentsHeld + size > kMostComponents) throw MessageError("more than a guest can hold");
  _componentsHeld += root.size = size;

  CopyPlace place;
  place.position = root.position;
  place.rotation = root.rotation;
  if (SceneObject* parent = ParentHere(root)) {
    place.parent = parent;
    // What the host sent is relative to the parent, while the copy is placed in the world: 1 to
    // the right of an unrotated, unscaled parent at x = 10 becomes x = 11.
    place.position = parent->TransformPoint(root.position);
    place.rotation = parent->Rotation() * root.rotation;
  } else if (!root.parent.empty()) {
    // The parent is named but not here yet; the id is noted and the copy starts without it.
    _orphans.insert(id);
  }
  Ref<SceneObject> copy = Copy(original, place);
  NetworkObject* object = copy ? NetworkObjectOn(*copy) : nullptr;
  // Copying can run the object's own code, which may have destroyed the copy or ended the replica.
  if (object == nullptr || Find(id) == nullptr) return;
  Attach(*Find(id), *object);
  for (int i = 0; i < object->_nested.Count(); i++) {
    const Ref<NetworkObject> own = object->_nested[i];
    // Pairs the nested objects with ids by their index, as Spawn did on the host. The root is
    // compared as well, so that an id of another family isn't taken.
    Replica* replica = Find(id + 1 + static_cast<NetworkId>(i));
    if (own && replica != nullptr && replica->root == id && !replica->object)
      Attach(*replica, *own);
    else if (own)
      Destroy(&own->GetObject());  // the host has despawned it, or it has outlived its family
  }
  CompleteReferences();
  for (NetworkId each : Find(id) ? IdsOfFamily(*Find(id)) : std::vector<NetworkId>())
    if (Replica* replica = Find(each)) RunSpawned(*replica);
}

// Authority.

void Replication::AssignInputAuthority(Replica& replica, PlayerRef player) {
  if (replica.inputAuthority == player) return;
  replica.inputAuthority = player;
  if (replica.object) replica.object->_inputAuthority = player;
  // A peer that doesn't know the object would refuse the message in ReadAuthority.
  if (!replica.isKnownToPeers) return;
  BinaryWriter writer = Begin(Message::Authority);
  WriteNumber(writer, replica.id);
  // One byte, so player ids have to fit into 0 to 255; 0 takes the authority from everyone.
  writer.WriteUInt8(static_cast<uint8_t>(player.id));
  _session.Broadcast(writer.Bytes());
}

void Replication::ReadAuthority(BinaryReader& reader) {
  Replica* replica = Find(ReadNumber(reader));
  if (replica == nullptr) throw MessageError("an authority over an object that isn't known");
  // Stored in the replica even without an object, from where Attach hands it on later.
  replica->inputAuthority = {reader.ReadUInt8()};
  if (replica->object) replica->object->_inputAuthority = replica->inputAuthority;
}

void Replication::ReleaseAuthorityOf(PlayerRef player) {
  for (auto& [id, replica] : _replicas)
    if (replica->inputAuthority == player) AssignInputAuthority(*replica, {});
}

// Ticks.

void Replication::Tick() {
  RunHook(_ticking, &NetworkBehaviour::OnNetworkTick, &NetworkBehaviour::_hearsTicks, "OnNetworkTick");
}
void Replication::Render() {
  RunHook(_rendering, &NetworkBehaviour::OnNetworkRender, &NetworkBehaviour::_hearsRenders, "OnNetworkRender");
}

void Replication::RunHook(std::vector<Ref<NetworkBehaviour>>& behaviours, void (NetworkBehaviour::*hook)(),
                          bool NetworkBehaviour::*isHeard, const char* name) {
  // Those destroyed, despawned or no longer listening leave before the round, so the loop below
  // works on a stable list.
  std::erase_if(behaviours, [&](const Ref<NetworkBehaviour>& each) {
    return !each || !(each.Get()->*isHeard) || !each->IsSpawned();
  });
  // The count is taken before the first hook: behaviours that join during the round wait for the
  // next one. The second check covers a hook that empties the list.
  for (size_t i = 0, count = behaviours.size(); i < count && i < behaviours.size(); i++) {
    // A copy, because a hook that spawns something can make the list grow and move its entries.
    const Ref<NetworkBehaviour> behaviour = behaviours[i];
    if (!behaviour || !behaviour->IsSpawned() || !behaviour->IsActiveAndEnabled()) continue;
    ComponentHooks::EnsureStarted(*behaviour);
    // Starting it may have destroyed it, hence another look.
    if (behaviour) ComponentHooks::Guard(*behaviour, name, [&] { (behaviour.Get()->*hook)(); });
  }
}

}  // namespace engine
