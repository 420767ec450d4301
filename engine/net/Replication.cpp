#include "engine/net/Replication.h"

#include <algorithm>

#include "engine/asset/Assets.h"
#include "engine/data/Text.h"
#include "engine/net/Packing.h"
#include "engine/net/SessionCore.h"
#include "engine/object/Log.h"
#include "engine/scene/ParentChanges.h"
#include "engine/scene/Scenes.h"

namespace engine {

namespace {

constexpr uint16_t kMembersEach = 64;        // keys that one behaviour may use
constexpr size_t kWordsEach = 4096;          // of one member
constexpr size_t kChangesPerMessage = 8192;  // bytes
constexpr uint32_t kMostNested = 256;
// What a client takes from a host, many times what play needs.
constexpr size_t kMostObjects = 4000, kMostNames = 2000, kLongestName = 256;
constexpr ptrdiff_t kMostWords = 4'000'000, kWordsOfAMember = 32;  // the latter beside its value
constexpr ptrdiff_t kMostComponents = 40'000;                      // some 30 MB
constexpr NetworkId kPlaced = 0x80000000;                          // ids of objects that stand in scenes begin here

constexpr uint32_t kRestPose[7] = {0, 0, 0, 0, 0, 0, 0x3f800000};

void WritePose(BinaryWriter& writer, const Vector3& position, const Quaternion& rotation) {
  WordWriter words;
  WriteWords(words, position);
  WriteWords(words, rotation);
  PackWords(writer, words.words, kRestPose);
}
void ReadPose(BinaryReader& reader, Vector3& position, Quaternion& rotation) {
  std::vector<uint32_t> words = UnpackWords(reader, 7, kRestPose);
  WordReader values(words);
  Vector3 place;
  Quaternion turn;
  ReadWords(values, place);
  ReadWords(values, turn);
  constexpr float kWorldRadius = 100'000;
  const float turnSize = turn.x * turn.x + turn.y * turn.y + turn.z * turn.z + turn.w * turn.w;
  if (!(place.Length() < kWorldRadius && std::abs(turnSize - 1) < 0.01f)) throw MessageError("a pose that is none");
  position = place;
  rotation = turn;
}

void WriteWordList(BinaryWriter& writer, const std::vector<uint32_t>& words) {
  WriteNumber(writer, static_cast<uint32_t>(words.size()));
  PackWords(writer, words, {});
}
/// What `Replication::Write` has written, or nothing. It is looked up again later, when nobody expects a fault.
std::vector<uint32_t> ReadParentWords(BinaryReader& reader) {
  uint32_t count = ReadNumber(reader);
  if (count > kWordsEach) throw MessageError("a list that is too long");
  std::vector<uint32_t> words = UnpackWords(reader, count, {});
  if (count == 1 || (count > 1 && count - 2 != words[1] >> 16)) throw MessageError("a parent that is none");
  return words;
}

/// This peer has the member. A behaviour may be destroyed alone while its object stays spawned.
bool IsHere(const ReplicatedLink& link) {
  const size_t place = link.key / kMembersEach;
  return link.member != nullptr && place < link.replica->behaviours.size() && link.replica->behaviours[place];
}

/// Keys of one object go up; most steps fit the byte that also says whether more follow.
void WriteMember(BinaryWriter& writer, int& lastKey, const ReplicatedLink& link, const std::vector<uint32_t>& words,
                 const std::vector<uint32_t>& known, bool isLast) {
  auto step = static_cast<uint32_t>(link.key - lastKey - 1);
  lastKey = link.key;
  bool isResized = words.size() != known.size();
  writer.WriteUInt8(static_cast<uint8_t>(std::min(step, 63u) | (isResized ? 0x40 : 0) | (isLast ? 0 : 0x80)));
  if (step >= 63) WriteNumber(writer, step);
  if (isResized) WriteNumber(writer, static_cast<uint32_t>(words.size()));
  PackWords(writer, words, known);
}

SceneObject* ObjectOf(Object* target) {
  if (auto* component = dynamic_cast<Component*>(target)) return &component->GetObject();
  return dynamic_cast<SceneObject*>(target);
}

/// Destroyed, not just none.
bool IsGone(const Ref<SceneObject>& object) { return !object && !object.IsSameAs(Ref<SceneObject>()); }

NetworkObject* NetworkObjectOn(const SceneObject& object) {
  for (Component* component : object.Components())
    if (auto* found = dynamic_cast<NetworkObject*>(component)) return found;
  return nullptr;
}

}  // namespace

// Counting what a tree holds, before any of its code runs.

void Replication::Survey(SceneObject& root) {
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
  if (top == nullptr || top->_isSurveyed) return;
  auto clear = [](NetworkObject& object) {
    object._behaviours.Clear();
    object._nested.Clear();
    object._isSurveyed = true;
  };
  for (auto& object : root.FindAllBelow<NetworkObject>(true)) clear(*object);
  clear(*top);
  walk(walk, root, top, *top);
}

void Replication::PlaceInScene(Scene& scene) { PlaceTrees(scene.Roots(), scene.Name(), nullptr); }

void Replication::PlaceTrees(const List<Ref<SceneObject>>& roots, std::string_view key,
                             const Ref<SceneObject>& copiedTree) {
  auto walk = [&](auto& self, SceneObject& object, uint32_t hash) -> void {
    if (NetworkObject* placed = NetworkObjectOn(object)) {
      placed->_placeId = kPlaced | hash;
      placed->_copiedTree = copiedTree;
      Survey(object);
    }
    uint32_t index = 0;
    for (SceneObject* child : object.ChildObjects()) self(self, *child, (hash ^ ++index) * 0x01000193);
  };
  uint32_t hash = 0x811c9dc5;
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
  if (!replica) _order.push_back(id);
  replica = std::make_unique<Replica>();
  replica->id = replica->root = id;
  replica->owner = this;
  return *replica;
}

std::vector<Replica*> Replication::FamilyOf(Replica& root) {
  std::vector<Replica*> family{&root};
  for (uint32_t i = 1; i <= root.nestedCount; i++)
    if (Replica* next = Find(root.id + i)) family.push_back(next);
  return family;
}

std::vector<NetworkId> Replication::IdsOfFamily(Replica& root) {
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
    uint16_t key = kMembersEach * place++;
    if (!behaviour) continue;
    behaviour->_network = &object;
    behaviour->_place = place - 1;
    for (const ReplicatedMember& member : behaviour->GetClass().Replicated()) {
      ReplicatedLink& link = replica.members[key];
      link.replica = &replica;
      link.key = key++;
      link.description = &member;
      link.member = reinterpret_cast<ReplicatedBase*>(reinterpret_cast<char*>(static_cast<Object*>(behaviour.Get())) +
                                                      member.offset);
      link.member->_link = &link;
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
  for (size_t i = 0; Find(id) != nullptr && i < Find(id)->behaviours.size(); i++) {
    Ref<NetworkBehaviour> behaviour = Find(id)->behaviours[i];
    if (!behaviour || !behaviour->IsSpawned()) continue;
    Find(id)->spawnedTo = i + 1;
    ComponentHooks::Guard(*behaviour, "OnSpawned", [&] { behaviour->OnSpawned(); });
    if (!behaviour) continue;
    join(_ticking, behaviour);
    if (!_session.IsHost()) join(_rendering, behaviour);
  }
  if (_session.IsHost() || Find(id) == nullptr) return;
  for (auto& [key, link] : Find(id)->members)
    if (link.isChanged && IsHere(link)) Decode(link);
}

/// The object becomes an ordinary one.
void Replication::Detach(Replica& replica, bool runsHooks) {
  Ref<NetworkObject> object = replica.object;
  NetworkId id = replica.id;
  Replica* still = &replica;
  // A hook may end the object once more, which then goes on with the next; and others may have its id afterwards.
  const auto isHere = [&] { return still != nullptr && still->object.IsSameAs(object); };
  while (runsHooks && object && isHere() && still->spawnedFrom < still->spawnedTo) {
    const Ref<NetworkBehaviour> behaviour = still->behaviours[still->spawnedFrom++];
    if (behaviour) ComponentHooks::Guard(*behaviour, "OnDespawned", [&] { behaviour->OnDespawned(); });
    still = Find(id);
  }
  if (!isHere()) return;
  for (auto& [key, link] : still->members) {
    if (IsHere(link)) link.member->_link = nullptr;
    link.member = nullptr;
  }
  if (still->object) {
    still->object->_id = 0;
    still->object->_inputAuthority = {};
    still->object->_runner = nullptr;
  }
  still->object = nullptr;
  still->behaviours.clear();
  _componentsHeld -= std::exchange(still->size, 0);
}

void Replication::Remove(NetworkId id) {
  if (auto found = _replicas.find(id); found != _replicas.end()) {
    if (!_session.IsHost())
      for (const auto& [key, link] : found->second->members) _wordsHeld -= std::ssize(link.known) + kWordsOfAMember;
    _gone.push_back(std::move(found->second));
    _replicas.erase(found);
  }
  if (id & kPlaced) std::erase(_order, id);  // it comes again with its scene
  if (_order.size() > 64 && _order.size() > 2 * _replicas.size())
    std::erase_if(_order, [&](NetworkId each) { return !_replicas.contains(each); });
}

uint32_t Replication::NumberOf(const std::string& name) {
  if (name.empty()) return 0;
  auto found = std::find(_names.begin(), _names.end(), name);
  if (found != _names.end()) return static_cast<uint32_t>(found - _names.begin()) + 1;
  _names.push_back(name);
  BinaryWriter writer = Begin(Message::Name);
  writer.WriteText(name);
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
  Survey(*objectTemplate);
  CopyPlace place;
  place.position = position;
  place.rotation = rotation;
  Ref<SceneObject> copy = Copy(objectTemplate, place);
  NetworkObject* object = copy ? NetworkObjectOn(*copy) : nullptr;
  if (object == nullptr) return {};  // its own code has destroyed it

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
  if (beforeLive) ComponentHooks::Guard(*object, "before going live", [&] { beforeLive(made); });
  for (NetworkId each : Find(id) ? IdsOfFamily(*Find(id)) : std::vector<NetworkId>())
    if (!Find(each)->object) Remove(each);  // the callback has destroyed it
  for (Replica* replica : Find(id) ? FamilyOf(*Find(id)) : std::vector<Replica*>()) {
    if (Ref<NetworkObject> own = replica->object) Attach(*replica, *own);
    replica->parentSeen = replica->object ? replica->object->GetObject().Parent().Get() : nullptr;
  }
  _unsent.push_back(id);
  for (NetworkId each : Find(id) ? IdsOfFamily(*Find(id)) : std::vector<NetworkId>())
    if (Replica* replica = Find(each)) RunSpawned(*replica);
  return made && made->IsValid() ? made : Ref<NetworkObject>();
}

/// One that stood in a scene is remembered: whoever loads the scene later brings it along.
void Replication::RemoveFamily(const std::vector<NetworkId>& family, Departure departure) {
  const NetworkId id = family.front();
  const Replica* root = Find(id);
  const bool isRemembered = root != nullptr && root->isPlaced && departure == Departure::Alone;
  const uint32_t scene = isRemembered ? root->scene : 0;
  for (NetworkId each : family) Remove(each);
  if (!isRemembered) return;
  Replica& destroyed = Add(id);
  destroyed.isPlaced = destroyed.isDestroyed = destroyed.isKnownToPeers = true;
  destroyed.scene = scene;
}

/// Host: it stands there anew, or nobody comes to its scene any more.
void Replication::ForgetDestroyed(Replica& replica) {
  BinaryWriter writer = Begin(Message::Despawn);
  WriteNumber(writer, replica.id);
  writer.WriteUInt8(static_cast<uint8_t>(Departure::WithScene));
  _session.Broadcast(writer.Bytes());
  Remove(replica.id);
}

void Replication::Despawn(Replica& replica, bool destroys, Departure departure) {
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
  if (replica.isKnownToPeers || isRemembered) SendChanges();  // its last values
  for (NetworkId each : family)
    if (Replica* member = Find(each)) Detach(*member, true);
  if (Find(id) == nullptr) return;  // a hook was quicker
  if (Find(id)->isKnownToPeers) {
    SendChanges();  // what its hooks took out of it must not go with it
    BinaryWriter writer = Begin(Message::Despawn);
    WriteNumber(writer, id);
    writer.WriteUInt8(static_cast<uint8_t>(departure));
    _session.Broadcast(writer.Bytes());
  }
  std::erase(_unsent, id);
  RemoveFamily(family, departure);
  if (Replica* remembered = Find(id)) remembered->copiedTree = copiedTree;
  if (destroys && object) Destroy(&object->GetObject());
}

void Replication::ReadDespawn(BinaryReader& reader) {
  Replica* replica = Find(ReadNumber(reader));
  if (replica == nullptr) throw MessageError("the end of an object that isn't known");
  const auto departure = static_cast<Departure>(reader.ReadUInt8());
  if (replica->isDestroyed) return Remove(replica->id);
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
  if (replica == nullptr || replica->object != &object) return;
  const bool isTreeGoing = object._copiedTree && object._copiedTree->IsBelow(destroyed);
  if (_session.IsHost() && !_isEnding)
    return Despawn(*replica, false,
                   withScene     ? Departure::WithScene
                   : isTreeGoing ? Departure::WithTree
                                 : Departure::Alone);
  NetworkId id = replica->id;
  Detach(*replica, true);
  if (Replica* still = Find(id)) still->isLost = withScene && !still->isPlaced;
}

void Replication::End() {
  _isEnding = true;
  for (NetworkId id : std::vector<NetworkId>(_order)) {
    Replica* replica = Find(id);
    if (replica == nullptr) continue;
    Ref<NetworkObject> object = replica->object;
    bool isPlaced = replica->isPlaced, isRoot = replica->root == id;
    Detach(*replica, true);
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
  if (_session.IsHost())
    for (NetworkId id : std::vector<NetworkId>(_order))
      if (Replica* replica = Find(id);
          replica && replica->isDestroyed && (!IsSceneHere(*replica) || IsGone(replica->copiedTree)))
        ForgetDestroyed(*replica);
  for (const auto& object : SceneManager::FindAll<NetworkObject>(true))
    if (object) AddPlaced(*object);
  for (NetworkId id : std::vector<NetworkId>(_order)) {
    Replica* replica = Find(id);
    if (replica == nullptr || !replica->isLost || replica->root != id) continue;
    try {
      SpawnCopy(*replica);
    } catch (const MessageError& error) {
      LogWarning(std::string("An object of the host's was left out: ") + error.what());
    }
  }
}

void Replication::AddPlaced(NetworkObject& object) {
  if (object._placeId == 0 || object._id != 0) return;
  Replica* replica = Find(object._placeId);
  if (replica != nullptr && replica->isDestroyed) {
    if (!_session.IsHost()) return Destroy(&object.GetObject());
    ForgetDestroyed(*replica);
    replica = nullptr;
  }
  if (_session.IsHost()) {
    if (replica != nullptr)
      return LogWarning("\"" + object.Name() + "\" is in two loaded scenes; only one can be shared");
    replica = &Add(object._placeId);
    replica->isPlaced = true;
    replica->parentSeen = object.GetObject().Parent().Get();
    _unsent.push_back(replica->id);
  }
  if (replica == nullptr || replica->object) return;  // a client waits for the host's word
  Attach(*replica, object);
  if (!_session.IsHost() && replica->hasMoved) ApplyParent(*replica);
  CompleteReferences();
  RunSpawned(*replica);
}

// What clients make of the host's words.

void Replication::ReadName(BinaryReader& reader) {
  std::string name(reader.ReadText());
  if (_names.size() >= kMostNames || name.size() > kLongestName) throw MessageError("a name that can't be");
  _names.push_back(std::move(name));
}

/// Peers change scenes one after the other. What belongs to a battle must not appear on the map of one who has left it.
bool Replication::IsSceneHere(const Replica& root) const {
  return root.scene == 0 || SceneManager::IsLoaded(_names[root.scene - 1]);
}

void Replication::SpawnCopy(Replica& root) {
  root.isLost = !IsSceneHere(root);
  if (root.isLost) return;
  NetworkId id = root.id;
  const std::string& path = _names[root.source - 1];
  Ref<SceneObject> original = AssetStore::Load<SceneObject>(path);
  if (!original || NetworkObjectOn(*original) == nullptr)
    throw MessageError("there is no networked template \"" + path + "\"");
  Survey(*original);
  const auto size = static_cast<ptrdiff_t>(original->FindAllBelow<Component>(true).Count());
  if (_componentsHeld + size > kMostComponents) throw MessageError("more than a guest can hold");
  _componentsHeld += root.size = size;

  CopyPlace place;
  place.position = root.position;
  place.rotation = root.rotation;
  if (SceneObject* parent = ParentHere(root)) {
    place.parent = parent;
    place.position = parent->TransformPoint(root.position);
    place.rotation = parent->Rotation() * root.rotation;
  } else if (!root.parent.empty()) {
    _orphans.push_back(id);
  }
  Ref<SceneObject> copy = Copy(original, place);
  NetworkObject* object = copy ? NetworkObjectOn(*copy) : nullptr;
  if (object == nullptr || Find(id) == nullptr) return;
  Attach(*Find(id), *object);
  for (int i = 0; i < object->_nested.Count(); i++) {
    const Ref<NetworkObject> own = object->_nested[i];
    Replica* replica = Find(id + 1 + static_cast<NetworkId>(i));
    if (own && replica != nullptr && replica->root == id)
      Attach(*replica, *own);
    else if (own)
      Destroy(&own->GetObject());  // the host has despawned it
  }
  CompleteReferences();
  for (NetworkId each : Find(id) ? IdsOfFamily(*Find(id)) : std::vector<NetworkId>())
    if (Replica* replica = Find(each)) RunSpawned(*replica);
}

void Replication::Decode(ReplicatedLink& link) {
  if (link.known.empty()) return;
  _readMissing = false;
  try {
    WordReader reader(link.known, this);
    link.member->Decode(reader);
  } catch (const MessageError& error) {
    LogWarning("A value for " + std::string(link.description->name) + " makes no sense: " + error.what());
  }
  link.isChanged = false;
  link.isIncomplete = _readMissing;
  _hasIncomplete |= _readMissing;
}

/// References and parents that named objects which had not arrived yet.
void Replication::CompleteReferences() {
  for (NetworkId id : std::exchange(_orphans, {}))
    if (Replica* replica = Find(id); replica != nullptr && !replica->parent.empty()) ApplyParent(*replica);
  if (!_hasIncomplete) return;
  _hasIncomplete = false;
  for (auto& [id, replica] : _replicas)
    for (auto& [key, link] : replica->members)
      if (link.isIncomplete && IsHere(link)) Decode(link);
}

// Parents.

SceneObject* Replication::ParentHere(const Replica& replica) {
  if (replica.parent.empty()) return nullptr;
  WordReader reader(replica.parent, this);
  return ObjectOf(Read(reader).Get());
}

/// Host: true when the object has come below another network object, or left it.
bool Replication::NoteParent(Replica& replica) {
  Ref<SceneObject> parent = replica.object->GetObject().Parent();
  if (parent.Get() == replica.parentSeen) return false;
  replica.parentSeen = parent.Get();
  replica.hasMoved = true;
  return UpdateParent(replica);
}

bool Replication::UpdateParent(Replica& replica) {
  WordWriter words;
  if (replica.parentSeen != nullptr && replica.nested == 0) Write(words, replica.parentSeen);
  if (words.words.size() == 1) words.words.clear();
  bool isNew = words.words != replica.parent;
  replica.parent = std::move(words.words);
  return isNew;
}

void Replication::NotePose(Replica& replica) {
  const SceneObject& object = replica.object->GetObject();
  bool isBelow = !replica.parent.empty();
  replica.position = isBelow ? object.LocalPosition() : object.Position();
  replica.rotation = isBelow ? object.LocalRotation() : object.Rotation();
}

void Replication::ReadParent(BinaryReader& reader) {
  Replica* replica = Find(ReadNumber(reader));
  if (replica == nullptr) throw MessageError("a parent for an object that isn't known");
  std::vector<uint32_t> parent = ReadParentWords(reader);
  ReadPose(reader, replica->position, replica->rotation);
  replica->parent = std::move(parent);
  replica->hasMoved = true;
  ApplyParent(*replica);
}

void Replication::ApplyParent(Replica& replica) {
  if (!replica.object) return;
  SceneObject& object = replica.object->GetObject();
  if (SceneObject* parent = ParentHere(replica)) {
    const Vector3 position = replica.position;
    const Quaternion rotation = replica.rotation;
    object.SetParent(parent, false);
    object.SetLocalPosition(position);
    object.SetLocalRotation(rotation);
  } else if (!replica.parent.empty()) {
    _orphans.push_back(replica.id);
  } else if (object.Parent() && object.Parent()->FindAbove<NetworkObject>(true)) {
    object.SetParent({});
  }
}

// Authority.

void Replication::AssignInputAuthority(Replica& replica, PlayerRef player) {
  if (replica.inputAuthority == player) return;
  replica.inputAuthority = player;
  if (replica.object) replica.object->_inputAuthority = player;
  if (!replica.isKnownToPeers) return;
  BinaryWriter writer = Begin(Message::Authority);
  WriteNumber(writer, replica.id);
  writer.WriteUInt8(static_cast<uint8_t>(player.id));
  _session.Broadcast(writer.Bytes());
}

void Replication::ReadAuthority(BinaryReader& reader) {
  Replica* replica = Find(ReadNumber(reader));
  if (replica == nullptr) throw MessageError("an authority over an object that isn't known");
  replica->inputAuthority = {reader.ReadUInt8()};
  if (replica->object) replica->object->_inputAuthority = replica->inputAuthority;
}

void Replication::ReleaseAuthorityOf(PlayerRef player) {
  for (auto& [id, replica] : _replicas)
    if (replica->inputAuthority == player) AssignInputAuthority(*replica, {});
}

// Values.

void Replication::NoteWrite(ReplicatedLink& link) {
  link.isSharedWrite |= _session.isInBodyOfAll;
  if (link.isChanged) return;
  link.isChanged = true;
  if (!_session.IsHost() || link.replica->isChanged) return;
  link.replica->isChanged = true;
  _changed.push_back(link.replica->id);
}

std::vector<uint32_t> Replication::Encode(const ReplicatedLink& link) {
  WordWriter words(this);
  link.member->Encode(words);
  if (words.words.size() <= kWordsEach) return std::move(words.words);
  LogError(std::string(link.description->name) + " is too long to travel between peers");
  return link.known;
}

void Replication::WriteSpawn(BinaryWriter& writer, Replica& root) {
  WriteNumber(writer, root.id);
  WriteNumber(writer, root.source);
  if (root.object) {
    NoteParent(root);
    UpdateParent(root);
    NotePose(root);
  }
  if (root.isPlaced)
    writer.WriteUInt8(static_cast<uint8_t>(root.isDestroyed | root.hasMoved << 1));
  else
    WriteNumber(writer, root.scene);
  WriteWordList(writer, root.parent);
  WritePose(writer, root.position, root.rotation);
  WriteNumber(writer, root.nestedCount);
  for (uint32_t i = 0; i <= root.nestedCount; i++) {
    Replica* replica = Find(root.id + i);
    if (i > 0) writer.WriteBool(replica != nullptr);
    if (replica == nullptr) continue;
    writer.WriteUInt8(static_cast<uint8_t>(replica->inputAuthority.id));
    std::vector<ReplicatedLink*> links;
    for (auto& [key, link] : replica->members)
      if (IsHere(link)) links.push_back(&link);
    writer.WriteBool(!links.empty());
    int lastKey = -1;
    for (ReplicatedLink* link : links) {
      // Changes travel as differences, so a newcomer starts from what the others have.
      if (!replica->isKnownToPeers || !_session.HasPeers()) {
        link->known = Encode(*link);
        // What was written since the spawn leaves with it, and is a change on the host all the same.
        if (std::exchange(link->isChanged, false) && link->description->notify != nullptr)
          _noticesDue.emplace_back(replica->id, link->key);
      }
      WriteMember(writer, lastKey, *link, link->known, {}, link == links.back());
    }
    replica->isKnownToPeers = true;
  }
}

void Replication::NoteScene(Replica& root) {
  if (root.isDestroyed) return;
  const Scene* scene = root.object ? root.object->GetObject().GetScene() : nullptr;
  root.scene = scene != nullptr && !scene->IsKept() ? NumberOf(scene->Name()) : 0;
}

void Replication::ReadSpawn(BinaryReader& reader) {
  NetworkId id = ReadNumber(reader);
  if (id == 0 || Find(id) != nullptr) throw MessageError("an object that exists already");
  const uint32_t source = ReadNumber(reader);
  const uint8_t flags = source == 0 ? reader.ReadUInt8() : 0;
  const uint32_t scene = source == 0 ? 0 : ReadNumber(reader);
  if (source > _names.size() || scene > _names.size()) throw MessageError("a template or scene without a name");
  std::vector<uint32_t> parent = ReadParentWords(reader);
  Vector3 position;
  Quaternion rotation;
  ReadPose(reader, position, rotation);
  uint32_t nested = ReadNumber(reader);
  if (_replicas.size() >= kMostObjects) throw MessageError("more objects than there can be");
  if (nested > kMostNested) throw MessageError("more objects below one than there can be");
  for (uint32_t i = 0; i <= nested; i++) {
    if (i > 0 && !reader.ReadBool()) continue;
    if (Find(id + i) != nullptr) throw MessageError("an object that exists already");
    Replica& replica = Add(id + i);
    replica.root = id;
    replica.nested = i;
    replica.source = source;
    replica.isPlaced = source == 0;
    replica.inputAuthority = {reader.ReadUInt8()};
    if (reader.ReadBool()) ReadMembers(reader, replica, nullptr);
  }
  Replica& root = *Find(id);
  root.nestedCount = nested;
  root.scene = scene;
  root.parent = std::move(parent);
  root.position = position;
  root.rotation = rotation;
  root.isDestroyed = flags & 1;
  root.hasMoved = flags & 2;
  if (!root.isPlaced) return SpawnCopy(root);
  for (const auto& object : SceneManager::FindAll<NetworkObject>(true))
    if (object->_placeId == id) return AddPlaced(*object);
}

void Replication::ReadMembers(BinaryReader& reader, Replica& replica, std::vector<uint16_t>* changed) {
  int key = -1;
  for (bool hasMore = true; hasMore;) {
    uint8_t head = reader.ReadUInt8();
    hasMore = head & 0x80;
    uint32_t step = (head & 63) == 63 ? ReadNumber(reader) : head & 63;
    if (step > 0xffff || key + 1 + static_cast<int>(step) > 0xffff) throw MessageError("a member that can't be");
    key += 1 + static_cast<int>(step);
    if (_wordsHeld > kMostWords) throw MessageError("more than a guest needs to know");
    const auto [place, isNew] = replica.members.try_emplace(static_cast<uint16_t>(key));
    ReplicatedLink& link = place->second;
    if (isNew) _wordsHeld += kWordsOfAMember;
    link.replica = &replica;
    link.key = static_cast<uint16_t>(key);
    size_t count = head & 0x40 ? ReadNumber(reader) : link.known.size();
    if (count > kWordsEach) throw MessageError("a value that is too long");
    std::vector<uint32_t> words = UnpackWords(reader, count, link.known);
    if (words == link.known && IsHere(link) && Encode(link) == words) continue;
    _wordsHeld += std::ssize(words) - std::ssize(link.known);
    link.known = std::move(words);
    if (!IsHere(link)) continue;
    Decode(link);
    if (changed != nullptr) changed->push_back(link.key);
  }
}

void Replication::SendChanges() {
  SendSpawns();
  SendParents();
  SendValues();
}

void Replication::SendParents() {
  if (std::exchange(_parentChangesSeen, ParentChangeCount()) == ParentChangeCount()) return;
  std::vector<Replica*> moved;
  for (NetworkId id : _order) {
    Replica* replica = Find(id);
    if (replica != nullptr && replica->isKnownToPeers && replica->object && NoteParent(*replica))
      moved.push_back(replica);
  }
  // From the top down: two may have changed places, and nothing can be put below what is still below it.
  std::ranges::stable_sort(moved, {}, [](const Replica* replica) {
    int depth = 0;
    for (const SceneObject* above = replica->parentSeen; above != nullptr; above = above->Parent().Get()) ++depth;
    return depth;
  });
  for (Replica* replica : moved) {
    NotePose(*replica);
    BinaryWriter writer = Begin(Message::Parent);
    WriteNumber(writer, replica->id);
    WriteWordList(writer, replica->parent);
    WritePose(writer, replica->position, replica->rotation);
    _session.Broadcast(writer.Bytes());
  }
}

void Replication::SendSpawns() {
  for (NetworkId id : std::exchange(_unsent, {})) {
    Replica* root = Find(id);
    if (root == nullptr) continue;
    NoteScene(*root);
    if (_session.HasPeers()) {
      BinaryWriter writer = Begin(Message::Spawn);
      WriteSpawn(writer, *root);
      _session.Broadcast(writer.Bytes());
    }
    for (Replica* replica : FamilyOf(*root)) replica->isKnownToPeers = true;
  }
}

void Replication::SendValues() {
  if (_changed.empty()) return;
  const bool hasPeers = _session.HasPeers();
  BinaryWriter writer = Begin(Message::Changes);
  NetworkId lastId = 0;
  for (NetworkId id : std::exchange(_changed, {})) {
    Replica* replica = Find(id);
    if (replica == nullptr) continue;
    replica->isChanged = false;
    std::vector<std::pair<ReplicatedLink*, std::vector<uint32_t>>> changed;
    for (auto& [key, link] : replica->members) {
      if (!link.isChanged || !IsHere(link)) continue;
      link.isChanged = false;
      const bool mayDifferElsewhere = std::exchange(link.isSharedWrite, false);
      if (!hasPeers && link.description->notify == nullptr) continue;
      std::vector<uint32_t> words = Encode(link);
      const bool isNew = words != link.known;
      if (!isNew && !mayDifferElsewhere) continue;
      if (isNew && link.description->notify != nullptr) _noticesDue.emplace_back(id, key);
      changed.emplace_back(&link, std::move(words));
    }
    if (changed.empty()) continue;
    WriteNumber(writer, Difference(id, lastId));
    lastId = id;
    int lastKey = -1;
    for (auto& [link, words] : changed) {
      WriteMember(writer, lastKey, *link, words, link->known, link == changed.back().first);
      link->known = std::move(words);
    }
    if (writer.Bytes().size() < kChangesPerMessage) continue;
    _session.Broadcast(writer.Bytes());
    writer = Begin(Message::Changes);
    lastId = 0;
  }
  if (writer.Bytes().size() > 1) _session.Broadcast(writer.Bytes());
}

void Replication::ReadChanges(BinaryReader& reader) {
  std::vector<std::pair<NetworkId, std::vector<uint16_t>>> changed;
  NetworkId id = 0;
  while (reader.Left() > 0) {
    id = Restore(ReadNumber(reader), id);
    Replica* replica = Find(id);
    if (replica == nullptr) throw MessageError("values for an object that isn't known");
    ReadMembers(reader, *replica, &changed.emplace_back(id, std::vector<uint16_t>()).second);
  }
  for (auto& [each, keys] : changed)
    for (uint16_t key : keys) Notify(each, key);
}

void Replication::Notify(NetworkId id, uint16_t key) {
  Replica* replica = Find(id);
  size_t place = key / kMembersEach;
  if (replica == nullptr || place >= replica->behaviours.size() || !replica->behaviours[place]) return;
  const ReplicatedMember* member = replica->members[key].description;
  if (member == nullptr || member->notify == nullptr) return;
  NetworkBehaviour& behaviour = *replica->behaviours[place];
  ComponentHooks::Guard(behaviour, "change notice", [&] { member->notify(behaviour); });
}

void Replication::RunNotices() {
  for (auto [id, key] : std::exchange(_noticesDue, {})) Notify(id, key);
}

void Replication::WriteAll(const std::function<void(const std::vector<uint8_t>&)>& send) {
  for (NetworkId id : _order)
    if (Replica* replica = Find(id)) NoteScene(*replica);
  for (const std::string& name : _names) {
    BinaryWriter writer = Begin(Message::Name);
    writer.WriteText(name);
    send(writer.Bytes());
  }
  for (NetworkId id : _order) {
    Replica* replica = Find(id);
    if (replica == nullptr || replica->root != id) continue;
    BinaryWriter writer = Begin(Message::Spawn);
    WriteSpawn(writer, *replica);
    send(writer.Bytes());
  }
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
  std::erase_if(behaviours, [&](const Ref<NetworkBehaviour>& each) {
    return !each || !(each.Get()->*isHeard) || !each->IsSpawned();
  });
  for (size_t i = 0, count = behaviours.size(); i < count && i < behaviours.size(); i++) {
    const Ref<NetworkBehaviour> behaviour = behaviours[i];
    if (!behaviour || !behaviour->IsSpawned() || !behaviour->IsActiveAndEnabled()) continue;
    ComponentHooks::EnsureStarted(*behaviour);
    if (behaviour) ComponentHooks::Guard(*behaviour, name, [&] { (behaviour.Get()->*hook)(); });
  }
}

// References: the network object, the way down from it, and the component.

void Replication::Write(WordWriter& writer, Object* target) {
  SceneObject* object = target == nullptr ? nullptr : ObjectOf(target);
  std::vector<uint32_t> way;
  NetworkObject* holder = nullptr;
  while (object != nullptr) {
    holder = NetworkObjectOn(*object);
    if (holder != nullptr && holder->_id != 0) break;
    holder = nullptr;
    way.push_back(static_cast<uint32_t>(object->SiblingIndex()));
    object = object->Parent().Get();
  }
  if (holder == nullptr) return writer.Word(0);
  uint32_t component = 0;
  if (auto* own = dynamic_cast<Component*>(target)) {
    const auto& all = own->GetObject().Components();
    component = static_cast<uint32_t>(std::find(all.begin(), all.end(), own) - all.begin()) + 1;
  }
  writer.Word(holder->_id);
  writer.Word(static_cast<uint32_t>(way.size()) << 16 | component);
  for (size_t i = way.size(); i-- > 0;) writer.Word(way[i]);
}

Ref<Object> Replication::Read(WordReader& reader) {
  NetworkId id = reader.Word();
  if (id == 0) return {};
  uint32_t shape = reader.Word();
  Replica* replica = Find(id);
  SceneObject* object = replica != nullptr && replica->object ? &replica->object->GetObject() : nullptr;
  _readMissing |= object == nullptr;
  for (uint32_t depth = shape >> 16; depth > 0; depth--) {
    uint32_t index = reader.Word();
    if (object != nullptr) object = index < object->ChildObjects().size() ? object->ChildObjects()[index] : nullptr;
  }
  uint32_t component = shape & 0xffff;
  if (object == nullptr || component == 0) return object;
  if (component > object->Components().size()) return {};
  return object->Components()[component - 1];
}

}  // namespace engine
