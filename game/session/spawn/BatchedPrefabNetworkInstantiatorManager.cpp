/*
 * Keeps the clients' copies of the host's still objects in step, with one manager serving a
 * database. On the host, Register and Unregister change the set and mark it dirty, and
 * OnLateUpdate encodes the whole set and hands it to the matchmaker. A client stores the bytes
 * first and builds from them once that is allowed, spread over frames, under a parent whose id the
 * host replicates. Init has to file the manager in Instances before an object can register with
 * it.
 */
#include "game/session/spawn/BatchedPrefabNetworkInstantiatorManager.h"

#include "engine/net/Describe.h"
#include "game/session/Role.h"
#include "game/session/matchmaking/Matchmaker.h"
#include "game/session/matchmaking/NetworkSceneTransition.h"
#include "game/session/spawn/BatchedPrefabNetworkInstantiator.h"
#include "game/session/spawn/ParentNetworkedObject.h"
#include "game/session/spawn/PrefabDatabase.h"

namespace gearlock {

using Manager = BatchedPrefabNetworkInstantiatorManager;

static constexpr float keepAliveDuration = 5;

DESCRIBE(BatchedPrefabNetworkInstantiatorManager) {
  FIELDS(_databaseUsed, _isClientAllowToInstantiateByDefault, _parentTemplate, _parentPersistentOnLoad,
         _keepsUnchanged);
  OPERATIONS(InstantiateFromTemporaryData, SetActiveParent);
  REPLICATED(_currentParentNetworkID);
  REMOTE(RPC_SendBatchDataToClients, Host, Clients);
  REMOTE(RPC_NotifyClientKeepAlive, Clients, Host);
}

Ref<Manager> Manager::Serving(std::string_view databaseName) {
  // A pair can hold a dead reference on either side, so both are checked before the name is read.
  for (const auto& [database, manager] : *Instances)
    if (database && manager && database->Name() == databaseName) return manager;
  return {};
}

void Manager::OnWake() {
  if (!Role::IsConnected()) Init();
}

void Manager::Init() {
  if (!_databaseUsed) return;
  // A manager that woke before the session comes through here twice, so finding itself is fine. A
  // second manager for the same database destroys its own object, while a dead entry is simply
  // overwritten.
  if (const Ref<Manager> other = Instances->Get(_databaseUsed); other && other != this) return Destroy(&GetObject());
  Instances->Set(_databaseUsed, this);
  SceneManager::KeepAcrossLoads(GetObject());
  _isClientAllowInstantiate = _isClientAllowToInstantiateByDefault;
}

void Manager::OnSpawned() {
  Init();
  if (HasStateAuthority()) SpawnParent();
}

/// A manager that stands in a scene outlives its session and must not take this one's objects into the next.
void Manager::OnDespawned() {
  if (HasStateAuthority() && _currentParent) Runner()->Despawn(_currentParent->Network());
  // Routines stop before the objects go, or a rebuild under way would go on adding copies. A
  // stopped Rebuild never reaches its own reset of _isRebuilding, so the flag is cleared below;
  // left set, it would hold up every later rebuild.
  StopAllRoutines();
  for (const Built& built : std::exchange(_instantiatedObjects, {})) Destroy(built.object);
  _currentParent = nullptr;
  _activeLists.Clear();
  isDirty = _isClientDataAvailable = _isRebuilding = false;
}

// The parent of the rebuilt objects.

void Manager::SpawnParent() {
  if (!_parentTemplate || !_databaseUsed) return;
  const Ref<NetworkObject> parent = Runner()->Spawn(_parentTemplate, {}, {}, Runner()->LocalPlayer());
  if (!parent)
    return Logger::Log("[Host] fail to spawn parent networked object on " + _databaseUsed->Name() + " : Failed");
  Logger::Log("[Host] " + parent->Name() + " is Spawned");
  _currentParent = parent->Find<ParentNetworkedObject>();
  // Clients find the parent through this id, in GetParentTransform.
  _currentParentNetworkID = parent->Id();
  _currentParent->SetPersistentOnLoad(_parentPersistentOnLoad);
  parent->GetObject().SetName("parent_" + _databaseUsed->Name());
}

// Looks the parent up when it is first needed and remembers it. While the id leads to nothing the
// result is null, and Build then gives its copies no parent.
Ref<SceneObject> Manager::GetParentTransform() {
  if (!_currentParent && IsSpawned())
    if (const Ref<NetworkObject> parent = Runner()->Find(_currentParentNetworkID))
      _currentParent = parent->Find<ParentNetworkedObject>();
  return _currentParent ? &_currentParent->GetObject() : nullptr;
}

void Manager::SetActiveParent(bool active) {
  if (const Ref<SceneObject> parent = GetParentTransform()) parent->SetActive(active);
}

// The host's set.

static Ref<Manager> ManagerOf(const BatchedPrefabNetworkInstantiator& instantiator) {
  // Without a manager, Register and Unregister change nothing on a client. A null database is only
  // logged: Init files nothing under null, so the lookup finds no manager either.
  if (Role::IsClient()) return {};
  if (!instantiator.DatabaseUsed()) Logger::Log("can't have null database in " + instantiator.Name());
  return Manager::Instances->Get(instantiator.DatabaseUsed());
}

void Manager::Register(const Ref<BatchedPrefabNetworkInstantiator>& instantiator) {
  Logger::Log("attempt to register batched prefab network instantiator");
  const Ref<Manager> manager = ManagerOf(*instantiator);
  if (const Ref<PrefabDatabase> database = instantiator->DatabaseUsed())
    Logger::Log(fmt::format("Instances contains {} : {}", database->Name(), static_cast<bool>(manager)));
  if (!manager) return;
  manager->_activeLists.Add(instantiator);
  manager->isDirty = true;
}

void Manager::Unregister(const Ref<BatchedPrefabNetworkInstantiator>& instantiator) {
  const Ref<Manager> manager = ManagerOf(*instantiator);
  // An object that was not in the list leaves the set clean, so no broadcast follows.
  if (manager && manager->_activeLists.Remove(instantiator)) manager->isDirty = true;
}

void Manager::OnLateUpdate() {
  // Several changes before this point in a frame go out as one batch. The flag is cleared on a
  // peer that isn't the host too, but nothing is sent there.
  if (!std::exchange(isDirty, false) || !Role::IsHost()) return;
  BatchedSyncFormat batch;
  for (const auto& object : _activeLists) {
    // Added before the checks, so an object that can't be sent leaves an empty entry instead of
    // shortening the batch. Index 255 still fits; 256 gives a warning and an empty entry.
    auto& entry = batch.entries.Add(std::nullopt);
    if (!object) continue;
    if (std::in_range<uint8_t>(object->DatabaseEntryIndex()))
      entry = BatchedSyncFormatItem::At(object->Position(), static_cast<uint8_t>(object->DatabaseEntryIndex()));
    else
      LogWarning("\"" + object->Name() + "\" is not among the first 256 templates of its database and can't be sent");
  }
  Matchmaker::Instance->BroadcastNetworkPrefabBatchSpawnData(batch.ToBinary(), _databaseUsed->Name());
}

// A client's copy.

void Manager::Store(std::vector<uint8_t> data) {
  _clientReceivedData = std::move(data);
  _isClientDataAvailable = true;
  _isCurrentDataInstantiated = false;
}

void Manager::SetClientsBatchedData(std::vector<uint8_t> data) {
  if (!Role::IsClient()) return;
  Store(std::move(data));
  // Without _keepsUnchanged the batch lies stored until SetAllowClientInstantiation is called. The
  // notice that follows reports arrival, not completion: a rebuild started here may still have
  // frames to go.
  if (_keepsUnchanged) SetAllowClientInstantiation(_isClientAllowInstantiate);
  if (const Ref<NetworkSceneTransition> transition = NetworkSceneTransition::Instance)
    transition->RPC_ClientNotifyDBReady(transition->Runner()->LocalPlayer(), _databaseUsed->Name());
}

void Manager::RPC_SendBatchDataToClients(List<uint8_t> dataToSend) {
  REMOTE_CALL(RPC_SendBatchDataToClients, dataToSend);
  Store({dataToSend.begin(), dataToSend.end()});
  // Hands the present permission back unchanged, just to start the rebuild if building is allowed.
  SetAllowClientInstantiation(_isClientAllowInstantiate);
}

// Withdrawing the permission doesn't stop a rebuild that is already running.
void Manager::SetAllowClientInstantiation(bool isAllow, Callback<void()> onFinished) {
  _isClientAllowInstantiate = isAllow;
  if (isAllow && _isClientDataAvailable && !_isCurrentDataInstantiated)
    StartRoutine(RebuildStored(std::move(onFinished)));
  else
    onFinished();
}

Routine Manager::RebuildStored(Callback<void()> onFinished) {
  // Set before the wait below, so that another allowing call doesn't start the same batch again.
  _isCurrentDataInstantiated = true;
  std::optional<BatchedSyncFormat> batch = BatchedSyncFormat::FromBinary(_clientReceivedData);
  // Empty or unreadable bytes leave the standing objects as they are and still report completion.
  if (!batch) co_return onFinished();
  // Two rebuilds at once would both change _instantiatedObjects between frames, so this one waits
  // for its turn.
  co_await While([this] { return _isRebuilding; });
  co_await Rebuild(std::move(*batch), std::move(onFinished));
}

void Manager::InstantiateFromDataAsync(BatchedSyncFormat batch, Callback<void()> onFinished) {
  if (!_isRebuilding) StartRoutine(Rebuild(std::move(batch), std::move(onFinished)));
}

Routine Manager::Rebuild(BatchedSyncFormat batch, Callback<void()> onFinished) {
  _isRebuilding = true;
  if (_keepsUnchanged)
    KeepUnchanged(batch);
  else
    DestroyRebuilt();
  for (int i = 0; i < batch.entries.Count(); ++i) {
    Build(batch.entries[i]);
    // With 25 entries it pauses after the 10th and the 20th and ends in the third frame. Empty
    // entries count towards the ten as well.
    if ((i + 1) % BATCH_SIZE == 0) co_await NextFrame();
  }
  Logger::Log("[Client] finish instantiate " + _databaseUsed->Name());
  _isRebuilding = false;
  onFinished();
}

void Manager::InstantiateFromData(const BatchedSyncFormat& batch, Callback<void()> onFinished) {
  DestroyRebuilt();
  for (const auto& item : batch.entries) Build(item);
  onFinished();
}

void Manager::InstantiateFromTemporaryData() {
  if (const auto batch = BatchedSyncFormat::FromBinary(_databaseUsed->temporaryData)) InstantiateFromData(*batch);
}

void Manager::DestroyRebuilt() {
  for (const Built& built : std::exchange(_instantiatedObjects, {})) DestroyNow(built.object);
}

void Manager::KeepUnchanged(BatchedSyncFormat& batch) {
  const auto keyOf = [](const BatchedSyncFormatItem& item) {
    return Vector3Int(item.posX, item.databaseEntryIndex, item.posZ);
  };
  // Counts how many objects the batch wants for each pair of position and template, since equal
  // ones can't be told apart. If it wants two and one stands, the first loop lowers the count to
  // 1, and the removal at the end leaves one entry to build.
  Map<Vector3Int, int> missing;
  for (const auto& entry : batch.entries)
    if (entry) ++missing.GetOrAdd(keyOf(*entry));

  for (const Built& built : std::exchange(_instantiatedObjects, {})) {
    // A copy that has died doesn't use up the count, so its entry stays in the batch and is built
    // anew.
    if (built.object && missing.GetOrAdd(keyOf(built.item))-- > 0)
      _instantiatedObjects.Add(built);
    else
      Destroy(built.object);
  }
  batch.entries.RemoveWhere([&](const auto& entry) { return !entry || missing[keyOf(*entry)]-- <= 0; });
}

bool Manager::IsDataValid(const std::optional<BatchedSyncFormatItem>& item) const {
  // An index past the list or an empty slot in it makes the item invalid; Build skips it and the
  // rest of the batch goes on.
  return item && _databaseUsed->GetPrefab(item->databaseEntryIndex);
}

void Manager::Build(const std::optional<BatchedSyncFormatItem>& item) {
  if (!IsDataValid(item)) return;
  // The item is kept beside the copy because KeepUnchanged compares what was sent, not where the
  // copy stands now.
  _instantiatedObjects.Add(
      {*item, Copy(_databaseUsed->GetPrefab(item->databaseEntryIndex),
                   {.parent = GetParentTransform(), .position = item->position(), .rotation = Quaternion()})});
}

void Manager::OnUpdate() {
  if (!_isRebuilding || !IsSpawned()) return;
  // Grows only during rebuilds and isn't reset between them, so several short ones together can
  // reach the limit.
  _currentKeepAliveTime += Time::Delta();
  if (_currentKeepAliveTime < keepAliveDuration) return;
  _currentKeepAliveTime = 0;
  RPC_NotifyClientKeepAlive(Runner()->LocalPlayer());
}

void Manager::RPC_NotifyClientKeepAlive(PlayerRef sourcePlayer) {
  REMOTE_CALL(RPC_NotifyClientKeepAlive, sourcePlayer);
  Logger::Log(fmt::format("[Host] client {} request keep alive", RemoteSender().id));
}

}  // namespace gearlock
