// How peers tell each other of network objects.
#include <algorithm>

#include "engine/net/Packing.h"
#include "engine/net/Replication.h"
#include "engine/net/SessionCore.h"
#include "engine/object/Log.h"
#include "engine/scene/ParentChanges.h"
#include "engine/scene/Scenes.h"

namespace engine {

namespace {

constexpr size_t kWordsEach = 4096;          // of one member
// Compared only after an object's values are written whole, so a message may exceed it by what one
// object adds.
constexpr size_t kChangesPerMessage = 8192;  // bytes
// The root isn't counted, so one spawn makes at most 257 replicas.
constexpr uint32_t kMostNested = 256;
// What a client takes from a host, many times what play needs.
constexpr size_t kMostObjects = 4000;
// Each member counts 32 words beside its value, so that a flood of empty members reaches the limit
// too.
constexpr ptrdiff_t kMostWords = 4'000'000;

// The bits of seven floats, position 0, 0, 0 and rotation 0, 0, 0, 1. Poses are packed against
// them, so writer and reader must use the same ones.
constexpr uint32_t kRestPose[7] = {0, 0, 0, 0, 0, 0, 0x3f800000};

void WritePose(BinaryWriter& writer, const Vector3& position, const Quaternion& rotation) {
  WordWriter words;
  WriteWords(words, position);
  WriteWords(words, rotation);
  PackWords(writer, words.words, kRestPose);
}
// Sets its results only once both have passed. ReadParent hands in the replica's own fields, which
// thus stay as they were when this throws.
void ReadPose(BinaryReader& reader, Vector3& position, Quaternion& rotation) {
  std::vector<uint32_t> words = UnpackWords(reader, 7, kRestPose);
  WordReader values(words);
  Vector3 place;
  Quaternion turn;
  ReadWords(values, place);
  ReadWords(values, turn);
  constexpr float kWorldRadius = 100'000;
  const float turnSize = turn.x * turn.x + turn.y * turn.y + turn.z * turn.z + turn.w * turn.w;
  // The test is negated so that a NaN, for which every comparison is false, throws too. The
  // squared length must lie within 0.01 of 1: a rotation of 0, 0, 0, 0.99 gives 0.9801 and is
  // refused.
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
  // Checked before unpacking, so that a made-up count can't ask for a huge list.
  if (count > kWordsEach) throw MessageError("a list that is too long");
  std::vector<uint32_t> words = UnpackWords(reader, count, {});
  // The words are an id, a shape and one index for each level down, and the upper half of the
  // shape holds the number of levels. Four words therefore need a depth of 2. One word alone would
  // be the null reference, which is sent as an empty list instead.
  if (count == 1 || (count > 1 && count - 2 != words[1] >> 16)) throw MessageError("a parent that is none");
  return words;
}

/// Keys of one object go up; most steps fit the byte that also says whether more follow.
void WriteMember(BinaryWriter& writer, int& lastKey, const ReplicatedLink& link, const std::vector<uint32_t>& words,
                 const std::vector<uint32_t>& known, bool isLast) {
  // Counts the keys skipped. With lastKey starting at -1, keys 3 and 5 give the steps 3 and 1.
  auto step = static_cast<uint32_t>(link.key - lastKey - 1);
  lastKey = link.key;
  bool isResized = words.size() != known.size();
  // Low six bits: the step, where 63 means that the full number follows, so a step of 70 is sent
  // as 63 and then 70. Bit 0x40: a word count follows. Bit 0x80: another member follows.
  writer.WriteUInt8(static_cast<uint8_t>(std::min(step, 63u) | (isResized ? 0x40 : 0) | (isLast ? 0 : 0x80)));
  if (step >= 63) WriteNumber(writer, step);
  // Without a count the reader takes the size of its own `known`, so both sides must hold the same
  // `known` before each change.
  if (isResized) WriteNumber(writer, static_cast<uint32_t>(words.size()));
  PackWords(writer, words, known);
}

SceneObject* ObjectOf(Object* target) {
  if (auto* component = dynamic_cast<Component*>(target)) return &component->GetObject();
  return dynamic_cast<SceneObject*>(target);
}

}  // namespace

// Parents.

SceneObject* Replication::ParentHere(const Replica& replica) {
  // Null means either no parent or one that isn't here yet. ApplyParent tells them apart by
  // whether `parent` is empty.
  if (replica.parent.empty()) return nullptr;
  WordReader reader(replica.parent, this);
  return ObjectOf(Read(reader).Get());
}

/// Host: true when the object has come below another network object, or left it.
bool Replication::NoteParent(Replica& replica) {
  Ref<SceneObject> parent = replica.object->GetObject().Parent();
  // The cheap test comes first. A move between parents with no network object above them still
  // sets hasMoved, but returns false, since the reference stays empty.
  if (parent.Get() == replica.parentSeen) return false;
  replica.parentSeen = parent.Get();
  replica.hasMoved = true;
  return UpdateParent(replica);
}

// Follows parentSeen, so NoteParent has to run first to make it the present parent. For a nested
// object the list comes out empty.
bool Replication::UpdateParent(Replica& replica) {
  WordWriter words;
  if (replica.parentSeen != nullptr && replica.nested == 0) Write(words, replica.parentSeen);
  // Write gives the single word 0 when no network object stands above. An empty list means the
  // same here, and is what the reader accepts.
  if (words.words.size() == 1) words.words.clear();
  bool isNew = words.words != replica.parent;
  replica.parent = std::move(words.words);
  return isNew;
}

void Replication::NotePose(Replica& replica) {
  const SceneObject& object = replica.object->GetObject();
  // Depends on `parent`, so that must be up to date. Below a plain object the list is empty and
  // the world pose is taken.
  bool isBelow = !replica.parent.empty();
  replica.position = isBelow ? object.LocalPosition() : object.Position();
  replica.rotation = isBelow ? object.LocalRotation() : object.Rotation();
}

void Replication::ReadParent(BinaryReader& reader) {
  Replica* replica = Find(ReadNumber(reader));
  if (replica == nullptr) throw MessageError("a parent for an object that isn't known");
  const uint32_t scene = ReadNumber(reader);
  if (scene > _names.size()) throw MessageError("a scene without a name");
  // Kept aside until the pose has been read as well, so that a message that throws changes nothing
  // in the replica.
  std::vector<uint32_t> parent = ReadParentWords(reader);
  ReadPose(reader, replica->position, replica->rotation);
  replica->scene = scene;
  replica->parent = std::move(parent);
  replica->hasMoved = true;
  ApplyParent(*replica);
  // Comes after the new scene and parent are stored, because the copy is made from them.
  if (replica->isLost && replica->root == replica->id) SpawnCopy(*replica);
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
    return;
  }
  // CompleteReferences tries again later, and comes back here to enter the id anew if the parent
  // is still missing.
  if (!replica.parent.empty()) _orphans.insert(replica.id);
  // Only a parent with a network object above it is left. A plain one, such as the scene gave it,
  // stays.
  if (object.Parent() && object.Parent()->FindAbove<NetworkObject>(true)) object.SetParent({});
}

// Values.

void Replication::NoteWrite(ReplicatedLink& link) {
  // Comes before the early return, so that a shared write counts even if the member was already
  // marked by another one.
  link.isSharedWrite |= _session.isInBodyOfAll;
  if (link.isChanged) return;
  link.isChanged = true;
  // Replica::isChanged keeps each id in `_changed` once, however many members are written.
  // SendValues clears it. Clients stop here, as they queue nothing.
  if (!_session.IsHost() || link.replica->isChanged) return;
  link.replica->isChanged = true;
  _changed.push_back(link.replica->id);
}

std::vector<uint32_t> Replication::Encode(const ReplicatedLink& link) {
  WordWriter words(this);
  link.member->Encode(words);
  if (words.words.size() <= kWordsEach) return std::move(words.words);
  LogError(std::string(link.description->name) + " is too long to travel between peers");
  // With the last sent words returned, SendValues sees no new value and the peers keep the former
  // one.
  return link.known;
}

void Replication::WriteSpawn(BinaryWriter& writer, Replica& root) {
  WriteNumber(writer, root.id);
  WriteNumber(writer, root.source);
  if (root.object) {
    // NoteParent stops early when the parent is the same object, yet the reference to it may
    // differ by now, for instance because sibling places have shifted. UpdateParent therefore
    // writes it in any case, and NotePose needs the result.
    NoteParent(root);
    UpdateParent(root);
    NotePose(root);
  }
  // ReadSpawn chooses between flags and scene by whether the source is 0, so a placed root must
  // have source 0. Destroyed and moved together give 3.
  if (root.isPlaced)
    writer.WriteUInt8(static_cast<uint8_t>(root.isDestroyed | root.hasMoved << 1));
  else
    WriteNumber(writer, root.scene);
  WriteWordList(writer, root.parent);
  WritePose(writer, root.position, root.rotation);
  WriteNumber(writer, root.nestedCount);
  // A family has consecutive ids: root 20 with a nestedCount of 2 covers 20, 21 and 22. A nested
  // one that is gone leaves a false in its place, so the others keep their numbers.
  for (uint32_t i = 0; i <= root.nestedCount; i++) {
    Replica* replica = Find(root.id + i);
    if (i > 0) writer.WriteBool(replica != nullptr);
    if (replica == nullptr) continue;
    writer.WriteUInt8(static_cast<uint8_t>(replica->inputAuthority.id));
    std::vector<ReplicatedLink*> links;
    for (auto& [key, link] : replica->members)
      if (link.IsHere()) links.push_back(&link);
    // Needed because the mark for the last member sits on a member, and an empty list has none to
    // carry it.
    writer.WriteBool(!links.empty());
    int lastKey = -1;
    for (ReplicatedLink* link : links) {
      // Changes travel as differences, so a newcomer starts from what the others have.
      if (!replica->isKnownToPeers || !_session.HasPeers()) {
        // Otherwise `known` goes out as it is, even if the member has been written since. That
        // change stays pending, and the difference sent later then fits newcomers and older peers
        // alike.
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
  // 0 stands for no scene and for a kept one, which outlives the others.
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
  // Tested once for each message, so a spawn that begins at 3999 objects may still end at 4256.
  if (_replicas.size() >= kMostObjects) throw MessageError("more objects than there can be");
  if (nested > kMostNested) throw MessageError("more objects below one than there can be");
  for (uint32_t i = 0; i <= nested; i++) {
    if (i > 0 && !reader.ReadBool()) continue;
    // Nested ids are tested as well, since any of them could collide with another spawn.
    if (Find(id + i) != nullptr) throw MessageError("an object that exists already");
    Replica& replica = Add(id + i);
    replica.root = id;
    replica.nested = i;
    replica.source = source;
    replica.isPlaced = source == 0;
    replica.inputAuthority = {reader.ReadUInt8()};
    // Without a list of changes, the values that come with a spawn cause no change notices.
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
  // The root's fields must all be set by now, since the copy is made from them.
  if (!root.isPlaced) return SpawnCopy(root);
  // A placed object's id is its place id. If no loaded object has it, the replica stays without an
  // object for now.
  for (const auto& object : SceneManager::FindAll<NetworkObject>(true))
    if (object->_placeId == id) return AddPlaced(*object);
}

void Replication::ReadMembers(BinaryReader& reader, Replica& replica, std::vector<uint16_t>* changed) {
  int key = -1;
  for (bool hasMore = true; hasMore;) {
    uint8_t head = reader.ReadUInt8();
    hasMore = head & 0x80;
    uint32_t step = (head & 63) == 63 ? ReadNumber(reader) : head & 63;
    // The step is bounded by itself first, so that the sum can't overflow an int. A first head
    // byte of 0x85 means key 5, a size as before, and more to follow.
    if (step > 0xffff || key + 1 + static_cast<int>(step) > 0xffff) throw MessageError("a member that can't be");
    key += 1 + static_cast<int>(step);
    if (_wordsHeld > kMostWords) throw MessageError("more than a guest needs to know");
    // The entry is made even if this peer has no such member yet, so that its value waits in
    // `known`.
    const auto [place, isNew] = replica.members.try_emplace(static_cast<uint16_t>(key));
    ReplicatedLink& link = place->second;
    if (isNew) _wordsHeld += kWordsOfAMember;
    link.replica = &replica;
    link.key = static_cast<uint16_t>(key);
    size_t count = head & 0x40 ? ReadNumber(reader) : link.known.size();
    if (count > kWordsEach) throw MessageError("a value that is too long");
    std::vector<uint32_t> words = UnpackWords(reader, count, link.known);
    // Comparing with `known` isn't enough: this peer may have written the member itself. Only if
    // the member also encodes to the same words is there nothing to do; otherwise the host's value
    // is put back.
    if (words == link.known && link.IsHere() && Encode(link) == words) continue;
    // Signed sizes, because a value may shrink: from 10 words to 4 adds -6.
    _wordsHeld += std::ssize(words) - std::ssize(link.known);
    link.known = std::move(words);
    if (!link.IsHere()) continue;
    Decode(link);
    if (changed != nullptr) changed->push_back(link.key);
  }
}

// The order matters: parents and values may name objects that are new, so their spawns go out
// first.
void Replication::SendChanges() {
  SendSpawns();
  SendParents();
  SendValues();
}

void Replication::SendParents() {
  // Skips the walk over all objects when no parent has changed anywhere since the last call.
  if (std::exchange(_parentChangesSeen, ParentChangeCount()) == ParentChangeCount()) return;
  std::vector<Replica*> moved;
  for (NetworkId id : _order) {
    Replica* replica = Find(id);
    // One that peers don't know yet is left out, as its spawn will carry its parent.
    if (replica == nullptr || !replica->isKnownToPeers || !replica->object) continue;
    const uint32_t scene = replica->scene;
    if (replica->root == id && !replica->isPlaced) NoteScene(*replica);
    // NoteParent stands on the left so that it runs even when the scene has changed, since it also
    // records the new parent.
    if (NoteParent(*replica) || replica->scene != scene) moved.push_back(replica);
  }
  // From the top down: two may have changed places, and nothing can be put below what is still below it.
  std::ranges::stable_sort(moved, {}, [](const Replica* replica) {
    // If A was below B and now B is below A, A has depth 0 and B depth 1. A is sent first and has
    // left B by the time B is put below it.
    int depth = 0;
    for (const SceneObject* above = replica->parentSeen; above != nullptr; above = above->Parent().Get()) ++depth;
    return depth;
  });
  for (Replica* replica : moved) {
    NotePose(*replica);
    BinaryWriter writer = Begin(Message::Parent);
    WriteNumber(writer, replica->id);
    WriteNumber(writer, replica->scene);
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
    // Done even without peers, so that SendParents follows these from now on. WriteSpawn encodes
    // afresh as long as there are no peers, so nothing stale goes out.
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
    // Cleared before encoding, so that a write from here on queues the object again.
    replica->isChanged = false;
    std::vector<std::pair<ReplicatedLink*, std::vector<uint32_t>>> changed;
    for (auto& [key, link] : replica->members) {
      if (!link.isChanged || !link.IsHere()) continue;
      link.isChanged = false;
      // Peers that ran the same body may have arrived at another value. The host's is sent even if
      // it equals the last one sent, and ReadMembers corrects those that differ.
      const bool mayDifferElsewhere = std::exchange(link.isSharedWrite, false);
      // Nobody would hear of it, so it isn't encoded. `known` may fall behind here, which
      // WriteSpawn makes good while there are no peers.
      if (!hasPeers && link.description->notify == nullptr) continue;
      std::vector<uint32_t> words = Encode(link);
      const bool isNew = words != link.known;
      if (!isNew && !mayDifferElsewhere) continue;
      // Only a new value gives a notice. One that is sent again just to correct others doesn't.
      if (isNew && link.description->notify != nullptr) _noticesDue.emplace_back(id, key);
      changed.emplace_back(&link, std::move(words));
    }
    if (changed.empty()) continue;
    WriteNumber(writer, Difference(id, lastId));
    lastId = id;
    int lastKey = -1;
    for (auto& [link, words] : changed) {
      // Must be written before `known` is replaced, because it travels as the difference from the
      // old words.
      WriteMember(writer, lastKey, *link, words, link->known, link == changed.back().first);
      link->known = std::move(words);
    }
    if (writer.Bytes().size() < kChangesPerMessage) continue;
    _session.Broadcast(writer.Bytes());
    writer = Begin(Message::Changes);
    // The reader starts each message from 0, so the differences between ids must start there too.
    lastId = 0;
  }
  // A single byte is the bare start of a message, with no object in it.
  if (writer.Bytes().size() > 1) _session.Broadcast(writer.Bytes());
}

void Replication::ReadChanges(BinaryReader& reader) {
  std::vector<std::pair<NetworkId, std::vector<uint16_t>>> changed;
  NetworkId id = 0;
  while (reader.Left() > 0) {
    id = Restore(ReadNumber(reader), id);
    Replica* replica = Find(id);
    if (replica == nullptr) throw MessageError("values for an object that isn't known");
    // The new entry's list is used only until this call returns, so later growth of `changed`
    // can't leave a dangling pointer.
    ReadMembers(reader, *replica, &changed.emplace_back(id, std::vector<uint16_t>()).second);
  }
  // Notices wait until the whole message is in, so that they see its values together. They go by
  // id and key, because one notice may remove what the next is for.
  for (auto& [each, keys] : changed)
    for (uint16_t key : keys) Notify(each, key);
}

void Replication::Notify(NetworkId id, uint16_t key) {
  Replica* replica = Find(id);
  // Keys come in blocks of 64 for each behaviour: key 130 belongs to the behaviour at place 2.
  size_t place = key / kMembersEach;
  if (replica == nullptr || place >= replica->behaviours.size() || !replica->behaviours[place]) return;
  const ReplicatedMember* member = replica->members[key].description;
  if (member == nullptr || member->notify == nullptr) return;
  NetworkBehaviour& behaviour = *replica->behaviours[place];
  ComponentHooks::Guard(behaviour, "change notice", [&] { member->notify(behaviour); });
}

void Replication::RunNotices() {
  // The list is taken out first, so notices that fall due during this run wait for the next.
  for (auto [id, key] : std::exchange(_noticesDue, {})) Notify(id, key);
}

void Replication::WriteAll(const std::function<void(const std::vector<uint8_t>&)>& send) {
  // Numbers all scenes before the names go out. A spawn whose scene number lies beyond the names
  // received would be refused.
  for (NetworkId id : _order)
    if (Replica* replica = Find(id)) NoteScene(*replica);
  for (const std::string& name : _names) {
    BinaryWriter writer = Begin(Message::Name);
    writer.WriteText(name);
    send(writer.Bytes());
  }
  for (NetworkId id : _order) {
    Replica* replica = Find(id);
    // Nested objects travel within their root's spawn.
    if (replica == nullptr || replica->root != id) continue;
    BinaryWriter writer = Begin(Message::Spawn);
    WriteSpawn(writer, *replica);
    send(writer.Bytes());
  }
}

void Replication::Decode(ReplicatedLink& link) {
  // Nothing has come from the host yet, so the member keeps the value it has.
  if (link.known.empty()) return;
  _readMissing = false;
  try {
    WordReader reader(link.known, this);
    link.member->Decode(reader);
  } catch (const MessageError& error) {
    // A bad value costs only this member. The rest of the message is still read.
    LogWarning("A value for " + std::string(link.description->name) + " makes no sense: " + error.what());
  }
  // Comes after decoding, which may itself mark the member as written. The host's value is no
  // change of this peer's own.
  link.isChanged = false;
  const std::pair place(link.replica->id, link.key);
  if (_readMissing)
    _incomplete.insert(place);
  else
    _incomplete.erase(place);
}

/// References and parents that named objects which had not arrived yet.
void Replication::CompleteReferences() {
  // The set is swapped out because ApplyParent may insert into `_orphans`, and would otherwise
  // change what is being walked. The same holds for Decode and `_incomplete` below.
  for (NetworkId id : std::exchange(_orphans, {}))
    if (Replica* replica = Find(id); replica != nullptr && !replica->parent.empty()) ApplyParent(*replica);
  for (const auto& [id, key] : std::exchange(_incomplete, {}))
    if (Replica* replica = Find(id))
      if (const auto found = replica->members.find(key); found != replica->members.end() && found->second.IsHere())
        Decode(found->second);
}

// References: the network object, the way down from it, and the component.

void Replication::Write(WordWriter& writer, Object* target) {
  // Climbs from the target to the nearest network object that has an id, noting sibling places on
  // the way. With 20 as that id, the second component on child 2 of child 0 becomes 20, 0x20002,
  // 0, 2.
  SceneObject* object = target == nullptr ? nullptr : ObjectOf(target);
  std::vector<uint32_t> way;
  NetworkObject* holder = nullptr;
  while (object != nullptr) {
    holder = NetworkObjectOn(*object);
    if (holder != nullptr && holder->_id != 0) break;
    // One without an id can't be named to other peers, so the climb goes on past it as if it were
    // a plain object.
    holder = nullptr;
    way.push_back(static_cast<uint32_t>(object->SiblingIndex()));
    object = object->Parent().Get();
  }
  if (holder == nullptr) return writer.Word(0);
  uint32_t component = 0;
  if (auto* own = dynamic_cast<Component*>(target)) {
    const auto& all = own->GetObject().Components();
    // Counted from 1, since 0 means the scene object itself.
    component = static_cast<uint32_t>(std::find(all.begin(), all.end(), own) - all.begin()) + 1;
  }
  writer.Word(holder->_id);
  writer.Word(static_cast<uint32_t>(way.size()) << 16 | component);
  // Noted from the bottom up, but written from the top down, as Read descends.
  for (size_t i = way.size(); i-- > 0;) writer.Word(way[i]);
}

Ref<Object> Replication::Read(WordReader& reader) {
  NetworkId id = reader.Word();
  if (id == 0) return {};
  uint32_t shape = reader.Word();
  Replica* replica = Find(id);
  SceneObject* object = replica != nullptr && replica->object ? &replica->object->GetObject() : nullptr;
  // Marks only a network object that is absent here, which may still arrive. A way that leads
  // nowhere below one that is present gives null and isn't tried again.
  _readMissing |= object == nullptr;
  for (uint32_t depth = shape >> 16; depth > 0; depth--) {
    // Read even when the object is already null, so that the reader stands behind the whole
    // reference for whatever follows.
    uint32_t index = reader.Word();
    if (object != nullptr) object = index < object->ChildObjects().size() ? object->ChildObjects()[index] : nullptr;
  }
  uint32_t component = shape & 0xffff;
  if (object == nullptr || component == 0) return object;
  if (component > object->Components().size()) return {};
  return object->Components()[component - 1];
}

}  // namespace engine
